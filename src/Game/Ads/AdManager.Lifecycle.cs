/*
 * Takes the ad manager from construction to shutdown. Build wires the parts, and OnStart then
 * waits for two things that may come in either order: the remote configuration and the decision on
 * authorization. Initialize goes on once both are there, turns the configuration into an ordered
 * list of networks, and sets off a loop that starts them. From then on, a started network, a
 * change of connectivity or a new decision leads back to the banner, the preloading or the
 * regulations. OnDestroyed cancels the loads and shuts the networks down.
 */
using Quorvanta.Game.Ads.Fallback;
using Quorvanta.Game.Ads.House;
using Quorvanta.Game.Ads.Roads;
using Quorvanta.Game.Ads.Showing;
using R3;

namespace Quorvanta.Game.Ads;

public sealed partial class AdManager
{
    private const double InitializationPassSeconds = 10;

    private IInternetConnectivityService _connectivity = null!;
    private IUiManager _uiManager = null!;
    private ConsentManager _consent = null!;
    private bool _remoteConfigReady;
    private bool _authDecided;

    public AdsInitType InitType { get; init; } = AdsInitType.Manual;

    /// <summary>The game is directed at children.</summary>
    public bool CoppaFlag { get; init; }

    /// <summary>The networks of this build. The configuration says which are used, and in which order.</summary>
    public IReadOnlyList<IAdService> AvailableMediation { get; init; } = [];

    public LocalRewardedAdService RewardedFallback { get; init; } = new();

    /// <summary>
    /// Has to run before Build and OnCreated: the first hands the connectivity to the readiness,
    /// the second subscribes to the UI manager, and both fields are null until then.
    /// </summary>
    public void Construct(IInternetConnectivityService connectivity, IUiManager uiManager, ConsentManager consent) =>
        (_connectivity, _uiManager, _consent) = (connectivity, uiManager, consent);

    protected override void Build()
    {
        // The order matters, as the constructors take the earlier parts: the rewarded road needs
        // the readiness and the banner road, and a field used too soon would be passed on as null.
        _mediation = new Mediation(this) { NetworkStarted = OnNetworkStarted };
        _rules = new AdRules(_mediation);
        _attempts = new AdLoadAttempts(_mediation);
        _readiness = new RewardedReadiness(_mediation, RewardedFallback, _connectivity);
        _interstitial = new InterstitialRoad(_mediation, _rules, _attempts);
        _banner = new BannerRoad(_mediation, _rules, _attempts);
        _rewarded = new RewardedRoad(_mediation, _rules, _attempts, _readiness, _banner, RewardedFallback);
        FullBannerAdHandler = Object.Add<RemoteAdHandler>();
        MenuAdHandler = Object.Add<RemoteAdHandler>();
        MiniAdHandler = Object.Add<RemoteAdHandler>();
    }

    protected override void OnCreated()
    {
        RewardedFallback.Initialize(null, null);

        // The banner's strip is resized only at these two moments, so that no screen jumps when a banner fails or is hidden.
        _uiManager.MainViewChanging += FitBannerStrip;
        _banner.Opened += FitBannerStrip;
    }

    protected override void OnStart()
    {
        // Any type but Manual goes on without waiting, with whatever
        // RemoteConfigController.Instance holds by then.
        if (InitType != AdsInitType.Manual || RemoteConfigController.ServerAnswer is not null)
            DataSyncTryCompleted(success: true);
        else
            RemoteConfigController.OnDataSyncTryCompleted += DataSyncTryCompleted;

        if (InitType == AdsInitType.Start || _consent.IsAuthorizationDecided())
        {
            AuthenticationDecided();
        }
        else
        {
            // Subscribed before the request, so that a decision raised during the call itself is
            // not missed.
            _consent.OnAuthorizationDecided += AuthenticationDecided;
            _consent.HandleATTAuthorization();
        }

        _connectivity.Status.Subscribe(ChangeNetworkStatus).RegisterTo(WhileAlive);
        RunWhileAlive(WaitForFirstNetworkCheckAsync);
    }

    protected override void OnApplicationPause(bool paused) => _readiness.RefreshPreloadLoop();

    protected override void OnApplicationFocus(bool focused) => _readiness.RefreshPreloadLoop();

    protected override void OnDestroyed()
    {
        _uiManager.MainViewChanging -= FitBannerStrip;
        _banner.ResetRetries();
        _attempts.CancelAll();
        _readiness.StopPreloadLoop();
        _mediation.Telemetry.Unsubscribe();
        // Union adds the fallback, and keeps it from being shut down twice should the list hold it
        // already.
        foreach (IAdService network in _mediation.Networks.Union([RewardedFallback]))
            network.UnInitialize();
        // Matters where the manager goes before Initialize has dropped these two handlers.
        // Removing a handler that is not there does nothing.
        StopWaiting();
        _consent.OnAuthorizationDecided -= SetAllMediationRegulations;
    }

    private void FitBannerStrip()
    {
        App.Current.Stage.BottomInset = _rules.CanShowBannerAd ? BannerStrip.Height : 0;
        if (!_rules.CanShowBannerAd)
            _banner.Withdraw();
    }

    /// <summary>
    /// Ignores the result: a failed try ends the wait too, and the configuration is taken as it
    /// stands.
    /// </summary>
    private void DataSyncTryCompleted(bool success)
    {
        _remoteConfigReady = true;
        Initialize();
    }

    private void AuthenticationDecided()
    {
        _authDecided = true;
        Initialize();
    }

    private void StopWaiting()
    {
        RemoteConfigController.OnDataSyncTryCompleted -= DataSyncTryCompleted;
        _consent.OnAuthorizationDecided -= AuthenticationDecided;
    }

    private void Initialize()
    {
        if (!_remoteConfigReady || !_authDecided)
            return;

        MyDebug.Verbose("Initialize ad manager...");
        // From here on a further event must not run Initialize again, which would start a second
        // loop; later decisions just renew the regulations.
        StopWaiting();
        _consent.OnAuthorizationDecided += SetAllMediationRegulations;
        _consent.SetTargetChildren(CoppaFlag);

        RemoteConfigController remote = RemoteConfigController.Instance;
        SetPreferredMediation(remote.MediationConfig);
        _mediation.Config = remote.AdsConfig;
        if (remote.AdsConfig.RewardedFallback is { } switches)
            RewardedFallback.SetPlatformAvailability(switches.EnableOnIOS, switches.EnableOnAndroid, switches.EnableInEditor);
        Fill(MenuAdHandler, remote.Banners?.Menu);
        Fill(FullBannerAdHandler, remote.Banners?.FullBanner);
        Fill(MiniAdHandler, remote.Banners?.Mini);

        // Sorted by preference, not by the build's order; a network that is not named is left out.
        // With B, A, B preferred and A, B, C available this gives B, A. SetPreferredMediation must
        // have run before, as it stores the names read here.
        _mediation.Networks =
            [.. AdsPlayerPrefs.PreferredMediations.Distinct().SelectMany(name => AvailableMediation.Where(it => it.ServiceName == name))];
        _mediation.Telemetry.Subscribe(_mediation.Networks);
        RunWhileAlive(InitializeAdsServiceAsync);
        _banner.ScheduleRetry(immediate: true);

        static void Fill(RemoteAdHandler slot, BannerAdConfig? section)
        {
            // A section that is missing or switched off leaves the slot as it was.
            if (section is { Enable: true })
                slot.SetValues(section);
        }
    }

    private static void SetPreferredMediation(MediationConfig config)
    {
        MyDebug.Verbose($"PreferredBanner: {config.PreferredBanner}, PreferredInterstitial: {config.PreferredInterstitial}, "
            + $"PreferredRewarded: {config.PreferredRewarded}");
        List<string> order = config.GetSortedPreferredMediations();
        // The sorted list wins; the single name serves only when that list is empty.
        AdsPlayerPrefs.PreferredMediations = order.Count > 0 || config.PreferredMediation == "" ? order : [config.PreferredMediation];
        AdsPlayerPrefs.PreferredBanner = config.PreferredBanner;
        AdsPlayerPrefs.PreferredInterstitial = config.PreferredInterstitial;
        AdsPlayerPrefs.PreferredRewarded = config.PreferredRewarded;
    }

    private async Task InitializeAdsServiceAsync(CancellationToken destroyed)
    {
        // Looks at the networks anew on each pass, as one that cannot work now may do so ten
        // seconds later, while one still initializing is not started twice. With no networks, All
        // is true at once and the loop is skipped.
        while (!_mediation.Networks.All(network => network.IsInitialized))
        {
            foreach (IAdService network in _mediation.Networks)
            {
                MyDebug.Verbose("Initialize : Run Init: " + network.ServiceName);
                if (network is { IsInitialized: false, IsInitializing: false } && _mediation.CanWork(network))
                    _mediation.Start(network);
            }

            await Wait.Seconds(InitializationPassSeconds, destroyed);
        }

        _readiness.RefreshPreloadLoop();
    }

    private void OnNetworkStarted()
    {
        if (CanShowInterstitialAd)
            _interstitial.LoadInBackground();
        _banner.ScheduleRetry(immediate: true);

        // Now, and not only when all are up: one network that never starts must not keep the others from preloading.
        _readiness.RefreshPreloadLoop();
    }

    private void ChangeNetworkStatus(NetworkStatus status)
    {
        _mediation.Status = status;
        // Until the first check the status is stored but not announced;
        // WaitForFirstNetworkCheckAsync makes up for that.
        if (!_connectivity.FirstChecked)
            return;
        _readiness.Announce();
        if (_mediation.Networks.Any(_mediation.CanWork))
            _banner.ScheduleRetry(immediate: true);
    }

    private async Task WaitForFirstNetworkCheckAsync(CancellationToken destroyed)
    {
        await Wait.Until(() => _connectivity.FirstChecked, destroyed);
        _readiness.Announce();
        _banner.ScheduleRetry(immediate: true);
    }

    private void SetAllMediationRegulations()
    {
        foreach (IAdService network in _mediation.Networks)
            network.SetRegulations();
    }
}
