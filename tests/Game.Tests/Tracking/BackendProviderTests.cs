/*
 * Checks what reaches the backend when the player quits, goes offline, logs in or meets a failing
 * server. A test starts a game on the shared machine, tracks events, moves the test clock on and
 * then reads what the events endpoint has received. The machine outlives the single games, so
 * storage, network scripts and received events carry over from one run to the next. Network
 * scripts stay in force until ClearScripts, which is why tests call it before they expect an
 * arrival.
 */
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;
using Quorvanta.Services.Backend;
using static Quorvanta.Game.Tests.Tracking.AnalyticsRig;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class BackendProviderTests : IDisposable
{
    private const string SignIn = "/auth/anonymous";

    private readonly TestMachine _machine = new();

    /// <summary>
    /// Set before a test starts its game, so that the backend provider takes part from the first
    /// frame.
    /// </summary>
    public BackendProviderTests() => _machine.Settings.With("Backend.Enabled", "true");

    public void Dispose() => _machine.Dispose();

    [Fact]
    public void A_level_that_the_window_closes_on_reaches_the_backend_at_the_next_start_without_holding_up_the_quit()
    {
        _machine.Prepare = _ => (Prefs.Language, Prefs.FirstAskLanguage) = ("Persian", true);
        using var game = HeadlessGame.Start(_machine);
        JsonObject start = Arrival(game, "level_start")["props"]!.AsObject();
        Assert.Equal("level_id=fa_1", Describe(start.Take(1)));
        // Of these four keys just source_event_id may be left among the properties. Intersect
        // would show any of the others as a further entry.
        Assert.Equal(
            ["source_event_id"], start.Select(p => p.Key).Intersect(["source_event_id", "event_id", "session_id", "device_model"]));

        // A silent backend neither answers nor refuses, so a quit that waited for a reply would
        // show on the test clock, where at most half a second may pass.
        _machine.Network.StaySilent("backend.");
        DateTimeOffset closedAt = _machine.Clock.GetUtcNow();
        game.Quit();
        Assert.InRange((_machine.Clock.GetUtcNow() - closedAt).TotalSeconds, 0, 0.5);
        _machine.Network.ClearScripts();
        game.Restart();
        game.Advance(20);

        // Single also proves that the repeated delivery after the restart makes no duplicates.
        Assert.Equal("app_quit", (string?)Assert.Single(Received("session_ended"))["props"]!["end_reason"]);
        Assert.Equal("app_closed", (string?)Assert.Single(Received("level_fail"))["props"]!["fail_reason"]);
    }

    [Fact]
    public void What_is_played_offline_days_after_the_last_run_arrives_with_the_next_one()
    {
        using var game = HeadlessGame.Start(_machine);
        Arrival(game, "session_started");
        game.Quit();
        _machine.Clock.Advance(TimeSpan.FromDays(2));
        _machine.Network.Refuse();

        game.Restart();
        game.Advance(60);
        Analytics.Track("offline");
        game.Quit();
        // Cleared after the quit, so the offline run had no chance to deliver. The event must have
        // been stored and sent by the third run.
        _machine.Network.ClearScripts();
        game.Restart();

        Arrival(game, "offline");
    }

    [Fact]
    public void An_account_that_another_installation_holds_reports_anonymously_also_after_a_restart()
    {
        string? owner = PlayerOfARun(expectedRuns: 1);

        // An empty medium stands for a second installation, while the backend on the same machine
        // still knows the account's first owner.
        _machine.Medium = new MemoryMedium();
        string? guest = PlayerOfARun(expectedRuns: 2);

        Assert.NotEqual(owner, guest);
        // The third run keeps the medium of the second, so the anonymous player must be found
        // again there and not created anew.
        Assert.Equal(guest, PlayerOfARun(expectedRuns: 3));

        // Plays one short run and returns the player id of its session_started. expectedRuns
        // counts the runs on this machine so far, because the endpoint keeps what earlier runs
        // sent.
        string? PlayerOfARun(int expectedRuns)
        {
            using var game = HeadlessGame.StartEmpty(_machine);
            AnalyticsBootstrap.SetUserId("account-1");
            game.StartAnalytics();
            game.AdvanceUntil(() => Received("session_started").Count == expectedRuns);
            // The first run gets the account. The second and third find it taken and must warn.
            Assert.Equal(expectedRuns > 1, game.Warnings.Any(line => line.Contains("identity upgrade failed", StringComparison.Ordinal)));
            game.Quit();
            return (string?)Received("session_started")[^1]["player_id"];
        }
    }

    [Fact]
    public void A_login_moves_later_events_to_the_account_and_leaves_earlier_ones_anonymous()
    {
        using var game = HeadlessGame.StartEmpty(_machine);
        game.StartAnalytics();
        game.Advance(1);
        Analytics.Track("before");
        // No frame runs between these three calls, so nothing but their order separates the two
        // player ids.
        AnalyticsBootstrap.SetUserId("account-1");
        Analytics.Track("after");

        Assert.NotEqual((string?)Arrival(game, "before")["player_id"], (string?)Arrival(game, "after")["player_id"]);
        Assert.Empty(game.Warnings);
    }

    [Fact]
    public void A_login_during_a_failing_sign_in_starts_another_and_the_events_wait_for_it()
    {
        _machine.Network.Answer(SignIn, status: 400, afterSeconds: 2);
        using var game = HeadlessGame.StartEmpty(_machine);
        game.StartAnalytics();
        // Stops as soon as the sign-in is under way. Its refusal is due two seconds later, so the
        // login below falls into the wait.
        game.AdvanceUntil(() => _machine.Network.Requests.Count > 0);
        _machine.Network.ClearScripts();

        AnalyticsBootstrap.SetUserId("account-1");

        Arrival(game, "session_started");
        // The first attempt still fails, once, although the scripts are gone. The second one
        // succeeds without a warning.
        Assert.Single(game.Warnings, line => line.Contains("anonymous identity failed", StringComparison.Ordinal));
    }

    [Fact]
    public void A_backend_that_was_down_at_the_start_hears_of_the_rest_of_the_run()
    {
        _machine.Network.Answer(SignIn, status: 400);
        using var game = HeadlessGame.StartEmpty(_machine);
        game.StartAnalytics();
        game.Advance(1);
        Assert.Single(game.Warnings, line => line.Contains("anonymous identity failed", StringComparison.Ordinal));

        _machine.Network.ClearScripts();
        // Moves the clock without running frames. The single frame after it is then the first to
        // notice that five minutes have passed.
        _machine.Clock.Advance(TimeSpan.FromMinutes(5));
        game.Frame();
        Analytics.Track("later");

        Arrival(game, "later");
    }

    [Fact]
    public void A_full_queue_is_reported_without_new_events()
    {
        // With room for one event, "first" fills the queue and "second" overflows it, as the
        // silent network lets nothing leave.
        _machine.Settings.With("Backend.MaximumQueuedEvents", "1");
        using var game = HeadlessGame.StartEmpty(_machine);
        game.StartAnalytics();
        Arrival(game, "session_started");
        _machine.Network.StaySilent();

        Analytics.Track("first");
        Analytics.Track("second");
        game.Frame(5);

        Assert.Contains(game.Warnings, line => line.StartsWith("[Velmora.Analytics] Norvek SDK: ", StringComparison.Ordinal));
        // These are session_started, "first" and "second". A report sent as an event would be a
        // fourth and would itself press into the full queue.
        Assert.Equal(3, game.Events.Count);
    }

    /// <summary>
    /// A null result means that the event is not sent. 0.0025 seconds become 3 ms, a negative
    /// duration is left out, and an amount of 2.5 becomes 2. Whole numbers must lie within ±(2^53 -
    /// 1), the range a double holds exactly: 9007199254740992 is dropped, -9007199254740991 stays.
    /// Keys that name a token or a user are dropped whatever their case or prefix, and event_id
    /// lives on as source_event_id.
    /// </summary>
    [Theory]
    [InlineData("progression_completed", "duration_sec=0.0025 level_id=fa_1", "level_complete level_id=fa_1 duration_ms=3")]
    [InlineData(
        "progression_abandoned", "abandon_reason=quit level_id=x duration_sec=-3",
        "level_fail level_id=x fail_reason=quit abandon_reason=quit")]
    [InlineData("progression_started", "level_number=1", null)]
    [InlineData("economy_source", "amount=2.5 currency=coin", "economy_earn currency=coin amount=2 source=gameplay")]
    [InlineData(
        "economy_source", "trigger_event=leaderboard amount=5 currency=coin",
        "economy_grant currency=coin amount=5 source=leaderboard trigger_event=leaderboard")]
    [InlineData("economy_sink", "currency=coin amount=0", null)]
    [InlineData("shop", "my_token=a friend_user_id=a USER_ID=a device_model=a session_id=a event_id=e", "shop source_event_id=e")]
    [InlineData("shop", "big=9007199254740992 small=-9007199254740991 odd=NaN", "shop small=-9007199254740991")]
    [InlineData("ab", "", null)]
    public void Events_are_put_into_the_backends_words_without_anything_personal(string name, string properties, string? mapped)
    {
        var sent = new AnalyticsEvent(name, Properties(properties), timestamp: DateTime.UnixEpoch);

        Assert.Equal(mapped, NorvekEventMapper.TryMap(sent, out string renamed, out var kept) ? $"{renamed} {Describe(kept)}" : null);
    }

    private List<JsonNode> Received(string name) =>
        [.. _machine.Services.Endpoint<EventsEndpoint>().Received.Where(item => (string?)item["name"] == name)];

    /// <summary>
    /// Runs the game until the event is there and returns the first one received on this machine,
    /// which in a test with several runs may stem from an earlier run.
    /// </summary>
    private JsonNode Arrival(HeadlessGame game, string name)
    {
        game.AdvanceUntil(() => Received(name).Count > 0, awaited: $"{name} arrives");
        return Received(name)[0];
    }
}
