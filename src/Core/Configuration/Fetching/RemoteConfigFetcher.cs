namespace Quorvanta.Core.Configuration;

/// <summary>
/// The start-up fetch, whose answer is applied at once, and the one retry from home, whose answer waits for the
/// next launch.
/// </summary>
internal sealed class RemoteConfigFetcher(RemoteConfigController store, Experiments experiments)
{
    private const double HomeRetryNetworkStabilizationSeconds = 1.5;

    // Asking the system takes a fifth of a frame's budget, and a player may be offline for hours.
    private const double OfflinePollSeconds = 0.25;

    private CancellationTokenSource? _newest;
    private int _attempts;
    private bool _syncStarted;
    private bool _syncSucceeded;
    private bool _homeRetryRequested;
    private bool _homeRetryStarted;

    public bool? ServerAnswer { get; private set; }

    private static bool IsReachable => App.Current.IsNetworkReachable;

    public void Sync(CancellationToken cancellation)
    {
        _syncStarted = true;
        ServerAnswer = null;
        SyncAsync(cancellation).Forget();
    }

    public bool RequestHomeRetry()
    {
        if (!_syncStarted || _syncSucceeded || _homeRetryRequested || _homeRetryStarted)
            return false;

        _homeRetryRequested = true;
        RetryFromHomeAsync().Forget();
        return true;
    }

    private static void UpdateIranianStatusFromBuildAndTimeZone()
    {
        if (!Prefs.IsIranian && (Utils.GetBuildType() is "Myket" or "CafeBazaar" or "iApps" || TimeZoneUtility.IsIranTimeZone()))
            Prefs.IsIranian = true;
    }

    /// <summary>For the steps beside the fetch: whatever becomes of them, the splash must hear its end.</summary>
    private static void Attempt(Action step, string what) =>
        Guard.Run(step, failure => MyDebug.LogError(new InvalidOperationException($"RemoteConfig: failed to {what}", failure)));

    private static FetchOutcome Stage(string text)
    {
        if (!RemoteConfigRules.TryValidateRemoteConfigForNextLaunch(text, out int version, out string reason))
        {
            MyDebug.LogWarning($"[Remote Config] Home retry response rejected: {reason}.");
            return FetchOutcome.HostFailure("validation", reason);
        }

        ConfigSection.ReportUnknownEntries(ConfigJson.ParseDocument(text)!);
        string language = RemoteConfigController.LanguageContext;
        if (!Prefs.TrySavePendingRemoteConfig(text, version, language, App.Current.Version, Utils.GetBuildType()))
            return FetchOutcome.Failure("cache", "pending_cache_save_failed");

        Attempt(WebsiteFinder.RefreshGeneratedFailure, "refresh request failure state");
        MyDebug.Info($"[Remote Config] Version {version} cached for the next launch without runtime activation.");
        return FetchOutcome.Success(version);
    }

    private async Task SyncAsync(CancellationToken cancellation)
    {
        int previous = Prefs.CustomRemoteConfigVersion;
        string country = store.RealTimeCountryCode;
        long startedAt = App.Current.Clock.GetTimestamp();
        Attempt(UpdateIranianStatusFromBuildAndTimeZone, "resolve region");
        if (await FetchAsync(RemoteConfigFetchMode.ApplyImmediately, Apply, cancellation) is not { } outcome)
            return;

        long milliseconds = (long)Math.Round(App.Current.Clock.GetElapsedTime(startedAt).TotalMilliseconds);
        Attempt(outcome.IsSuccess ? TrackSuccess : TrackFailure, "track sync result");
        _syncSucceeded |= outcome.IsSuccess;
        ServerAnswer = outcome.IsSuccess;
        store.NotifySyncCompleted(outcome.IsSuccess);

        void TrackSuccess() => RevenueAnalytics.TrackRemoteConfigActivated(
            previous.ToString(), outcome.Version.ToString(), "network", outcome.Country,
            milliseconds, outcome.Version != previous, _attempts);

        void TrackFailure() => RevenueAnalytics.TrackRemoteConfigSyncFailed(
            previous.ToString(), previous > 0 ? "cache" : "default", country,
            outcome.Stage, outcome.Reason, outcome.Error, outcome.Host, outcome.HttpStatus, milliseconds, _attempts);
    }

    /// <summary>Null when a newer fetch has taken this one's place: only the newest reports.</summary>
    private async Task<FetchOutcome?> FetchAsync(
        RemoteConfigFetchMode mode, Func<string, FetchOutcome> accept, CancellationToken cancellation)
    {
        using var own = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        (CancellationTokenSource? superseded, _newest) = (_newest, own);
        superseded?.Cancel();

        FetchOutcome outcome = await RemoteConfigRequest.SendAsync(mode, ++_attempts, accept, own.Token);
        if (_newest != own)
            return null;

        _newest = null;
        if (outcome.IsHostFailure)
            Attempt(WebsiteFinder.RecordGeneratedFailure, "record request failure");
        return outcome;
    }

    private FetchOutcome Apply(string text)
    {
        if (ConfigJson.ParseDocument(text) is not { } document)
        {
            MyDebug.LogWarning("[Remote Config] Response is not a valid JSON object.");
            return FetchOutcome.HostFailure("parse", "invalid_json");
        }

        Attempt(WebsiteFinder.RefreshGeneratedFailure, "refresh request failure state");
        try
        {
            ConfigSection.ReportUnknownEntries(document);
            store.ApplyMetadata(document);
            string? country = ConfigJson.TextOf(document, "country");
            MyDebug.Info($"[Remote Config] : Is Iranian : {Prefs.IsIranian} >>>> Country : {country ?? "<missing>"}");

            int version = RemoteConfigRules.VersionOf(document) ?? Prefs.CustomRemoteConfigVersion;
            if (!store.HandleCustomRemoteConfigData(text, invokeCallbacks: true, version))
                return FetchOutcome.Failure("apply", "invalid_startup_config");

            MyDebug.Info("RemoteConfig:DataReceived");
            MyDebug.Info(">>>>>>>> RC Data have been received");
            experiments.InitializeAbTesting(document);
            string seenFrom = store.RealTimeCountryCode is { Length: > 0 } code ? code : country ?? "";
            return FetchOutcome.Success(version) with { Country = seenFrom };
        }
        catch (Exception e)
        {
            MyDebug.LogError(new InvalidOperationException("RemoteConfig: failed to apply response", e));
            return FetchOutcome.Failure("apply", "apply_exception");
        }
    }

    private async Task RetryFromHomeAsync()
    {
        await Wait.Until(() => ServerAnswer is not null);
        if (!_syncSucceeded && !IsReachable)
            await WaitForStableNetworkAsync();
        _homeRetryRequested = false;

        // The splash may have run again meanwhile, after a change of language.
        if (_syncSucceeded || ServerAnswer is null)
            return;

        _homeRetryStarted = true;
        MyDebug.Info("[Remote Config] Starting the one-time Home retry for next-launch cache.");
        if (await FetchAsync(RemoteConfigFetchMode.StageForNextLaunch, Stage, CancellationToken.None) is { } outcome)
        {
            MyDebug.Info($"[Remote Config] Home retry completed. staged={outcome.IsSuccess}, "
                + $"version={(outcome.IsSuccess ? outcome.Version : Prefs.CustomRemoteConfigVersion)}, "
                + $"failureStage={outcome.Stage}, failureReason={outcome.Reason}.");
        }
    }

    private async Task WaitForStableNetworkAsync()
    {
        MyDebug.Info("[Remote Config] Home retry is waiting for internet connectivity.");
        TimeProvider clock = App.Current.Clock;
        do
        {
            while (!IsReachable && !_syncSucceeded)
                await Wait.RealSeconds(OfflinePollSeconds);
            if (_syncSucceeded)
                return;

            MyDebug.Info("[Remote Config] Internet connectivity restored; stabilizing before Home retry.");
            long since = clock.GetTimestamp();
            await Wait.Until(() => !IsReachable || clock.GetElapsedTime(since).TotalSeconds >= HomeRetryNetworkStabilizationSeconds);
        }
        while (!IsReachable);
    }
}
