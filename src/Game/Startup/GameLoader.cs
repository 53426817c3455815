/*
 * Runs the game's start in order: one frame of scenery, JSON readers warming up in the background,
 * the store opened, the starters, then the container and its services. The Register methods only
 * fill _services, apart from a few instances made on the spot. BuildContainer then creates the
 * types listed in _gameServices, in the order of their registration, and the
 * GameStartupCoordinator takes over from there. An exception on the way, unless it comes from
 * cancellation, ends in StartupSequence.GiveUp.
 */
using Microsoft.Extensions.DependencyInjection;
using Quorvanta.Core.DeepLinks;
using Quorvanta.Core.Levels.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Challenge.Rules;
using Quorvanta.Game.Challenge.Rules.Saving;
using Quorvanta.Game.Developer;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Flight;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Flow;
using Quorvanta.Game.LiveOps.Wheel;
using Quorvanta.Game.Notifications;
using Quorvanta.Game.Play;
using Quorvanta.Game.Privacy;
using Quorvanta.Game.Sharing;

namespace Quorvanta.Game.Startup;

/// <summary>Where the engine enters the game: makes every service, once and in a fixed order, and opens the splash.</summary>
public sealed class GameLoader : Component
{
    private readonly ServiceCollection _services = [];
    /// <summary>
    /// Types to be made at once when the container is ready; their order here is the order of
    /// creation.
    /// </summary>
    private readonly List<Type> _gameServices = [];
    /// <summary>
    /// Made before the container, because InitializeConfigBasedServices works on it directly when
    /// the config arrives.
    /// </summary>
    private readonly InternetConnectivityService _connectivity = new();

    protected override void OnCreated() => Scenery.Show(Garden.Home);

    protected override void OnStart() => RunWhileAlive(StartAsync);

    // The container never disposes an instance that was handed to it.
    protected override void OnDestroyed() => _connectivity.Dispose();

    /// <summary>Builds the JSON readers in the background. Each takes up to half a frame, which would delay the start or a view.</summary>
    private static void WarmUpJsonReaders()
    {
        // Not awaited: the start goes on while the readers are built.
        App.Current.RunInBackground(RemoteConfigController.WarmUp).Forget();
        App.Current.RunInBackground(App.Current.Audio.WarmUp).Forget();
        App.Current.RunInBackground(() =>
        {
            FlowAssets.WarmUp();
            PlayerPrefsMonthlyChallengeRepository.WarmUp();
            LeaderboardCache.WarmUp();
        }).Forget();
    }

    /// <summary>What must work before any service exists.</summary>
    private void RunStarters()
    {
        AssetCleanupCoordinator.Initialize();

        TrackingSdks sdks = App.Shared<TrackingSdks>();
        var appMetrica = new AppMetricaActivationCoordinator(sdks.AppMetrica);
        // Without a consent service from the SDKs a local one is used. It receives the lookup of
        // HomeQuestions as a function, not its result, because the container that makes it does
        // not exist yet.
        IConsentService consentService = sdks.Consent ?? new LocalConsentService(App.Service<HomeQuestions>);
        var tracking = Create<TrackingAuthorizationService>("Tracking Authorization");
        ConsentManager consent = Object.AddChild("Consent Manager").Add(new ConsentManager(consentService, tracking) { AskOnStart = true });
        // Registered as a finished instance; the ad manager's factory asks for it later.
        _services.AddSingleton(consent);
        AnalyticsBootstrap.AutoBootstrap(Object, consent, appMetrica);
        _services.AddSingleton(DeepLinkBootstrap.AutoBootstrap(Object, appMetrica).Links);
    }

    private async Task StartAsync(CancellationToken cancellation)
    {
        // The first frame shows only the sky, and is drawn before any of the start-up work below.
        await Wait.NextFrame(cancellation);
        WarmUpJsonReaders();
        try
        {
            // The starters and services below wait for this, so none of them runs before the store
            // is open.
            await App.Current.Store.Opened.WaitAsync(cancellation);
            RunStarters();
            await BuildContainer().GetRequiredService<GameStartupCoordinator>().StartAsync(cancellation);
        }
        catch (Exception e) when (!cancellation.IsCancellationRequested)
        {
            StartupSequence.GiveUp(e);
        }
    }

    private ServiceProvider BuildContainer()
    {
        App.Current.TargetFrameRate = 60;
        RegisterGameServices();
        RegisterPureServices();
        // Subscribed before any service is made, since making them starts the remote config, and
        // its data must not arrive unheard.
        RemoteConfigController.OnRemoteDataFill += InitializeConfigBasedServices;
        RegisterInterfaceServices();
        _services.AddSingleton<GameStartupCoordinator>();

        ServiceProvider container = _services.BuildServiceProvider();
        // Set before the loop, so that services made there can already be looked up through the
        // app.
        App.Current.Services = container;
        // Asking for a service is what creates it. One that an earlier service needed already
        // exists and is simply returned.
        foreach (Type service in _gameServices)
            container.GetRequiredService(service);
        container.GetRequiredService<GameFlowDirector>().Initialize();
        return container;
    }

    private void InitializeConfigBasedServices()
    {
        // Unsubscribes itself, so that a later arrival of config data does not initialise the
        // connectivity service twice.
        RemoteConfigController.OnRemoteDataFill -= InitializeConfigBasedServices;
        NetworkConfig network = RemoteConfigController.Instance.NetworkConfig;
        // The addresses come from the config, the timings are fixed here: 3 seconds times the
        // factor of 2 is already the maximum of 6.
        _connectivity.Initialize(
            network.DomesticUrls, network.InternationalUrls, network.ConnectionType(),
            baseIntervalSeconds: 3, maxIntervalSeconds: 6, backoffFactor: 2, quickRecoverySeconds: 5);
    }

    /// <summary>Components that run from the start, made in this order.</summary>
    private void RegisterGameServices()
    {
        _services.AddSingleton(this);
        RegisterNew<Music>("Music");
        RegisterNew<Sound>("Sound");
        RegisterNew<ImageKeeper>("Image Keeper");
        RegisterNew<ShareController>("Share Service");
        RegisterNew<PlayFabController>("PlayFab Service");
        RegisterNew<FriendController>("Friend Service");
        // Already exists, so it is registered as an instance and is not in the list of types to
        // create.
        _services.AddSingleton(LevelDesignerController.Instance);
        RegisterNew<LevelsManager>("Levels Service");
        RegisterNew<SaveWatch>("Save Watch");
        RegisterNew<HapticController>("Haptics");
        // The controller is looked up now, but its Start runs only when the container makes the
        // service, after those registered above.
        RegisterAtStart(RemoteConfigController.Instance.Start);
        RegisterAtStart(() => App.Current.Stage.Root.AddChild("Debugger").Stretch().Add<DebuggerController>());
        RegisterNew<AuthenticateController>("Sign-in");

        // Last, because making it also makes the flow director and the ad manager, which need the services above.
        RegisterNew<NotificationController>("Notification Service");
    }

    /// <summary>Plain classes, made when first asked for.</summary>
    private void RegisterPureServices()
    {
        _services.AddSingleton(App.Current.Clock);
        _services.AddSingleton<LevelDisk>();

        _services.AddSingleton<IPlayerMonetizationService, PlayerMonetization>();
        _services.AddSingleton<IFreeBundleClaimService, FreeBundleClaimService>().AddSingleton<FreePackClaimService>();
        _services.AddSingleton<PurchaseTransactionProcessor>().AddSingleton<StoreEventHandler>();

        _services.AddSingleton<GameplaySession>();

        _services.AddSingleton<MonthlyChallengeRewardService>().AddSingleton<MonthlyChallengeChallengeLauncher>()
            .AddSingleton<IMonthlyChallengeService, MonthlyChallengeService>().AddSingleton<ChallengeExit>();

        FlowAssets.Register(App.Current.Assets);
        // The three interfaces hand back the one GameFlowDirector. Registering the class under
        // each of them directly would create separate directors with separate state.
        _services.AddSingleton<GameFlowDirector>()
            .AddSingleton<IFlowDirector>(container => container.GetRequiredService<GameFlowDirector>())
            .AddSingleton<IFlowSetter>(container => container.GetRequiredService<GameFlowDirector>())
            .AddSingleton<IDataSyncer>(container => container.GetRequiredService<GameFlowDirector>());

        _services.AddSingleton<ICoinTargetRegistry, CoinTargetRegistry>();
        _services.AddSingleton<ICoinGrantFlow, CoinGrantFlow>();
        _services.AddSingleton<WheelPrize>();

        _services.AddSingleton<VersionDataSyncer>();
        _services.AddSingleton<LocalNotificationService>();
        // One instance under both its class and its interface. OnDestroyed disposes it.
        _services.AddSingleton(_connectivity).AddSingleton<IInternetConnectivityService>(_connectivity);
    }

    private void RegisterInterfaceServices()
    {
        _services.AddSingleton(App.Current.Stage);

        // Made at once, unlike the services around it, because the ad manager's factory below
        // captures it.
        UiManager uiManager = UiManager.Create(ViewCatalogue.Views);
        _services.AddSingleton(uiManager).AddSingleton<IUiManager>(uiManager);
        // Created on first request, such as when the local consent service needs to ask something.
        _services.AddSingleton(_ => Create<HomeQuestions>("Home Questions"));

        _services.AddSingleton(container => Object.AddChild("Ad Manager")
            .Add(App.Shared<AdSources>().CreateManager(container.GetRequiredService<ConsentManager>(), uiManager)));
        _services.AddSingleton<RewardedAdLoadingPresenter>();

        _services.AddSingleton<ICoinRewardFeedback>(_ => Create<CoinRewardFeedback>("Coin Reward Feedback"));
    }

    private void RegisterNew<T>(string objectName) where T : Component, new() => RegisterAtStart(() => Create<T>(objectName));

    private void RegisterAtStart<T>(Func<T> start) where T : class
    {
        // Registered under T, the return type of the function, which must be the type that other
        // services ask for. The function runs once, at the first request.
        _services.AddSingleton(_ => start());
        _gameServices.Add(typeof(T));
    }

    /// <summary>
    /// Puts each component on a child object of its own under the loader.
    /// </summary>
    private T Create<T>(string objectName) where T : Component, new() => Object.AddChild(objectName).Add<T>();
}
