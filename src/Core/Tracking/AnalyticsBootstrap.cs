/*
 * Owns the analytics dispatcher for the length of a session. AutoBootstrap adds the component if a
 * provider is active; OnCreated then builds the providers, settles consent, attaches the
 * dispatcher to Analytics and initializes it. Update ticks it in each frame and restarts failed
 * providers at intervals. Quitting and destruction both lead to EndSession, which sends the last
 * events before it shuts the dispatcher down. A null _dispatcher means that the session has not
 * begun or is over, and the frame, pause and end handlers then do nothing.
 */
using Quorvanta.Core.Backend;
using static Quorvanta.Core.Tracking.EventBuilder;

namespace Quorvanta.Core.Tracking;

/// <summary>Builds the pipeline that the settings ask for, drives it frame by frame, and reports the session's own events.</summary>
public sealed class AnalyticsBootstrap(AnalyticsSettings settings, ConsentManager consent, AppMetricaActivationCoordinator appMetrica)
    : Component
{
    private const int DebugHistoryLimit = 100;

    private readonly GameTime _time = App.Current.Time;
    private AnalyticsDispatcher? _dispatcher;
    private VelmoraAnalyticsConsentSource? _consentSource;
    private double _sessionStartedAt;
    private double _nextHealthCheckAt;

    /// <summary>Providers that failed are started anew also where no health is to be reported.</summary>
    private int HealthCheckSeconds => settings.AnalyticsHealthIntervalSeconds is > 0 and int seconds
        ? seconds
        : AnalyticsSettings.UsualHealthIntervalSeconds;

    /// <summary>
    /// Real time since OnCreated, cut to whole milliseconds: 2.3456 seconds give 2345.
    /// </summary>
    private long SessionElapsedMilliseconds => (long)((_time.RealNow - _sessionStartedAt) * 1000);

    /// <summary>Starts analytics under the parent, unless no provider would listen.</summary>
    public static void AutoBootstrap(SceneObject parent, ConsentManager consent, AppMetricaActivationCoordinator appMetrica)
    {
        // These settings are read here once and handed to the component, so the choice made below
        // and the pipeline rest on the same values.
        var settings = new AnalyticsSettings(App.Current.Settings);
        if (settings.HasExternalProvider || settings.IsDebugProviderActive)
            parent.AddChild("[Velmora] Analytics").Add(new AnalyticsBootstrap(settings, consent, appMetrica));
        else
            AnalyticsLog.Error("No analytics provider is enabled.");
    }

    /// <summary>Tells analytics and the crash reports who has logged in.</summary>
    public static void SetUserId(string? userId)
    {
        Analytics.SetUserId(userId);
        FirebaseCrashReporter.SetUserId(userId);
    }

    protected override void OnCreated()
    {
        string sessionId = Guid.NewGuid().ToString("N");
        // Counts this run before the dispatcher and its context provider exist, so the session
        // count already includes it when the first event is sent.
        AnalyticsInstallState.BeginSession();
        _sessionStartedAt = _time.RealNow;
        _nextHealthCheckAt = _time.RealNow + HealthCheckSeconds;
        _dispatcher = new AnalyticsDispatcher(
            BuildProviders(), new DefaultAnalyticsContextProvider(), settings.MaxQueuedEventsPerProvider, settings.MaxFlushPerFrame,
            settings.LogValidationFailures, settings.EventSchemaVersion,
            AnalyticsRoutingPolicy.CreateQuorvantaDefault(settings.RouteUnknownEventsToExternalProviders));

        // The session id and the consent are set while no dispatcher is attached. Analytics
        // remembers them, and Configure hands them over ahead of the events that have been waiting
        // since the launch.
        Analytics.SetGlobalProperty("session_id", sessionId);
        ConfigureConsent();
        Analytics.Configure(_dispatcher);
        _dispatcher.Initialize();
        if (settings.TrackLifecycleEvents)
            Event(AnalyticsEventNames.SessionStarted).Value("session_id", sessionId).Value("start_reason", "app_launch").Send();

        // The screens report before the last steps, and the store, which holds the backend's queue, closes after them.
        App.Current.OnQuit(_ =>
        {
            EndSession("app_quit");
            return Task.CompletedTask;
        });
    }

    protected override void Update()
    {
        if (_dispatcher is null)
            return;

        _dispatcher.Tick();
        if (_dispatcher.CanDrain)
            App.Current.KeepAwake();

        // The check does two jobs on one timer: it restarts failed providers in any case, and
        // reports health if the settings ask for it. With an interval of 0 the restart still comes
        // round every 300 seconds, without a report.
        if (_time.RealNow < _nextHealthCheckAt)
            return;
        _dispatcher.RestartFailed();
        if (settings.TrackAnalyticsHealth && settings.AnalyticsHealthIntervalSeconds > 0)
            TrackAnalyticsHealth("interval");
        // Counted from now and not from the time that was due, so a long stall is followed by one
        // check and not by a burst of them.
        _nextHealthCheckAt = _time.RealNow + HealthCheckSeconds;
    }

    protected override void OnApplicationPause(bool paused)
    {
        if (_dispatcher is null || !settings.TrackLifecycleEvents)
            return;

        Event(paused ? AnalyticsEventNames.ApplicationBackground : AnalyticsEventNames.ApplicationForeground)
            .Value("session_elapsed_ms", SessionElapsedMilliseconds).Send();
        // The background event is sent first, so that this flush covers it too.
        if (paused)
            Analytics.Flush();
    }

    protected override void OnDestroyed() => EndSession("bootstrap_destroyed");

    private static void TrackAnalyticsHealth(string reason)
    {
        // Read before the event is sent, so a report does not count itself.
        AnalyticsDiagnosticsSnapshot counts = Analytics.Diagnostics;
        Event(AnalyticsEventNames.AnalyticsHealth)
            .Value("reason", reason)
            .Value("accepted_count", counts.Accepted)
            .Value("rejected_count", counts.Rejected)
            .Value("unrouted_count", counts.Unrouted)
            .Value("queue_drop_count", counts.QueueDrops)
            .Value("provider_failure_count", counts.ProviderFailures)
            .Send();
    }

    private List<IAnalyticsProvider> BuildProviders()
    {
        TrackingSdks sdks = App.Shared<TrackingSdks>();
        List<IAnalyticsProvider> providers = [];
        if (settings.IsDebugProviderActive)
            providers.Add(new DebugAnalyticsProvider(settings.LogDebugPayload, DebugHistoryLimit));
        if (settings.EnableFirebase)
            providers.Add(new FirebaseAnalyticsProvider(sdks.FirebaseAnalytics));
        if (settings.EnableGameAnalytics)
            providers.Add(new GameAnalyticsProvider(sdks.GameAnalytics));
        if (settings.EnableAppMetrica)
            providers.Add(new AppMetricaAnalyticsProvider(settings.AppMetricaApiKey, appMetrica));

        // Three cases: a valid configuration adds the provider, an enabled but invalid one leaves
        // a warning, and a backend that is switched off passes in silence. The guard turns a
        // failed creation into a warning, so that the providers gathered above are still returned.
        if (settings.HasValidNorvekConfiguration)
        {
            Guard.Run(
                () => providers.Add(new NorvekAnalyticsProvider(NorvekClientOwner.Acquire(settings.NorvekClientSettings))),
                failure => AnalyticsLog.Warning($"Norvek provider creation failed: {failure}"));
        }
        else if (settings.EnableNorvek)
        {
            AnalyticsLog.Warning("The game's backend gets no events: "
                + "Backend.ApiBaseUrl is no http(s) address, or Backend.PublishableKey no publishable key.");
        }

        return providers;
    }

    private void ConfigureConsent()
    {
        // Where the settings require no consent, it counts as granted and the consent manager is
        // not asked.
        if (!settings.RequireConsent)
        {
            Analytics.SetConsent(AnalyticsConsent.Granted);
            return;
        }

        _consentSource = new VelmoraAnalyticsConsentSource(consent);
        // Subscribed before the current state is asked for, so that a decision made from here on
        // arrives through the event.
        _consentSource.ConsentChanged += Analytics.SetConsent;
        _consentSource.Start();
        // The answer is this run's decision or, before that, the remembered one. With neither,
        // consent is pending until ConsentChanged brings it.
        if (_consentSource.TryGetCurrent(out AnalyticsConsent? known))
            Analytics.SetConsent(known);
        else
            Analytics.SetConsentPending();
    }

    /// <summary>Waits for no network: what the backend has not heard yet is in its durable queue.</summary>
    private void EndSession(string reason)
    {
        // Quitting and destruction can both come here. The first call clears the field, so the
        // second returns at once and the session ends once, with the first reason.
        if (_dispatcher is not { } dispatcher)
            return;

        _dispatcher = null;
        if (settings.TrackLifecycleEvents)
        {
            Event(AnalyticsEventNames.SessionEnded)
                .Value("session_duration_ms", SessionElapsedMilliseconds).Value("end_reason", reason).Send();
        }

        // These reports go through Analytics, so they have to be sent while the dispatcher is
        // still attached. This one is sent even with an interval of 0.
        if (settings.TrackAnalyticsHealth)
            TrackAnalyticsHealth("session_end");
        // Unsubscribes from the consent manager, so that a late decision no longer reaches
        // analytics through this source.
        _consentSource?.Dispose();
        Analytics.Shutdown(dispatcher);
    }
}
