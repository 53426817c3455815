using Microsoft.Extensions.DependencyInjection;
using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Diagnostics;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Flight;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Levels;
using Quorvanta.Game.Levels.Storage;
using Quorvanta.Game.Notifications;
using Quorvanta.Game.Sharing;
using Quorvanta.Game.Shell;

namespace Quorvanta.Game.Startup;

/// <summary>Where the engine enters the game: makes every service, once and in a fixed order, and opens the splash.</summary>
public sealed class GameLoader : Component
{
    private readonly ServiceCollection _services = [];
    private readonly List<Type> _gameServices = [];

    protected override void OnStart() => RunWhileAlive(StartAsync);

    /// <summary>Static facades that must work before any service exists: logging, analytics, deep links.</summary>
    private static void RunStarters()
    {
    }

    private async Task StartAsync(CancellationToken cancellation)
    {
        await Wait.NextFrame(cancellation);
        RunStarters();

        App.Current.TargetFrameRate = 60;
        RegisterGameServices();
        RegisterPureServices();
        RegisterInterfaceServices();

        ServiceProvider container = _services.BuildServiceProvider();
        App.Current.Services = container;
        foreach (Type service in _gameServices)
            container.GetRequiredService(service);
    }

    /// <summary>Components that run from the start, made in this order.</summary>
    private void RegisterGameServices()
    {
        _services.AddSingleton(this);

        // RegisterNew<Music>("Music");

        // RegisterNew<Sound>("Sound");

        // RegisterNew<ThemeHandler>("Theme Service");

        RegisterNew<NotificationController>("Notification Service");

        // RegisterNew<ImageKeeper>("Image Keeper");

        RegisterNew<ShareController>("Share Service");

        RegisterNew<PlayFabController>("PlayFab Service");
        RegisterNew<FriendController>("Friend Service");

        // RegisterNew<LevelDesignerController>("Level Designer");

        RegisterNew<LevelsManager>("Levels Service");

        // RegisterNew<HapticController>("Haptics");

        // RegisterNew<RemoteConfigController>("Remote Config");

        RegisterNew<DebuggerController>("Debugger");
        RegisterNew<AuthenticateController>("Sign-in");
    }

    /// <summary>Plain classes, made when first asked for.</summary>
    private void RegisterPureServices()
    {
        _services.AddSingleton(App.Current.Clock);
        _services.AddSingleton<LevelDisk>();

        _services.AddSingleton<IPlayerMonetizationService, PlayerMonetization>();
        _services.AddSingleton<IFreeBundleClaimService, FreeBundleClaimService>();
        _services.AddSingleton<PurchaseTransactionProcessor>().AddSingleton<StoreEventHandler>();

        // GameplaySession

        // GameFlowDirector: one registration, its interfaces forwarded to it

        _services.AddSingleton<ICoinTargetRegistry, CoinTargetRegistry>();
        _services.AddSingleton<ICoinGrantFlow, CoinGrantFlow>();

        // VersionDataSyncer, InternetConnectivityService
    }

    private void RegisterInterfaceServices()
    {
        _services.AddSingleton(App.Current.Stage);

        UiManager uiManager = UiManager.Create();
        _services.AddSingleton(uiManager).AddSingleton<IUiManager>(uiManager);

        _services.AddSingleton(_ => Create<AdManager>("Ad Manager"));
        _services.AddSingleton<RewardedAdLoadingPresenter>();

        _services.AddSingleton<ICoinRewardFeedback>(_ => Create<CoinRewardFeedback>("Coin Reward Feedback"));
    }

    private void RegisterNew<T>(string objectName) where T : Component, new()
    {
        _services.AddSingleton(_ => Create<T>(objectName));
        _gameServices.Add(typeof(T));
    }

    private T Create<T>(string objectName) where T : Component, new() => Object.AddChild(objectName).Add<T>();
}
