/*
 * Builds a popup that sells nothing itself but leads to the shop, where OpenShop takes the player.
 * Construct must supply the UI manager before the button is tapped.
 */
using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.LiveOps;

/// <summary>The view "RemoveAdsOffer": tells a player who has seen many ads today that the shop can end them.</summary>
public sealed class RemoveAdsOfferPopup : Component
{
    private IUiManager _uiManager = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        SceneObject column = Object.AddPanel("LIVEOPS/NO_ADS/QUESTION").Content;
        column.AddOfferPicture(320).Show("MENU_ASSETS/SHOP/BUNDLE/NO_ADS/ICON");
        column.AddParagraph("Text", "LIVEOPS/NO_ADS/IN_SHOP");
        column.AddButton("Shop", "LIVEOPS/NO_ADS/TO_SHOP", ButtonLook.Primary, Icons.Shop, OpenShop);
        // A lambda, so that the preference is read at the time of asking and not once at build.
        Object.Add(new CloseWhenOwned(() => Prefs.AreAdsRemoved));
    }

    private void OpenShop()
    {
        // Not awaited: this view starts to hide without waiting for the shop's task.
        _uiManager.ShowPanel(ViewNames.Shop, ShowOrder.OVERRIDE_CURRENT).Forget();
        Object.Get<UiView>().Hide();
    }
}
