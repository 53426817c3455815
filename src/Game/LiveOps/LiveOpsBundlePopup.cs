/*
 * Shows one bundle offer and takes its purchase or free claim. Initialize loads the cover and
 * fills in the offer, and Present sets up the button, the report of the impression and the
 * countdown. Present runs both when the view starts showing and when Initialize ends on an open
 * view, so the two may come in either order. The popup closes once the offer is granted, when its
 * time runs out, or through CloseWhenOwned, which is given IsOwned.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy.Offers;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.LiveOps;

/// <summary>The view "BundlePopup": one bundle, what it holds, how long it lasts and what it costs.</summary>
public sealed class LiveOpsBundlePopup : Component, ILiveOpsBundlePopup
{
    /// <summary>
    /// Suppressing and resuming the banner must use the same key.
    /// </summary>
    private const string BannerBlocker = nameof(LiveOpsBundlePopup);

    private IUiManager _uiManager = null!;
    private AdManager _adManager = null!;
    private IFreeBundleClaimService _freeBundleClaimService = null!;
    private UiView _view = null!;
    private Panel _panel = null!;
    private OfferPicture _cover = null!;
    private OfferBadge _badge = null!;
    private OfferContents _contents = null!;
    private CountdownTimer _timer = null!;
    private PriceButton _purchase = null!;
    private BundleLiveOpsModel? _liveOpsModel;
    /// <summary>
    /// Stands for one offer in one showing. It is dropped when either changes, and Present then
    /// reports a new one.
    /// </summary>
    private OfferImpression? _impression;

    public void Construct(IUiManager uiManager, AdManager adManager, IFreeBundleClaimService freeBundleClaimService) =>
        (_uiManager, _adManager, _freeBundleClaimService) = (uiManager, adManager, freeBundleClaimService);

    public async Task Initialize(LiveOpsModel liveOps)
    {
        await LocalizationUtils.PreloadSprite((liveOps as BundleLiveOpsModel)?.SourceModel.Popup?.Cover ?? "");
        // The popup may have been destroyed while the cover loaded; stopping here keeps the rest
        // from touching its objects.
        WhileAlive.ThrowIfCancellationRequested();
        // Initializing the same offer again keeps its impression, so a refresh of the open popup
        // is not reported as a second view.
        if (liveOps.Uuid != _liveOpsModel?.Uuid)
            _impression = null;
        // A model of any other kind becomes null here, and Present then disables the purchase
        // button.
        _liveOpsModel = liveOps as BundleLiveOpsModel;
        if (_liveOpsModel?.SourceModel is { } offer)
        {
            _panel.Title.Label.LocalizeConfigured(offer.Popup?.Title, "LIVEOPS/OFFER/TITLE");
            _cover.Show(offer.Popup?.Cover);
            _badge.Show(offer.Popup?.Badge, offer.Discount);
            _contents.Show(offer);
            _purchase.Show(offer);
        }

        // If the view is not open yet, the Showing handler calls Present later.
        if (_view.IsOpen)
            Present();
    }

    protected override void Build()
    {
        Object.Get<UiPanel>().IgnoreDoubleClickWhenShowing();
        _view = Object.Get<UiView>();
        _panel = Object.AddPanel("LIVEOPS/OFFER/TITLE");
        SceneObject column = _panel.Content;
        _cover = column.AddOfferPicture(480);
        _badge = _cover.Object.AddOfferBadge(84).At(Anchor.Bottom, 0, -30);
        _contents = column.AddOfferContents(104);
        _timer = column.AddCountdown("Timer");
        _purchase = column.AddPriceButton(ButtonLook.Primary, Purchase);

        _view.When(DisplayableLayoutStateEnum.Showing, () =>
        {
            _adManager.SuppressBannerAd(BannerBlocker);
            _impression = null;
            Present();
        });
        _view.When(DisplayableLayoutStateEnum.Hidden, () => _adManager.ResumeBannerAd(BannerBlocker));
        _timer.OnTimerFinished = Close;
        Object.Add(new CloseWhenOwned(IsOwned));
    }

    /// <summary>
    /// Having bought the offer, or having ads removed, is not enough: an offer that is still valid
    /// does not count as owned and can be shown again. Without an offer the answer is false.
    /// </summary>
    private bool IsOwned() =>
        _liveOpsModel?.SourceModel is { } offer
        && (Prefs.AreAdsRemoved || ShopRemoteConfigUtils.IsItemPurchasedBefore(offer.Uuid)) && !offer.IsValid();

    private void Present()
    {
        _purchase.Button.Interactable = _liveOpsModel is not null;
        // An offer without an end shows no timer.
        _timer.Object.SetActive(_liveOpsModel?.ExpireAt is not null);
        if (_liveOpsModel is null || IsOwned())
            return;

        // Reports only if this showing has not reported the offer yet, as Present may run more
        // than once.
        _impression ??= OfferImpression.Report(_liveOpsModel.SourceModel, "bundle", "liveops_popup");
        if (_liveOpsModel.ExpireAt is { } end)
            _timer.StartCountdownWithDayFormat(end);
    }

    /// <summary>
    /// Every tap reports a live-ops click, but only a priced offer also reports an offer click. A
    /// priced offer closes the popup through onGranted, not when the purchase starts; a free one is
    /// claimed at once.
    /// </summary>
    private void Purchase()
    {
        ShopBundleItemModel offer = _liveOpsModel!.SourceModel;
        _impression!.ReportLiveOpsClick();
        if (!offer.IsFree)
        {
            _impression.ReportOfferClick();
            _impression.Buy(offer, onGranted: Close);
        }
        else if (_freeBundleClaimService.TryClaim(offer, _purchase.Object.WorldCentre) is { Succeeded: false } refusal)
        {
            // A refused claim leaves the popup open and only logs the reason.
            MyDebug.LogWarning($"Free bundle claim rejected ({refusal.FailureReason}): {offer.Id}");
        }
        else
        {
            Close();
        }
    }

    // Closed through the view's name, because a purchase may end after this component has been destroyed.
    private void Close() => _uiManager.HideViewPanel(ViewNames.BundlePopup);
}
