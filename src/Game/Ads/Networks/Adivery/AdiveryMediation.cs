/*
 * Runs rewarded and interstitial ads through the Adivery SDK, and holds the start, reset and error
 * handling that banners share. StartSdk configures the SDK and attaches one listener, through
 * which news of loads, shows, closes, clicks and errors comes back. When a full-screen show
 * begins, its type moves from _loaded to _shows, and EndShow takes it out when the ad closes or
 * fails. Listener callbacks carry the lifecycle version they were made with, so that news from
 * before a reset can be told apart.
 */
namespace Quorvanta.Game.Ads.Networks.Adivery;

/// <summary>
/// The adapter of the Adivery SDK. The SDK is ready as soon as it is configured, reports a reward only when the ad
/// closes, and reports clicks.
/// </summary>
public sealed partial class AdiveryMediation(IAdivery sdk, AdAccount account)
    : AdAdapter("AdiveryAdService", Tag + "Callback exception in")
{
    private const string Tag = "[AdiveryMediation] ";

    /// <summary>
    /// The types ready to be shown. A full-screen show takes its entry out at the start, while a
    /// banner keeps its entry until it is forgotten.
    /// </summary>
    private readonly HashSet<AdTypeEnum> _loaded = [];
    /// <summary>
    /// Holds at most one show for each type, since Show refuses a second while the key is present.
    /// </summary>
    private readonly Dictionary<AdTypeEnum, RunningShow> _shows = [];
    /// <summary>
    /// Kept because RemoveListener needs the same object that was added.
    /// </summary>
    private AdiveryListener? _listener;

    public override string ServiceName => "Adivery";

    public string Platform { get; init; } = "Android";

    /// <summary>Answers everything at once without the SDK, and so pays without an ad. No setting may ever lead here.</summary>
    public bool IsEditor { get; init; }

    public override void SetRegulations()
    {
    }

    protected override void StartSdk(int version)
    {
        if (!IsEditor && (Platform != "Android" || !account.HasAllKeys))
        {
            CompleteInitializationFailure(version, Platform != "Android"
                ? $"Adivery only supports Android. Current platform: {Platform}"
                : "Adivery configuration is missing");
            return;
        }

        if (!account.HasAllKeys)
            MyDebug.LogWarning(Tag + "Configuration is missing. Editor simulation will still be used.");
        // A listener of an earlier start would go on hearing every placement, so it is removed
        // before a new one is attached.
        RemoveListenerSafely();
        if (!IsEditor)
        {
            sdk.Configure(account.Key);
            AttachListener(version);
        }

        // Must come after AttachListener, which keeps its listener only while IsInitializing is
        // true.
        CompleteInitializationSuccess(version, Tag + "Initialized");
    }

    /// <summary>
    /// Clears the state at once and returns the SDK calls for the caller to run later. The banner
    /// is taken out first, because by then _bannerAd is null. Running shows are forgotten without
    /// calling their callbacks, and a late close finds nothing in EndShow.
    /// </summary>
    protected override Action ResetNoLock()
    {
        IAdiveryBanner? banner = ForgetBannerNoLock();
        _loaded.Clear();
        _shows.Clear();
        return () =>
        {
            RemoveListenerSafely();
            DestroyBannerSafely(banner);
        };
    }

    protected override bool IsLoadedNoLock(AdTypeEnum type) => _loaded.Contains(type);

    /// <summary>
    /// A running show holds back a load of its own type. That is why EndShow has to remove the show
    /// before ReloadAfterShow is called.
    /// </summary>
    protected override bool DefersLoadNoLock(AdTypeEnum type) => _shows.ContainsKey(type);

    protected override string InitializationFailureLine(string error) => $"{Tag}Initialization failed: {error}";

    protected override string LoadFailureLine(AdTypeEnum type, string error) => $"{Tag}{type} load failed: {error}";

    protected override void Request(AdTypeEnum type, int version)
    {
        // The editor answers within this call and passes the type's own placement, as OnLoaded
        // ignores any other. Outside it, the answer to a full-screen request comes through the
        // listener, and that of a banner through the banner's events.
        if (IsEditor)
            OnLoaded(type, version, account.PlacementOf(type));
        else if (type == AdTypeEnum.Rewarded)
            sdk.PrepareRewardedAd(account.Rewarded);
        else if (type == AdTypeEnum.Interstitial)
            sdk.PrepareInterstitialAd(account.Interstitial);
        else
            RequestBanner(version);
    }

    protected override void Show(AdTypeEnum type, ShowCallbacks callbacks)
    {
        // The choice is made under the lock and carried out after it, so neither the SDK nor a
        // callback runs with the lock held.
        Action next;
        lock (StateLock)
        {
            int version = LifecycleVersion;
            if (!IsInitialized || _shows.ContainsKey(type))
            {
                next = () => SafeInvoke(callbacks.OnFailure, $"Show{type}Ad.InvalidState");
            }
            else if (_loaded.Remove(type))
            {
                // Leaving _loaded and entering _shows happen under one lock, so two callers cannot
                // both show the same ad: the second finds the key and gets InvalidState.
                _shows[type] = new RunningShow(callbacks);
                next = () => Guard.Run(() => Present(type, version), e => TryFailShow(type, version, e.Message));
            }
            else
            {
                // After a load, Show starts from the beginning and checks the state again. If
                // another caller has begun a show by then, this one ends in InvalidState.
                next = () => Load(type, () => Show(type, callbacks), () => SafeInvoke(callbacks.OnFailure, $"Show{type}Ad.RetryFailed"));
            }
        }

        next();
    }

    private static string LogName(AdTypeEnum type) => Tag + (type == AdTypeEnum.Rewarded ? "Rewarded ad" : type);

    private void AttachListener(int version)
    {
        var listener = new AdiveryListener(
            OnError: error => OnAdiveryError(version, error),
            OnInterstitialAdLoaded: placement => OnLoaded(AdTypeEnum.Interstitial, version, placement),
            OnInterstitialAdShown: placement => OnShown(AdTypeEnum.Interstitial, version, placement),
            OnInterstitialAdClosed: placement =>
            {
                // OnClosed takes no placement, so the close of a foreign one has to be stopped
                // here, or it would end the running show.
                if (placement == account.Interstitial)
                    OnClosed(AdTypeEnum.Interstitial, version, isRewarded: false);
            },
            OnInterstitialAdClicked: placement => OnAdClicked(version, placement, "Interstitial"),
            OnRewardedAdLoaded: placement => OnLoaded(AdTypeEnum.Rewarded, version, placement),
            OnRewardedAdShown: placement => OnShown(AdTypeEnum.Rewarded, version, placement),
            OnRewardedAdClosed: reward => OnClosed(AdTypeEnum.Rewarded, version, reward is { IsRewarded: true }),
            OnRewardedAdClicked: placement => OnAdClicked(version, placement, "Rewarded"));
        sdk.AddListener(listener);
        // The listener was added outside the lock, so a reset may have come in between. If this
        // start is no longer the current one, the listener is taken off again below.
        lock (StateLock)
        {
            if (version == LifecycleVersion && IsInitializing)
            {
                _listener = listener;
                return;
            }
        }

        TrySdk(() => sdk.RemoveListener(listener));
    }

    private void RemoveListenerSafely()
    {
        AdiveryListener? listener;
        // Read and emptied in one step, so of two callers at the same time only one gets the
        // listener to remove.
        lock (StateLock)
            (listener, _listener) = (_listener, null);
        if (listener is not null)
            TrySdk(() => sdk.RemoveListener(listener));
    }

    private void Present(AdTypeEnum type, int version)
    {
        if (!IsEditor)
        {
            sdk.Show(account.PlacementOf(type));
            return;
        }

        // The opening has to be reported first, because OnClosed removes the show that OnShown
        // looks up.
        OnShown(type, version, account.PlacementOf(type));
        OnClosed(type, version, isRewarded: type == AdTypeEnum.Rewarded);
    }

    private void OnLoaded(AdTypeEnum type, int version, string placement)
    {
        if (placement == account.PlacementOf(type))
            CompleteLoad(type, version, LogName(type) + " loaded", () => _loaded.Add(type));
    }

    private void OnShown(AdTypeEnum type, int version, string placement)
    {
        RunningShow? show;
        lock (StateLock)
        {
            // IsOpen lets the first shown event through and stops a repeated one, so OnOpened is
            // called once for each show.
            if (placement != account.PlacementOf(type) || !IsCurrentNoLock(version) || !_shows.TryGetValue(type, out show) || show.IsOpen)
                return;
            show.IsOpen = true;
        }

        MyDebug.Verbose(LogName(type) + " opened");
        SafeInvoke(show.Callbacks.OnOpened, $"Show{type}Ad.Opened");
    }

    private void OnClosed(AdTypeEnum type, int version, bool isRewarded)
    {
        // The show is ended before any callback runs, so a callback already finds the type free
        // for another show.
        if (EndShow(type, version) is not { } callbacks)
            return;
        if (isRewarded)
        {
            MyDebug.Verbose(Tag + "Reward granted");
            SafeInvoke(callbacks.OnRewarded, "ShowRewardedAd.Rewarded");
        }

        MyDebug.Verbose(LogName(type) + " closed");
        SafeInvoke(callbacks.OnClosed, $"Show{type}Ad.Closed");
        ReloadAfterShow(type, version);
    }

    /// <summary>
    /// Returns false when no show of the type is running in this lifecycle, which tells
    /// OnAdiveryError to treat the error as a failed load.
    /// </summary>
    private bool TryFailShow(AdTypeEnum type, int version, string error)
    {
        if (EndShow(type, version) is not { } callbacks)
            return false;
        MyDebug.LogWarning($"{Tag}{type} show failed: {error}");
        SafeInvoke(callbacks.OnFailure, $"Show{type}Ad.Failure");
        ReloadAfterShow(type, version);
        return true;
    }

    /// <summary>
    /// Removes the running show and returns its callbacks. A second call gets null, so an end or a reward is reported once.
    /// </summary>
    private ShowCallbacks? EndShow(AdTypeEnum type, int version)
    {
        lock (StateLock)
            return IsCurrentNoLock(version) && _shows.Remove(type, out RunningShow? show) ? show.Callbacks : null;
    }

    /// <summary>An error names only its placement: it belongs to the show if one is running, else to the load.</summary>
    private void OnAdiveryError(int version, AdiveryError? error)
    {
        if (!IsCurrentLifecycle(version))
            return;

        string text = error?.Reason ?? "Unknown Adivery error";
        // A null error has no placement to match, so it reaches the last branch and is logged with
        // the default text.
        if (error?.PlacementId == account.Rewarded)
            Fail(AdTypeEnum.Rewarded);
        else if (error?.PlacementId == account.Interstitial)
            Fail(AdTypeEnum.Interstitial);
        else if (error?.PlacementId == account.Banner)
            CompleteBannerError(version, text, expected: null);
        else
            MyDebug.LogWarning($"{Tag}Error for unknown placement '{error?.PlacementId}': {text}");

        void Fail(AdTypeEnum type)
        {
            if (!TryFailShow(type, version, text))
                CompleteLoadFailure(type, version, text);
        }
    }

    private void OnAdClicked(int version, string placement, string format)
    {
        if (!IsCurrentLifecycle(version))
            return;
        MyDebug.Verbose($"{Tag}{format} ad clicked. Placement: {placement}");
        RaiseClicked(new AdClickData(format, ServiceName, placement), "OnAdClicked");
    }

    /// <summary>
    /// Lives in _shows from the start of a show until EndShow or a reset. IsOpen stays false until
    /// the SDK reports the ad as shown.
    /// </summary>
    private sealed record RunningShow(ShowCallbacks Callbacks)
    {
        public bool IsOpen { get; set; }
    }
}
