/*
 * Runs the game's ads through the TapsellPlus SDK. When a show begins, TryBeginShowNoLock moves
 * the type from _adTypeIds to _showing and hands its response id to ShowFullScreen or ShowBanner.
 * A full-screen type leaves _showing when the ad closes or fails; a banner leaves it on opening,
 * and from then on _activeBannerId alone marks it as up. The show and hide methods decide under
 * StateLock and call the SDK after releasing it. Version checks and OneShot flags keep late or
 * repeated answers from reaching the game.
 */
namespace Quorvanta.Game.Ads.Networks.Tapsell;

/// <summary>The adapter of the TapsellPlus SDK. It pays as soon as the SDK says so, with the ad still up, and reports no clicks.</summary>
public sealed class TapsellAdService(ITapsellPlus sdk, AdAccount account, Func<bool> isConsentGranted)
    : AdAdapter(nameof(TapsellAdService), "TapsellAdService callback exception in")
{
    private const int DebugLogLevel = 3;

    /// <summary>The response ids of the ads that are loaded and not shown yet.</summary>
    private readonly Dictionary<AdTypeEnum, string> _adTypeIds = [];

    /// <summary>The kinds of ad that are being shown. A banner is listed only until it has opened.</summary>
    private readonly HashSet<AdTypeEnum> _showing = [];
    /// <summary>
    /// Set when a banner's show begins, not when it opens, so that HideBannerAd can also reach a
    /// banner that is still on its way.
    /// </summary>
    private string? _activeBannerId;

    public override string ServiceName => "TapsellPlus";

    public override void SetRegulations()
    {
        // Before initialization nothing is sent. OnInitializedAgain calls this method too, and the
        // consent is read afresh at each call.
        if (!IsInitialized)
            return;
        TrySdk(() =>
        {
            bool consent = isConsentGranted();
            MyDebug.Verbose($"[My Log] :: {consent}");
            sdk.SetGdprConsent(consent);
        });
    }

    public override void ShowBannerAd(Action? onOpened, Action? onFailure)
    {
        Action next;
        lock (StateLock)
        {
            int version = LifecycleVersion;
            // _showing has to be checked first: while a banner is opening, _activeBannerId is
            // already set, and the next branch would report it as visible too early.
            if (!IsInitialized || _showing.Contains(AdTypeEnum.Banner))
            {
                next = () => SafeInvoke(onFailure, "ShowBannerAd.InvalidState");
            }
            else if (_activeBannerId is not null)
            {
                next = () => SafeInvoke(onOpened, "ShowBannerAd.AlreadyVisible");
            }
            else if (TryBeginShowNoLock(AdTypeEnum.Banner) is { } id)
            {
                _activeBannerId = id;
                next = () => ShowBanner(id, version, onOpened, onFailure);
            }
            else
            {
                next = () => LoadAndRetry(AdTypeEnum.Banner, () => ShowBannerAd(onOpened, onFailure), onFailure);
            }
        }

        MyDebug.Verbose($"ShowBannerAd : IsBannerAdLoaded: {IsBannerAdLoaded()}");
        next();
    }

    public override void HideBannerAd(Action? onHidden, Action? onFailure)
    {
        string? id;
        lock (StateLock)
        {
            (id, _activeBannerId) = (_activeBannerId, null);
            // With both fields cleared, Settle returns false for a show still under way, so its
            // late answer calls neither onOpened nor onFailure.
            _showing.Remove(AdTypeEnum.Banner);
        }

        MyDebug.Verbose("HideBannerAd");
        if (id is null)
            SafeInvoke(onHidden, "HideBannerAd.AlreadyHidden");
        else if (TrySdk(sdk.HideStandardBannerAd) && TrySdk(() => sdk.DestroyStandardBannerAd(id)))
            SafeInvoke(onHidden, "HideBannerAd.Hidden");
        else
            SafeInvoke(onFailure, "HideBannerAd.Failure");
    }

    protected override void StartSdk(int version) => sdk.Initialize(
        account.Key,
        name => CompleteInitializationSuccess(version, "Initialize " + name),
        error => CompleteInitializationFailure(
            version, error is null ? "Unknown initialization error" : $"{error.AdNetworks} : {error.ErrorMessage} : {error.ErrorDomain}"));

    protected override void OnInitializedAgain()
    {
        SetRegulations();
        sdk.SetDebugMode(DebugLogLevel);
    }

    protected override Action ResetNoLock()
    {
        // There can be two banners, one active and one loaded since. Their ids are collected
        // before the fields are cleared, for the returned action to destroy. Nulls and repeats
        // drop out: an active "a" with nothing loaded gives just "a".
        string[] banners = [.. new[] { _activeBannerId, _adTypeIds.GetValueOrDefault(AdTypeEnum.Banner) }.OfType<string>().Distinct()];
        _activeBannerId = null;
        _adTypeIds.Clear();
        _showing.Clear();
        return () => Array.ForEach(banners, DestroyBannerSafely);
    }

    /// <summary>
    /// The id of a banner leaves _adTypeIds when its show begins, so an active banner has to be
    /// counted separately to be reported as loaded.
    /// </summary>
    protected override bool IsLoadedNoLock(AdTypeEnum type) =>
        _adTypeIds.ContainsKey(type) || (type == AdTypeEnum.Banner && _activeBannerId is not null);

    protected override string InitializationFailureLine(string error) => "OnInitializeFailed : " + error;

    protected override string LoadFailureLine(AdTypeEnum type, string error) => $"Load{type}Ad : Failure : {error}";

    protected override void Request(AdTypeEnum type, int version)
    {
        string zone = account.PlacementOf(type), format = type.ToString().ToLowerInvariant();
        if (type == AdTypeEnum.Rewarded)
            sdk.RequestRewardedVideoAd(zone, Answered, Failed);
        else if (type == AdTypeEnum.Interstitial)
            sdk.RequestInterstitialAd(zone, Answered, Failed);
        else
            sdk.RequestStandardBannerAd(zone, ITapsellPlus.Banner320X50, Answered, Failed);

        void Answered(TapsellAdModel? ad)
        {
            string? id = ad?.ResponseId;
            string separator = type == AdTypeEnum.Banner ? ": " : "";
            // An ad can be shown only by its id, so an answer without a usable one counts as a
            // failed load.
            if (string.IsNullOrWhiteSpace(id))
                CompleteLoadFailure(type, version, $"Empty {format} response id");
            else
                CompleteLoad(type, version, $"Load{type}Ad : Loaded {separator}{id}", () => _adTypeIds[type] = id);
        }

        void Failed(TapsellRequestError? error) => CompleteLoadFailure(type, version, error?.Message ?? $"Unknown {format} request error");
    }

    protected override void Show(AdTypeEnum type, ShowCallbacks callbacks)
    {
        Action next;
        lock (StateLock)
        {
            int version = LifecycleVersion;
            // A type already in _showing is refused, so a second full-screen ad of that type
            // cannot start before the first has ended.
            if (!IsInitialized || _showing.Contains(type))
                next = () => SafeInvoke(callbacks.OnFailure, $"Show{type}Ad.InvalidState");
            else if (TryBeginShowNoLock(type) is { } id)
                next = () => ShowFullScreen(type, id, version, callbacks);
            else
                next = () => LoadAndRetry(type, () => Show(type, callbacks), callbacks.OnFailure);
        }

        MyDebug.Verbose($"Show{type}Ad : Is{type}AdLoaded: {IsLoaded(type)}");
        next();
    }

    private static void LogShowError(AdTypeEnum type, string? error) =>
        MyDebug.LogWarning($"Show{type}Ad : error : {(string.IsNullOrEmpty(error) ? "Unknown error" : error)}");

    /// <summary>
    /// Returns null when nothing is loaded. Otherwise the id is taken out and the type marked under
    /// the caller's lock, so two callers cannot get the same ad.
    /// </summary>
    private string? TryBeginShowNoLock(AdTypeEnum type)
    {
        if (_adTypeIds.Remove(type, out string? id))
            _showing.Add(type);
        return id;
    }

    private void LoadAndRetry(AdTypeEnum type, Action showAgain, Action? onFailure)
    {
        MyDebug.Verbose($"Show{type}Ad : not loaded");
        // The joined delegates run in order, the log line and then showAgain. That is a complete
        // new show call, so it can still end in InvalidState if another show has begun meanwhile.
        Load(type, (() => MyDebug.Verbose($"Show{type}Ad : loaded on retry")) + showAgain, () =>
        {
            MyDebug.Verbose($"Show{type}Ad : not loaded on retry");
            SafeInvoke(onFailure, $"Show{type}Ad.RetryFailed");
        });
    }

    private void ShowFullScreen(AdTypeEnum type, string id, int version, ShowCallbacks callbacks)
    {
        // Each show has its own flags. Closed and FailShow share ended, so whichever comes first
        // shuts out the other.
        OneShot ended = new(), opened = new(), rewarded = new();
        MyDebug.Verbose($"Show{type}Ad : {id}");
        // An exception from the SDK call goes the same way as an error it reports, and is dropped
        // if the ad has already ended.
        Guard.Run(
            () =>
            {
                if (type == AdTypeEnum.Rewarded)
                    sdk.ShowRewardedVideoAd(id, Opened, () => Pass(rewarded, callbacks.OnRewarded, "Rewarded"), Closed, FailShow);
                else
                    sdk.ShowInterstitialAd(id, Opened, Closed, FailShow);
            },
            e => FailShow(e.Message));

        void Opened() => Pass(opened, callbacks.OnOpened, "Opened");

        void Pass(OneShot happening, Action? callback, string what)
        {
            // Nothing passes once the show has ended. A second reward event finds its flag fired
            // and pays nothing more, and one that arrives after a reset is not reported.
            if (!ended.HasFired && happening.TryFire() && IsCurrentLifecycle(version))
                Report(type, callback, what);
        }

        void Closed()
        {
            if (!ended.TryFire())
                return;
            // The type is freed before OnClosed is called, so the callback may start the next
            // show. After a reset FinishShow returns false, and the close is not reported.
            if (FinishShow())
                Report(type, callbacks.OnClosed, "Closed");
            ReloadAfterShow(type, version);
        }

        void FailShow(string? error)
        {
            if (!ended.TryFire())
                return;
            LogShowError(type, error);

            // An ad that has paid is no failure, whatever becomes of it afterwards.
            if (FinishShow() && !rewarded.HasFired)
                SafeInvoke(callbacks.OnFailure, $"Show{type}Ad.Failure");
            ReloadAfterShow(type, version);
        }

        // The version is tested first, so an answer from an earlier lifecycle cannot remove the
        // entry of a newer show.
        bool FinishShow()
        {
            lock (StateLock)
                return IsCurrentNoLock(version) && _showing.Remove(type);
        }
    }

    private void ShowBanner(string id, int version, Action? onOpened, Action? onFailure)
    {
        // Opening does not fire ended, because an error may still follow it, and FailShow must
        // then be able to take the banner down.
        OneShot ended = new(), opened = new();
        MyDebug.Verbose("ShowBannerAd : " + id);
        Guard.Run(
            () => sdk.ShowStandardBannerAd(id, ITapsellPlus.GravityBottom, ITapsellPlus.GravityCenter, Opened, FailShow),
            e => FailShow(e.Message));

        void Opened()
        {
            if (!ended.HasFired && opened.TryFire() && Settle(staysActive: true))
                Report(AdTypeEnum.Banner, onOpened, "Opened");
        }

        void FailShow(string? error)
        {
            if (!ended.TryFire())
                return;
            // The state is settled before the callback runs, so onFailure may already ask for a
            // new banner.
            bool wasActive = Settle(staysActive: false);
            DestroyBannerSafely(id);
            LogShowError(AdTypeEnum.Banner, error);
            if (wasActive)
                SafeInvoke(onFailure, "ShowBannerAd.Failure");
        }

        // False for a banner that has been hidden meanwhile.
        bool Settle(bool staysActive)
        {
            lock (StateLock)
            {
                // Comparing ids protects a newer banner from the answers of an older one: with
                // response-2 active, an error for response-1 gives false and changes neither
                // field.
                if (!IsCurrentNoLock(version) || _activeBannerId != id)
                    return false;
                _showing.Remove(AdTypeEnum.Banner);
                _activeBannerId = staysActive ? id : null;
                return true;
            }
        }
    }

    private void Report(AdTypeEnum type, Action? callback, string what)
    {
        MyDebug.Verbose($"Show{type}Ad : ad {what.ToLowerInvariant()}");
        SafeInvoke(callback, $"Show{type}Ad.{what}");
    }

    private void DestroyBannerSafely(string responseId)
    {
        // Tried apart from the destroy call, which therefore still runs when hiding fails.
        TrySdk(sdk.HideStandardBannerAd);
        TrySdk(() => sdk.DestroyStandardBannerAd(responseId));
    }

    private sealed class OneShot
    {
        private int _state;

        public bool HasFired => Volatile.Read(ref _state) == 1;

        /// <summary>
        /// The exchange writes 1 and returns the old value in one step, so even with calls from
        /// several threads one caller gets true. Three calls give true, false, false.
        /// </summary>
        public bool TryFire() => Interlocked.Exchange(ref _state, 1) == 0;
    }
}
