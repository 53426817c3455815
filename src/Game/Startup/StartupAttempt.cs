using Quorvanta.Game.Account;

namespace Quorvanta.Game.Startup;

/// <summary>
/// One try at making the game ready: configuration, language, levels, the online services and the views.
/// It listens to events that outlive the splash, so it must be disposed. The splash waits neither for the login nor for push
/// messaging, so their listeners are static and stay until they have been called.
/// </summary>
internal sealed class StartupAttempt(IUiManager ui, VersionDataSyncer versionDataSyncer, SplashProgress progress) : IDisposable
{
    private const int StepPercent = 25;
    private const int WholeBar = 100;
    private const int ConfigurationWaitSeconds = 6;
    private const int OnlineTimeoutSeconds = 12;

    private readonly StartupReport _report = App.Shared<StartupReport>();
    private readonly CancellationTokenSource _online = new();
    private bool? _levelsLoaded;
    private bool _serverAnswered;

    public static string PrimaryLanguage => Prefs.Language is { Length: > 0 } stored ? stored : DefaultData.GetDefaultLanguage();

    /// <summary>True when everything is ready and the bar is full; false as soon as the game cannot start.</summary>
    public async Task<bool> PrepareAsync(CancellationToken cancellation)
    {
        RemoteConfigController config = RemoteConfigController.Instance;
        config.EnsureInitialized();
        await LanguageHandler.SetLanguage(PrimaryLanguage);
        if (!await EnsureConfigurationAsync(config, cancellation))
            return false;

        progress.Add(StepPercent);
        versionDataSyncer.CheckApplicationVersion();
        GameState.CurrentLevelsType = GameState.LevelsType.None;
        GoOnline(config);

        await ui.PreloadViews().WaitAsync(cancellation);
        progress.Add(StepPercent);

        if (!await HoldsWithinAsync(OnlineTimeoutSeconds, () => _levelsLoaded is { } loaded && (!loaded || _serverAnswered), cancellation))
        {
            _report.TimedOut = true;
            progress.Add(WholeBar);
            _online.Cancel();
        }

        // Without an answer of the server the game can start; without levels it cannot.
        await Wait.Until(() => _levelsLoaded is { } loaded && (!loaded || progress.IsFull), cancellation);
        return _levelsLoaded == true && config.IsStartupConfigReady;
    }

    public void Dispose()
    {
        LevelsManager.OnLevelsLoaded -= OnLevelsLoaded;
        LevelsManager.OnLevelsLoadFailed -= OnLevelsLoadFailed;
        RemoteConfigController.OnDataSyncTryCompleted -= OnServerAnswer;
        _online.Cancel();
    }

    private static async Task<bool> HoldsWithinAsync(double seconds, Func<bool> condition, CancellationToken cancellation)
    {
        GameTime time = App.Current.Time;
        double deadline = time.RealNow + seconds;
        await Wait.Until(() => condition() || time.RealNow >= deadline, cancellation);
        return condition();
    }

    /// <summary>When neither cache nor built-in document is usable, only the server can help.</summary>
    private async Task<bool> EnsureConfigurationAsync(RemoteConfigController config, CancellationToken cancellation)
    {
        if (!config.IsStartupConfigReady)
        {
            config.SyncWithRemote(_online.Token);
            await HoldsWithinAsync(ConfigurationWaitSeconds, () => RemoteConfigController.ServerAnswer is not null, cancellation);
        }

        cancellation.ThrowIfCancellationRequested();
        return config.IsStartupConfigReady;
    }

    private void GoOnline(RemoteConfigController config)
    {
        LevelsManager.OnLevelsLoaded += OnLevelsLoaded;
        LevelsManager.OnLevelsLoadFailed += OnLevelsLoadFailed;
        LevelsManager levels = LevelsManager.Instance;
        if (levels.AllLevelsLoaded && levels.TryGetPlayableMainLevelIndex(Prefs.GetStartupRequestedMainLevel(), out _))
            OnLevelsLoaded();
        else
            levels.PrepareLevels(_online.Token);
        _report.WentOnline = true;

        // An earlier attempt may still be waiting.
        PlayFabController.OnLoginResultRecieved -= OnLoginResult;
        PlayFabController.OnLoginResultRecieved += OnLoginResult;
        PlayFabController.InitialPlayFab();

        RemoteConfigController.OnDataSyncTryCompleted += OnServerAnswer;
        config.SyncWithRemote(_online.Token);

        // Initialize also starts the crash reports, so it is called even when analytics has made Firebase ready already.
        FirebaseMessagingService.Initialized -= OnPushMessagingInitialized;
        FirebaseMessagingService.Initialize();
        if (FirebaseMessagingService.IsInitialized)
            OnPushMessagingInitialized();
        else
            FirebaseMessagingService.Initialized += OnPushMessagingInitialized;
    }

    private void OnLevelsLoaded() => OnLevelsSettled(loaded: true);

    private void OnLevelsLoadFailed() => OnLevelsSettled(loaded: false);

    private void OnLevelsSettled(bool loaded)
    {
        LevelsManager.OnLevelsLoaded -= OnLevelsLoaded;
        LevelsManager.OnLevelsLoadFailed -= OnLevelsLoadFailed;
        _levelsLoaded = _report.LevelsLoaded = loaded;
        progress.Add(loaded ? StepPercent : WholeBar);
    }

    private void OnServerAnswer(bool isSuccess)
    {
        RemoteConfigController.OnDataSyncTryCompleted -= OnServerAnswer;
        _serverAnswered = true;
        _report.ConfigurationReceived = isSuccess;
        progress.Add(StepPercent);

        // Called for its side effect: it repairs a stored first-open date that cannot be read.
        Prefs.GetNewFirstOpenAsDateTime();
    }

    private static void OnPushMessagingInitialized()
    {
        FirebaseMessagingService.Initialized -= OnPushMessagingInitialized;
        App.Shared<StartupReport>().PushMessagingReady = FirebaseMessagingService.IsInitialized;
        LanguageHandler.SetPlayerLanguageOnAnalytic(false);
        FirebaseMessagingService.StartListening();
    }

    private static void OnLoginResult(bool isLoggedIn)
    {
        if (!isLoggedIn)
            return;

        PlayFabController.OnLoginResultRecieved -= OnLoginResult;
        PlayFabController.ManageInventory(handleCoins: false);
        TimeController.ReadAndSaveCurrentTimeFromInternet();

        var lastSync = new DateTime(Prefs.GetLastExtraWordsSyncedTime(LanguageHandler.CurrentLanguage));
        if (Prefs.IsExtraWordRestoreDue
            || TimeController.GetDaysBetweenTwoTimes(TimeController.GetCurrentTime(lastSync.Kind), lastSync) > 1)
            PlayfabUtility.SetUserExtraFromLocal();
    }
}
