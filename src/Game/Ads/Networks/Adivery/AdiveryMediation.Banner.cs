/*
 * Loads, shows, hides and destroys the one banner held in _bannerAd. RequestBanner stores the
 * banner and then starts its load; ShowBannerAd moves the state from Hidden to BeingShown, and
 * PresentBanner moves it on to Visible. The state is read and changed under StateLock, while SDK
 * calls and callbacks run after it is released. Event handlers carry the lifecycle version and the
 * banner they were made for, so events of a replaced banner or an earlier lifecycle are ignored.
 */
namespace Quorvanta.Game.Ads.Networks.Adivery;

// The banner is an object of the SDK, made for each load. Hidden, it stays loaded; only an error or a reset destroys it.
public sealed partial class AdiveryMediation
{
    private IAdiveryBanner? _bannerAd;
    private BannerState _bannerState;
    /// <summary>
    /// Held only while the state is BeingShown. An error after the banner has opened therefore
    /// finds null here and calls nobody.
    /// </summary>
    private Action? _onBannerShowFailure;

    private enum BannerState { Hidden, BeingShown, Visible }

    public override bool IsBannerAdLoaded()
    {
        IAdiveryBanner? banner;
        lock (StateLock)
        {
            if (IsLoadedNoLock(AdTypeEnum.Banner))
                return true;
            banner = _bannerAd;
        }

        // The SDK's banner may be loaded before its OnAdLoaded event has come.
        bool isLoaded = false;
        if (banner is null || !TrySdk(() => isLoaded = banner.IsLoaded()) || !isLoaded)
            return false;
        lock (StateLock)
        {
            // The lock was free during the SDK call, so another banner may be held by now. Only
            // the one that was asked may mark the type as loaded.
            if (banner == _bannerAd)
                _loaded.Add(AdTypeEnum.Banner);
        }

        return true;
    }

    public override void ShowBannerAd(Action? onOpened, Action? onFailure)
    {
        Action next;
        lock (StateLock)
        {
            (int version, IAdiveryBanner? banner) = (LifecycleVersion, _bannerAd);
            // A second show is refused while one is under way, because there is room for one
            // failure callback and the first caller's would be overwritten.
            if (!IsInitialized || _bannerState == BannerState.BeingShown)
            {
                next = () => SafeInvoke(onFailure, "ShowBannerAd.InvalidState");
            }
            else if (_bannerState == BannerState.Visible)
            {
                next = () => SafeInvoke(onOpened, "ShowBannerAd.AlreadyVisible");
            }
            else if (IsLoadedNoLock(AdTypeEnum.Banner))
            {
                (_bannerState, _onBannerShowFailure) = (BannerState.BeingShown, onFailure);
                next = () => Guard.Run(
                    () => PresentBanner(version, banner, onOpened), e => CompleteBannerError(version, e.Message, banner));
            }
            else
            {
                // A successful load runs the whole method again, since a hide, a reset or another
                // show may have changed the state meanwhile.
                next = () => LoadBannerAd(() => ShowBannerAd(onOpened, onFailure), () => SafeInvoke(onFailure, "ShowBannerAd.RetryFailed"));
            }
        }

        next();
    }

    public override void HideBannerAd(Action? onHidden, Action? onFailure)
    {
        IAdiveryBanner? shown;
        lock (StateLock)
        {
            // Going to Hidden before the SDK is called makes a PresentBanner still under way give
            // up without reporting an opening.
            shown = _bannerState == BannerState.Hidden ? null : _bannerAd;
            (_bannerState, _onBannerShowFailure) = (BannerState.Hidden, null);
        }

        // In the editor no banner object exists, so hiding a simulated banner also ends here.
        if (shown is null)
            SafeInvoke(onHidden, "HideBannerAd.AlreadyHidden");
        else if (TrySdk(shown.Hide))
            SafeInvoke(onHidden, "HideBannerAd.Hidden");
        else
            SafeInvoke(onFailure, "HideBannerAd.Failure");
    }

    private void RequestBanner(int version)
    {
        IAdiveryBanner banner = sdk.CreateBanner(account.Banner, IAdivery.TypeBanner, IAdivery.PositionBottom);
        banner.OnAdLoaded += () =>
        {
            if (IsTheBanner(version, banner))
                OnLoaded(AdTypeEnum.Banner, version, account.Banner);
        };
        banner.OnAdClicked += () =>
        {
            if (!IsTheBanner(version, banner))
                return;
            MyDebug.Verbose(Tag + "Banner clicked");
            RaiseClicked(new AdClickData("banner", ServiceName, account.Banner), "OnBannerClicked");
        };
        banner.OnError += error => CompleteBannerError(version, error, banner);

        // The banner is stored before LoadAd, because an answer that comes during that call would
        // be ignored for a banner not yet held. If a reset came or the load ended during creation,
        // it is not stored and is destroyed below.
        lock (StateLock)
        {
            if (IsCurrentNoLock(version) && LoadOf(AdTypeEnum.Banner).IsRunning)
                _bannerAd = banner;
        }

        if (IsTheBanner(version, banner))
            Guard.Run(banner.LoadAd, e => CompleteBannerError(version, e.Message, banner));
        else
            DestroyBannerSafely(banner);
    }

    /// <param name="banner">Null only in the editor.</param>
    private void PresentBanner(int version, IAdiveryBanner? banner, Action? onOpened)
    {
        // Show comes before the state change: if it throws, the state is still BeingShown and
        // CompleteBannerError finds the failure callback.
        banner?.Show();
        lock (StateLock)
        {
            if (!IsCurrentNoLock(version) || _bannerState != BannerState.BeingShown || banner != _bannerAd)
                return;
            (_bannerState, _onBannerShowFailure) = (BannerState.Visible, null);
        }

        SafeInvoke(onOpened, IsEditor ? "ShowBannerAd.Opened.Editor" : "ShowBannerAd.Opened");
    }

    /// <param name="expected">Null when the error names only the placement.</param>
    private void CompleteBannerError(int version, string error, IAdiveryBanner? expected)
    {
        IAdiveryBanner? banner;
        Action? waiting;
        bool wasLoading;
        lock (StateLock)
        {
            PendingCall load = LoadOf(AdTypeEnum.Banner);
            wasLoading = load.IsRunning;
            // A named banner must be the held one. Without a name, a held banner or a running load
            // is enough; with neither, the error has nothing to end.
            if (!IsCurrentNoLock(version) || (expected is null ? _bannerAd is null && !wasLoading : expected != _bannerAd))
                return;
            // Taken before ForgetBannerNoLock, which clears the show's callback.
            waiting = wasLoading ? load.End(success: false) : _onBannerShowFailure;
            banner = ForgetBannerNoLock();
        }

        DestroyBannerSafely(banner);
        MyDebug.LogWarning($"{Tag}Banner error: {error}");
        SafeInvoke(waiting, wasLoading ? "Banner.ErrorWhileLoading" : "Banner.ErrorWhileShowing");
    }

    private bool IsTheBanner(int version, IAdiveryBanner banner)
    {
        lock (StateLock)
            return IsCurrentNoLock(version) && banner == _bannerAd;
    }

    /// <summary>
    /// The caller holds StateLock and must destroy the returned banner after releasing it.
    /// </summary>
    private IAdiveryBanner? ForgetBannerNoLock()
    {
        IAdiveryBanner? banner = _bannerAd;
        (_bannerAd, _bannerState, _onBannerShowFailure) = (null, BannerState.Hidden, null);
        _loaded.Remove(AdTypeEnum.Banner);
        return banner;
    }

    private void DestroyBannerSafely(IAdiveryBanner? banner)
    {
        if (banner is null)
            return;
        // Two separate tries, so that a failing Hide does not keep Destroy from running.
        TrySdk(banner.Hide);
        TrySdk(banner.Destroy);
    }
}
