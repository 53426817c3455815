/*
 * Checks how each external service receives events, identity, consent and push messages, by
 * reading the calls that the machine records in place of the real SDKs. Most tests start analytics
 * on an empty game, let a few frames pass for consent and start-up, and then compare recorded
 * calls as text. Send does this for a single event. Settings and replaced SDKs have to be in place
 * before StartAnalytics, and calls from other threads take effect in the next frame.
 */
using Quorvanta.Headless;
using static Quorvanta.Game.Tests.Tracking.AnalyticsRig;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class ProviderTests : IDisposable
{
    /// <summary>
    /// Recording is switched on here, before the constructor starts the game on this machine, so no
    /// early call is missed.
    /// </summary>
    private readonly TestMachine _machine = new TestMachine().RecordSdkCalls();
    private readonly HeadlessGame _game;

    public ProviderTests() => _game = HeadlessGame.StartEmpty(_machine);

    public void Dispose()
    {
        // The game goes first, because it still uses the machine while it shuts down.
        _game.Dispose();
        _machine.Dispose();
    }

    /// <summary>
    /// A level's number is preferred to its id for "level", and the id serves when there is no
    /// number. A provider equal to ad_provider is dropped as a duplicate. network_type is sent with
    /// ad_requested and left out in the other rows.
    /// </summary>
    [Theory]
    [InlineData("progression_completed", "level_id=fa_12 level_number=12", "level_end level=12 success=1 level_id=fa_12 level_number=12")]
    [InlineData("progression_started", "level_id=day_5", "level_start level=day_5 level_id=day_5")]
    [InlineData("ad_revenue_paid", "ad_provider=a provider=a revenue=0.5", "ad_impression ad_source=a value=0.5 ad_provider=a revenue=0.5")]
    [InlineData("offer_shown", "offer_id=a item_id=a product_id=b", "offer_shown item_id=a product_id=b offer_id=a")]
    [InlineData("ad_requested", "", "ad_requested network_type=wifi")]
    [InlineData("tutorial_step", "action=complete", "tutorial_complete action=complete")]
    public void Firebase_gets_its_own_names_and_nothing_that_it_knows_already(string name, string properties, string logged)
    {
        SdkCall call = Send("Firebase", name, Properties(properties));

        // These three accompany the mapped parameters. They are taken out so that the expected
        // text holds only what the row is about.
        var parameters = call.Properties.Where(parameter => parameter.Key is not ("store" or "session_id" or "event_id"));
        Assert.Equal(logged, $"{call.Event} {Describe(parameters)}");
    }

    // The routing table keeps these from Firebase today.
    [Fact]
    public void Coins_would_reach_Firebase_as_its_virtual_currency()
    {
        // The event's own value of 1 must give way to the amount of 50, which Firebase reads as
        // the value of the currency.
        var sent = new AnalyticsEvent("economy_source", Properties("currency=coin amount=50 value=1"));
        string name = FirebaseEventMapper.MapEventName(sent);

        Assert.Equal(
            "earn_virtual_currency virtual_currency_name=coin value=50 currency=coin amount=50",
            $"{name} {Describe(FirebaseEventMapper.ProjectParameters(sent, name, out _))}");
    }

    [Fact]
    public void Firebase_gets_the_25_parameters_that_matter_most_in_their_order_and_one_warning_about_the_rest()
    {
        // 23 flags from k22 down to k0 and the amount make 24, and store, session_id and event_id
        // bring them to 27. Two are too many, so k1 and k0 at the end are dropped.
        string[] keys = [.. Enumerable.Range(0, 23).Select(i => $"k{22 - i}")];
        OrderedDictionary<string, object> properties = new(keys.Select(key => KeyValuePair.Create(key, (object)true))) { ["amount"] = 1m };

        SdkCall call = Send("Firebase", "crowded", properties);
        // The second, identical event is cut in the same way but must not repeat the warning.
        Analytics.Track("crowded", properties);

        // The four that matter most come first whatever their place in the event, and the other 21
        // keep the order in which they were given.
        Assert.Equal(["store", "amount", "session_id", "event_id", .. keys[..21]], call.Properties.Select(parameter => parameter.Key));
        // A true arrives as the number 1.
        Assert.Equal(1, (int)call.Properties["k22"]!);
        Assert.Equal(["[Velmora.Analytics] Firebase 'crowded' exceeds 25 parameters; dropped: k1, k0"], _game.Warnings);
        // build_guid goes to Firebase once in a call of its own, so it takes up none of the 25
        // places.
        Assert.Single(_machine.CallsTo("Firebase"), sent => sent["name"] == "build_guid");
    }

    /// <summary>
    /// Levels are grouped in blocks of 100 that end on the round number: 1000 falls into 0901-1000
    /// and 1001 into 1001-1100. Level 1000 is still named singly, 1001 and 1200 by their block
    /// alone. A sink amount of -30 is reported as 30. Without an item id no resource event can be
    /// formed, so a design event takes its place.
    /// </summary>
    [Theory]
    [InlineData("progression_started", "level_number=1000", "NewProgressionEvent Start main 0901-1000 level_1000")]
    [InlineData("progression_completed", "level_number=1001", "NewProgressionEvent Complete main 1001-1100")]
    [InlineData("progression_started", "level_number=1200", "NewProgressionEvent Start main 1101-1200")]
    [InlineData("progression_started", "level_type=A::B!", "NewProgressionEvent Start a_b! unknown")]
    [InlineData(
        "progression_started", "level_type=monthly_challenge calendar_id=Persian calendar_year=1405 calendar_month=3 challenge_day=7",
        "NewProgressionEvent Start monthly_challenge persian_1405-03 day_07")]
    [InlineData("progression_milestone_reached", "milestone_level=500", "NewProgressionEvent Complete main_milestone level_0500")]
    [InlineData(
        "economy_sink", "currency=coin amount=-30 economy_item_type=hint economy_item_id=X", "NewResourceEvent Sink coin 30 hint x")]
    [InlineData("economy_sink", "currency=coin amount=30 economy_item_type=hint", "NewDesignEvent economy_sink")]
    [InlineData("ad_failed", "ad_format=banner ad_provider=a failure_reason=no_fill", "NewAdEvent FailedShow Banner a unknown NoFill")]
    [InlineData("ad_rewarded", "ad_format=rewarded_video placement=hint", "NewAdEvent RewardReceived RewardedVideo unknown hint")]
    [InlineData("progression_abandoned", "level_number=3", "NewDesignEvent progression_abandoned")]
    public void GameAnalytics_gets_each_event_as_one_of_its_kinds(string name, string properties, string call) =>
        Assert.Equal(call, Send("GameAnalytics", name, Properties(properties)).ToString());

    [Fact]
    public void Who_plays_and_in_which_language_reaches_every_service_once_it_is_ready()
    {
        // Both are set before analytics starts, so they must be remembered and handed on when the
        // services become ready.
        AnalyticsBootstrap.SetUserId("u1");
        ProductAnalytics.SetAppLanguage("xx");
        _game.StartAnalytics();
        _game.Frame(5);

        // The first set is the one that must be contained in the second, so further calls are
        // allowed. GameAnalytics gets "unknown" for the language "xx", while the other two get it
        // as it is.
        Assert.Superset(
            new HashSet<string>
            {
                "SetUserId u1", "SetUserProperty app_language xx", "SetCustomId u1", "SetCustomDimension01 unknown", "SetUserProfileId u1",
                "ReportUserProfile app_language xx",
            },
            _machine.CallsTo().Select(call => call.ToString()).ToHashSet());
    }

    [Fact]
    public void AppMetrica_is_activated_once_on_the_main_thread_and_analytics_joins_an_earlier_activation()
    {
        var coordinator = new AppMetricaActivationCoordinator(App.Shared<TrackingSdks>().AppMetrica);
        OtherThread.Run(() => coordinator.Activate(new("key", "first", DataSendingEnabled: false), "Links"));
        OtherThread.Run(() => coordinator.Activate(new("key", "second", DataSendingEnabled: false), "Links"));
        // Nothing may reach the SDK from the foreign thread. The request waits for the next frame
        // on the main one.
        Assert.Empty(_machine.CallsTo());

        _game.Frame();
        _game.StartAnalytics(coordinator);
        _game.Frame(5);

        // The earlier activation wins: "first" stays, and neither "second" nor the start of
        // analytics activates again.
        Assert.Equal("first", Assert.Single(_machine.CallsTo(), call => call.Call == "Activate")["appVersion"]);
        SdkCall reported = Assert.Single(_machine.CallsTo("AppMetrica"), call => call.Event is not null);
        Assert.Equal("app_launch", (string?)reported.Properties["start_reason"]);
    }

    [Fact]
    public void Without_Firebase_no_push_is_heard_and_the_other_services_go_on()
    {
        // Replaced before analytics starts, because the dependency check that fails here belongs
        // to the start-up.
        App.Shared<TrackingSdks>().Firebase = new MissingFirebase();
        _game.StartAnalytics();
        FirebaseMessagingService.Initialize();
        _game.Frame(5);
        FirebaseMessagingService.StartListening();
        _machine.Push.Send(new Dictionary<string, string> { ["Status"] = "Prize" });

        // The whole list is compared, so the failure is told once although both analytics and
        // messaging depend on Firebase.
        Assert.Equal(["[Velmora.Firebase] Firebase dependencies are unavailable: "], _game.Warnings);
        // Events for Firebase must not pile up, since it will never take them in this run.
        Assert.Equal((true, 0), (FirebaseRuntime.IsFailed, Analytics.Dispatcher!.GetQueuedEventCount("Firebase")));
        Assert.False(FirebaseMessagingService.TryConsumePendingNotification(out _));
        Assert.Equal(["AppMetrica"], _machine.CallsTo().Where(call => call.Event is not null).Select(call => call.Service));
    }

    [Fact]
    public void A_push_and_a_token_from_another_thread_are_taken_on_the_main_one()
    {
        FirebaseMessagingService.Initialize();
        _game.Frame();
        FirebaseMessagingService.StartListening();
        List<(string, bool)> heard = [];
        FirebaseMessagingService.TokenReceived += token => heard.Add((token, _game.App.IsMainThread));
        FirebaseMessagingService.PendingNotificationChanged += _ => heard.Add(("push", _game.App.IsMainThread));

        // Run returns when the thread has ended, so token and push are both waiting before the
        // frame that delivers them.
        OtherThread.Run(() =>
        {
            _machine.Push.IssueToken("t1");
            _machine.Push.Send(new Dictionary<string, string> { ["Status"] = "Invite" });
        });
        _game.Frame();

        // Both are heard in the order in which they were sent, and on the main thread.
        Assert.Equal([("t1", true), ("push", true)], heard);
        Assert.Equal(("t1", "invitefriends"), (Prefs.RemoteMessageToken, _game.Events.Single().Properties["deeplink_target"]));
    }

    [Fact]
    public void The_session_reports_its_pauses_its_health_and_its_one_end()
    {
        _game.StartAnalytics();
        _game.Advance(1);
        _game.Minimise();
        // Time passes without frames, as it does for a game in the background. The next frames
        // find the health report due.
        _machine.Clock.Advance(TimeSpan.FromSeconds(300));
        _game.Frame(2);
        _game.Restore();
        _game.Quit();
        // Destroying the window after the quit is a second occasion to end the session, which must
        // not report it again.
        _game.App.Stage.Window.Destroy();

        // The buffer is sent once on going to the background and once at the very end, after the
        // last health report, so that nothing stays behind.
        Assert.Equal(
            ["session_started", "application_background", "SendEventsBuffer", "analytics_health", "application_foreground",
                "session_ended", "analytics_health", "SendEventsBuffer"],
            _machine.CallsTo("AppMetrica").SkipWhile(call => call.Event is null).Select(call => call.Event ?? call.Call));
        // One second of play and 300 in the background give 301 seconds and a fraction, so the
        // pause counts. The session's end is last but one, as a health report follows it.
        Assert.Matches(@"session_duration_ms=301\d{3} end_reason=app_quit", Describe(_game.Events[^2].Properties));
        Assert.Equal(1, AnalyticsInstallState.SessionCount);
    }

    [Fact]
    public void Without_an_interval_only_the_end_of_the_session_reports_its_health()
    {
        _machine.Settings.With("Analytics.AnalyticsHealthIntervalSeconds", "0");
        _game.StartAnalytics();
        // Longer than the 300 seconds after which the test of the pauses sees a periodic report.
        _game.Advance(400);
        _game.Quit();

        Assert.Equal("session_end", Assert.Single(_game.Events, sent => sent.Name == "analytics_health").Properties["reason"]);
    }

    [Fact]
    public void A_backlog_keeps_an_idle_screen_awake_only_while_it_can_drain()
    {
        _game.StartAnalytics();
        _game.Frame(5);
        TimeSpan atRest = _game.App.FrameInterval;
        // Without an answer the 40 events are held, and a backlog that cannot move must not cost
        // frames.
        Analytics.SetConsentPending();
        for (int i = 0; i < 40; i++)
            ProductAnalytics.TrackSpinnerSpun();
        List<bool> rests = [];

        for (int frame = 0; frame < 3; frame++)
        {
            _game.Frame();
            rests.Add(_game.App.FrameInterval == atRest);
            // Granted after the first frame has been measured. The second frame is then busy
            // draining and the third finds the screen at rest again.
            Analytics.SetConsent(AnalyticsConsent.Granted);
        }

        Assert.Equal([true, false, true], rests);
    }

    [Theory]
    [InlineData(true, "[Velmora.Analytics:Debug] session_started | app_version=")]
    [InlineData(false, "[Velmora.Analytics] No analytics provider is enabled.")]
    public void The_debug_provider_alone_counts_only_in_a_development_build(bool isDevelopmentBuild, string line)
    {
        // A machine of its own, because the kind of build has to be known when the game starts and
        // the shared game is already running.
        using var machine = new TestMachine { Adjust = options => options with { IsDevelopmentBuild = isDevelopmentBuild } };
        foreach (string service in (string[])["Firebase", "GameAnalytics", "AppMetrica"])
            machine.Settings.With($"Analytics.Enable{service}", "false");
        // With no consent required, the session's start is printed at once and the test needs no
        // frame.
        machine.Settings.With("Analytics.LogDebugPayload", "true").With("Analytics.RequireConsent", "false");
        using var game = HeadlessGame.StartEmpty(machine);

        game.StartAnalytics();

        Assert.StartsWith(line, Assert.Single(game.App.Console.Lines).Text, StringComparison.Ordinal);
        // In the development build session_started is printed and still counts as unrouted.
        // Without any provider nothing is counted.
        Assert.Equal(isDevelopmentBuild ? 1 : 0, Analytics.Diagnostics.Unrouted);
    }

    [Fact]
    public void Crash_reports_begin_also_when_Firebase_is_ready_before_the_splash_asks()
    {
        // Initialises Firebase and runs a frame while the game is still being prepared, so it is
        // ready before the splash screen asks for it.
        _machine.Prepare = app =>
        {
            FirebaseRuntime.Initialize();
            app.RunFrame();
        };
        _game.Restart();

        MyDebug.LogException(new IOException("on the home screen"));

        Assert.Contains("on the home screen", File.ReadAllText(Path.Combine(_machine.DataFolder, CrashReports.FileName)));
    }

    /// <summary>
    /// Starts analytics, so a test calls it once and uses Analytics.Track for further events.
    /// Unknown events are let through to the services because some tests use invented names.
    /// </summary>
    private SdkCall Send(string service, string name, IReadOnlyDictionary<string, object> properties)
    {
        _machine.Settings.With("Analytics.RouteUnknownEventsToExternalProviders", "true");
        _game.StartAnalytics();
        // Consent comes within three frames, so after five the service takes events directly.
        _game.Frame(5);
        Assert.True(Analytics.Track(name, properties));
        // Takes the last event call, since the session's own start has been reported before it.
        return _machine.CallsTo(service).Last(call => call.Event is not null);
    }

    private sealed class MissingFirebase : IFirebaseApp
    {
        public Task<DependencyStatus> CheckAndFixDependenciesAsync() => Task.FromResult(DependencyStatus.UnavailableMissing);

        /// <summary>
        /// Fails the test if start-up goes on to create the app after the check has said that
        /// Firebase is missing.
        /// </summary>
        public void CreateDefaultApp() => Assert.Fail("There is no Firebase to create it.");
    }
}
