/*
 * Sells the removal of ads from the offer in the remote configuration. Build lays out the popup
 * once, and Present runs at each showing to fetch the offer, price the button and report an
 * impression. Purchase then uses the offer and impression that Present stored.
 */
using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.LiveOps;

/// <summary>The view "RemoveAdsPopup": sells the end of the ads.</summary>
public sealed class RemoveAdsPopup : Component
{
    private IUiManager _uiManager = null!;
    private PriceButton _purchase = null!;
    private ShopItemModel _offer = null!;
    private OfferImpression? _impression;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        SceneObject column = Object.AddPanel("MENU/SHOP/BUNDLE/NO_ADS/TITLE").Content;
        column.AddOfferPicture(420).Show("MENU_ASSETS/SHOP/BUNDLE/NO_ADS/PUPOP");
        column.AddParagraph("Promise", "MENU/SHOP/BUNDLE/NO_ADS/DESC").Color = Tokens.Color.Ink;
        column.AddParagraph("Videos", "LIVEOPS/NO_ADS/VIDEOS").Size = Tokens.Type.Label.Size;
        _purchase = column.AddPriceButton(ButtonLook.Primary, Purchase);
        Object.Get<UiView>().When(DisplayableLayoutStateEnum.Showing, Present);
        Object.Add(new CloseWhenOwned(() => Prefs.AreAdsRemoved));
    }

    private void Present()
    {
        // The configuration may hold no such offer; then there is nothing to price, and the view
        // goes away at once.
        if (RemoteConfigController.Instance.ShopConfig?.ShopRemoveAds is not { } offer)
        {
            Object.Get<UiView>().HideImmediately();
            return;
        }

        _offer = offer;
        _purchase.Show(offer);
        // An owner of the removal is not counted as having been shown an offer.
        if (!Prefs.AreAdsRemoved)
            _impression = OfferImpression.Report(offer, "no_ads", "remove_ads_popup");
    }

    private void Purchase()
    {
        // Both clicks go out before Buy, in the order that OfferImpression asks for.
        _impression!.ReportOfferClick();
        _impression.ReportLiveOpsClick();
        _impression.Buy(_offer, onGranted: () => _uiManager.HideViewPanel(ViewNames.RemoveAdsPopup));
    }
}
