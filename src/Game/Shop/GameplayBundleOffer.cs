/*
 * Shows one bundle over the game, with a button to the full shop and one to go back. Initialize
 * passes the model to the inner Showcase, which inherits purchase and countdown from
 * ShopBundleItem. Its purchase and its timer both end in FinishedOffer, which ends the segment's
 * offer and hides the view. The two buttons hide the view but leave the offer running. Banner ads
 * are held back while the component is enabled.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy.Offers;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Shop;

/// <summary>The view "GameplayBundleOffer": the segment's bundle, for a player who cannot pay for a hint.</summary>
public sealed class GameplayBundleOffer : Component
{
    private const string BannerBlocker = "GameplayBundleOffer";
    private const float ChoiceWidth = 380;

    private IUiManager _uiManager = null!;
    private IPlayerMonetizationService _monetization = null!;
    private AdManager _adManager = null!;
    private UiPanel _view = null!;
    private ShopBundleItem _bundle = null!;

    public void Construct(IUiManager uiManager, IPlayerMonetizationService monetization, AdManager adManager) =>
        (_uiManager, _monetization, _adManager) = (uiManager, monetization, adManager);

    /// <summary>
    /// Needs Build to have run, since the bundle's entry is made there.
    /// </summary>
    public void Initialize(ShopItemModel model) => _bundle.Initialize(model);

    protected override void Build()
    {
        // Fetched before the buttons are made, because the exit button binds its handler to this
        // very panel.
        _view = Object.Get<UiPanel>();
        SceneObject column = Object.AddPanel("TUTORIAL/SHOP/TITLE").Content;
        _bundle = column.AddChild("Bundle").Add<Showcase>();
        _bundle.OnSuccessPurchased += FinishedOffer;
        _bundle.OnTimerFinished += FinishedOffer;

        SceneObject choices = column.AddRow("Choices", Tokens.Size.ButtonSmallHeight);
        choices.AddButton("OpenShop", "SHOP/OFFER/SHOP", ButtonLook.Season, onTapped: OpenShop).Sized(ChoiceWidth, choices.Height);
        choices.AddButton("Exit", "SHOP/OFFER/BACK", ButtonLook.Quiet, onTapped: _view.Hide).Sized(ChoiceWidth, choices.Height);

        _view.IgnoreDoubleClickWhenShowing();
        // The offer is activated when the view reaches the Shown state, not when it is built.
        _view.When(DisplayableLayoutStateEnum.Shown, _monetization.ActiveSegmentationOffer);
        Object.Add<UnloadViewOnDisable>();
    }

    /// <summary>
    /// Must use the same key as the call in OnDisabled, so that this view lifts its own block.
    /// </summary>
    protected override void OnEnabled() => _adManager.SuppressBannerAd(BannerBlocker);

    protected override void OnDisabled() => _adManager.ResumeBannerAd(BannerBlocker);

    private void OpenShop()
    {
        _uiManager.ShowPanel(ViewNames.Shop, ShowOrder.OVERRIDE_CURRENT).Forget();
        _view.Hide();
    }

    private void FinishedOffer()
    {
        _monetization.DeactiveSegmentationOffer();
        _view.Hide();
    }

    /// <summary>The bundle on its own, as a column.</summary>
    private sealed class Showcase : ShopBundleItem
    {
        /// <summary>
        /// Sets each part that ShopItem and ShopBundleItem fill in later; one left out would be
        /// null when Initialize runs.
        /// </summary>
        protected override void Build()
        {
            Object.Sized(780).Add(new VerticalLayout { Spacing = Tokens.Space.M, FitsHeight = true });
            Picture = Object.AddOfferPicture(380);
            // Belongs to the picture's object, so it disappears with the picture when the bundle
            // has no icon.
            Badge = Picture.Object.AddOfferBadge(76).At(Anchor.TopEnd, 40, 70);
            Badge.Object.Rotation = 8;
            TitleText = Object.AddLabel("Title", null, Tokens.Type.Title);
            Contents = Object.AddOfferContents(96);
            Timer = Object.AddCountdown("Timer");
            PurchaseButton = Object.AddPriceButton(ButtonLook.Primary, ClickPurchaseButton).Sized(784, Tokens.Size.ButtonHeight);
            PurchaseButton.Face.Body.AddShine(Tokens.Radius.Button);
        }
    }
}
