/*
 * Tests the static Analytics entry point together with the dispatcher behind it: validation,
 * buffering, the context added to events, and the isolation of providers from each other. Events
 * go from Analytics.Track through the dispatcher into FakeProvider, which records what it is
 * given. Configure joins the parts and may be called once per game, so what a test does before it
 * lands in the buffer that exists without a dispatcher. The tests set the provider's State by hand
 * to choose between queueing and delivery.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class DispatcherTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly FakeProvider _provider = new("Firebase");

    /// <summary>
    /// Takes console lines of every level, so an unexpected message of any kind breaks an exact
    /// comparison.
    /// </summary>
    private IEnumerable<string> Warnings => _game.App.Console.Lines.Select(line => line.Text.Replace("[Velmora.Analytics] ", ""));

    /// <summary>
    /// Each row breaks one rule and keeps the others. The name with a trailing line break is there
    /// because "$" in a .NET pattern also matches before a final newline. 257 characters are one
    /// more than allowed.
    /// </summary>
    public static TheoryData<string, string, object?, string> Faults => new()
    {
        { "Level", "key", 1, "Event name 'Level' must be snake_case and at most 40 characters." },
        { "level\n", "key", 1, "Event name 'level\n' must be snake_case and at most 40 characters." },
        { "ga_level", "key", 1, "Event name 'ga_level' uses reserved prefix 'ga_'." },
        { "game", "_key", 1, "Property name '_key' must be snake_case and at most 40 characters." },
        { "game", "key", DateTime.UnixEpoch, "Property 'key' has unsupported value type 'DateTime'." },
        { "game", "key", DayOfWeek.Friday, "Property 'key' has unsupported value type 'DayOfWeek'." },
        { "game", "key", 'a', "Property 'key' has unsupported value type 'Char'." },
        { "game", "key", null, "Property 'key' has unsupported value type 'null'." },
        { "game", "word", "rose", "Property 'word' is blocked because it may contain sensitive or unbounded data." },
        { "game", "key", new string('x', 257), "Property 'key' exceeds the 256-character limit." },
    };

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(Faults))]
    public void An_invalid_event_is_refused_with_its_reason(string name, string key, object? value, string reason)
    {
        Configure(_provider);

        Assert.False(Analytics.Track(name, new Dictionary<string, object> { [key] = value! }));

        Assert.Equal([$"Event rejected: {reason}"], Warnings);
        // A refused event raises the Rejected count and nothing else.
        Assert.Equal(new AnalyticsDiagnosticsSnapshot(0, Rejected: 1, 0, 0, 0), Analytics.Diagnostics);
        Assert.Empty(_provider.Events);
    }

    [Fact]
    public void What_came_before_the_dispatcher_is_handed_over_and_the_latest_events_with_it()
    {
        Analytics.SetConsent(AnalyticsConsent.Granted);
        Analytics.SetUserId("u1");
        Analytics.SetUserProperty("app_language", "fa");
        Analytics.SetGlobalProperty("country", "de");
        // An invalid global property must be dropped on its own and not spoil the events that
        // would carry it.
        Analytics.SetGlobalProperty("Not Valid", 1);
        TrackNumbered(130);

        Configure(_provider);

        Assert.Equal(["consent True", "user u1", "app_language fa"], _provider.Settings.Distinct());
        // Of event_0 to event_129 the buffer keeps the latest 128, so the first to arrive is
        // event_2.
        Assert.Equal(Enumerable.Range(2, 128).Select(i => $"event_{i}"), _provider.Events.Select(sent => sent.Name));
        Assert.All(_provider.Events, sent => Assert.Equal("de", sent.Properties["country"]));
        Assert.Throws<InvalidOperationException>(() => Configure(_provider));
    }

    [Fact]
    public void An_event_carries_the_context_under_its_own_properties_whatever_the_device_says_of_itself()
    {
        // The network counts as reachable at the first question and as gone at any later one, so
        // the events reveal when the question is asked again.
        int networkQuestions = 0;
        var device = new DeviceFacts { Language = "Persian", Model = " ", OperatingSystem = new string('x', 300), Name = "mina-laptop" };
        using var machine = new TestMachine();
        machine.Adjust = options => options with { Device = device, IsNetworkReachable = () => networkQuestions++ == 0 };
        using var game = HeadlessGame.StartEmpty(machine);
        Configure(_provider);
        Analytics.SetGlobalProperty("store", "global");
        Analytics.SetGlobalProperty("country", "global");

        // Later sources win: the global store replaces that of the context, and the event's own
        // country replaces the global one. event_id is the exception, as the event's real id "id1"
        // beats a property of that name.
        Analytics.Track(new AnalyticsEvent("first", new Dictionary<string, object> { ["country"] = "own", ["event_id"] = "own" }, "id1"));
        Analytics.Track("second");
        game.Frame();
        Analytics.Track("third");

        // The blank model becomes "unknown" and the 300-character system text is cut to 256. The
        // device's name, "mina-laptop", must not appear anywhere.
        Assert.Equal(
            $"app_version={game.App.Version} build_guid=unknown platform=android store=global system_language=persian"
            + $" dotnet_version={Environment.Version} network_type=wifi os_version={new string('x', 256)} device_model=unknown"
            + " device_type=unknown analytics_sdk_version=3 country=own event_id=id1 event_schema_version=6"
            + " client_timestamp=2026-07-15T12:00:00.0000000Z",
            string.Join(' ', _provider.Events[0].Properties.Select(property => $"{property.Key}={property.Value}")));
        // The answer is kept for the rest of the frame, so the second event still says wifi. After
        // a frame the question is asked again.
        Assert.Equal(["wifi", "wifi", "offline"], _provider.Events.Select(sent => sent.Properties["network_type"]));
    }

    [Fact]
    public void A_starting_provider_keeps_the_latest_events_and_gets_them_over_four_frames()
    {
        _provider.State = AnalyticsProviderState.Initializing;
        AnalyticsDispatcher dispatcher = Configure(_provider);
        TrackNumbered(130);
        Assert.Equal(Enumerable.Repeat("Queue for 'Firebase' is full; oldest event was dropped.", 2), Warnings);
        // 128 events wait, yet CanDrain is false because the provider is not ready to take them.
        Assert.Equal((2, false), (dispatcher.Diagnostics.QueueDrops, dispatcher.CanDrain));

        _provider.State = AnalyticsProviderState.Ready;
        List<int> received = [];
        // Ticks by hand instead of running frames. 128 events at 32 a tick take four ticks, after
        // which CanDrain turns false and ends the loop.
        while (dispatcher.CanDrain)
        {
            dispatcher.Tick();
            received.Add(_provider.Events.Count);
        }

        Assert.Equal([32, 64, 96, 128], received);
        Assert.Equal("event_2", _provider.Events[0].Name);
    }

    [Fact]
    public void A_provider_that_throws_or_has_failed_costs_only_its_own_events()
    {
        var failed = new FakeProvider("Failed") { State = AnalyticsProviderState.Initializing };
        AnalyticsDispatcher dispatcher = Configure(new FakeProvider("Broken") { Throws = true }, failed, _provider);

        // Track reports success although one of the providers throws, since the event itself was
        // accepted.
        Assert.True(Analytics.Track("first"));
        failed.State = AnalyticsProviderState.Failed;
        dispatcher.Tick();
        Analytics.Track("second");

        // The working provider has both events, and the queue of the failed one is emptied and
        // takes nothing new.
        Assert.Equal((2, 0), (_provider.Events.Count, dispatcher.GetQueuedEventCount("Failed")));
        Assert.Equal(2, dispatcher.Diagnostics.ProviderFailures);
        Assert.StartsWith("Provider 'Broken' failed to track 'first': System.IO.IOException", Warnings.First(), StringComparison.Ordinal);
    }

    private static AnalyticsDispatcher Configure(params IAnalyticsProvider[] providers)
    {
        // 128 is the length of a queue, 32 the number of events a provider gets per tick, and "6"
        // comes out as event_schema_version.
        var dispatcher = new AnalyticsDispatcher(providers, new DefaultAnalyticsContextProvider(), 128, 32, true, "6", routingPolicy: null);
        // Joined to Analytics before Initialize, so that the buffered consent, user and events are
        // known by the time the providers start.
        Analytics.Configure(dispatcher);
        dispatcher.Initialize();
        return dispatcher;
    }

    private static void TrackNumbered(int count)
    {
        for (int i = 0; i < count; i++)
            Analytics.Track($"event_{i}");
    }

    /// <summary>
    /// Records events and settings as they come. Settings are kept as text, so tests can compare
    /// their order and content in one list.
    /// </summary>
    private sealed class FakeProvider(string name) : IAnalyticsProvider
    {
        public string Name => name;
        public AnalyticsProviderState State { get; set; } = AnalyticsProviderState.Ready;
        public bool Throws { get; init; }
        public List<AnalyticsEvent> Events { get; } = [];
        public List<string> Settings { get; } = [];

        /// <summary>
        /// The throw sits inside the argument, so a throwing provider records nothing.
        /// </summary>
        public void Track(AnalyticsEvent analyticsEvent) => Events.Add(Throws ? throw new IOException() : analyticsEvent);

        public void SetUserId(string? userId) => Settings.Add($"user {userId}");

        public void SetUserProperty(string name, string value) => Settings.Add($"{name} {value}");

        public void SetConsent(AnalyticsConsent consent) => Settings.Add($"consent {consent.AnalyticsStorage}");

        /// <summary>
        /// Does not touch State, which leaves the test in charge of when the provider becomes
        /// ready.
        /// </summary>
        public void Initialize()
        {
        }

        public void Flush()
        {
        }

        public void Shutdown()
        {
        }
    }
}
