/*
 * Plays one long visit, from the consent card through shop, challenge, rankings and a level to
 * quitting and restarting, and checks after each step which analytics service was told what. The
 * recorded SDK calls are the shared evidence: Step notes how many there were, plays, and compares
 * only the new ones. The order of steps matters, since each starts on the screen the previous one
 * left. At the end the backend's received events are matched against those of the first run.
 */
using Quorvanta.Game.Privacy;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Backend;

namespace Quorvanta.Game.Tests.Tracking;

/// <summary>A visit with every provider on. For a feature, add a step that plays it and names what each service must hear of it.</summary>
public sealed class AnalyticsJourneyTests : IDisposable
{
    private readonly TestMachine _machine = new TestMachine().RecordSdkCalls();
    private readonly HeadlessGame _game;

    public AnalyticsJourneyTests()
    {
        // The backend must be on before the start, because its endpoint supplies the arrivals
        // compared at the end.
        _machine.Settings.With("Backend.Enabled", "true").With(LocalConsentService.RegionSetting, "DE");
        _machine.Prepare = app =>
        {
            Tour.Prepare(app);
            // Marked as seen so that these tutorials do not get in the way of the taps.
            Prefs.SeenDailyChallengeStreakTutorial = Prefs.SeenDailyChallengeGameplayTutorial = Prefs.SeenWeeklyLeaderboardTutorial = true;
        };
        _game = HeadlessGame.Start(_machine);
    }

    public void Dispose()
    {
        // The game runs on the machine, so it goes first.
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void Each_service_hears_what_is_meant_for_it_and_no_event_is_lost()
    {
        _game.WaitFor("PrivacyConsent/Card");
        _game.Advance(1);
        // No ad may have loaded while the consent question is open; the answer below sets the
        // requests off.
        Assert.DoesNotContain(_game.Events, sent => sent.Name == "ad_loaded");
        Step(() => _game.Tap("PrivacyConsent/Yes"),
            firebase: "game_session_start remote_config_activated screen_opened ad_requested ad_loaded",
            gameAnalytics: "ad:Request ad:Loaded ad:Show", appMetrica: "session_started remote_config_activated ad_requested ad_loaded");
        Step(() => _game.Tap("OpenMap"), firebase: "screen_opened");
        Step(() => _game.Tap("Chapter/Back"), firebase: "screen_opened");
        VisitTheShop();
        PlayAChallenge();
        ShareTheRankings();
        Step(_game.EnterLevel, firebase: "screen_opened level_start", gameAnalytics: "progression:Start");
        // Without a free hint the next one has to be paid for, which is what produces the
        // resource:Sink event.
        Prefs.FreeRewardHint = 0;
        Step(() => _game.Tap("Button-Hint"), gameAnalytics: "hint_used resource:Sink");
        Step(() => _game.Tap("Button-Shuffle"), gameAnalytics: "shuffle_used");
        Step(() => _game.FinishLevel(), firebase: "level_end popup_opened", gameAnalytics: "progression:Complete");
        Step(_game.Quit, firebase: "game_session_end analytics_health", appMetrica: "session_ended analytics_health");

        // The ids are copied before the restart, since the second run sends events of its own.
        string[] firstRun = [.. _game.Events.Select(sent => sent.EventId)];
        Assert.Matches(
            "rejected_count=0 unrouted_count=0 queue_drop_count=0 provider_failure_count=0",
            AnalyticsRig.Describe(_game.Events[^1].Properties));
        Step(() => _game.Restart(), firebase: "game_session_start screen_opened", appMetrica: "session_started");

        EventsEndpoint backend = _machine.Services.Endpoint<EventsEndpoint>();
        _game.Advance(10);
        IEnumerable<string> arrived = backend.Received.Select(item => (string)item["props"]!["source_event_id"]!);
        // Events of the second run are filtered out. Sorting ignores the order of arrival but
        // keeps duplicates, so a lost event and one delivered twice both fail.
        Assert.Equal(firstRun.Order(), arrived.Where(firstRun.Contains).Order());
    }

    private void VisitTheShop()
    {
        Step(_game.OpenShop, firebase: "screen_opened offer_shown", appMetrica: "offer_shown");
        Step(() => _game.Buy(ShopRig.SmallPack), firebase: "offer_clicked", gameAnalytics: "resource:Source", appMetrica: "offer_clicked");
        Step(() => _game.TapPrice(ShopRig.FreePack), firebase: "dailyshop_reward_claimed", gameAnalytics: "resource:Source");

        // The second free pack costs an ad, so one must be ready before the tap. The tap stays
        // outside the step, which therefore covers only what watching brings.
        _game.WaitForRewardedAd();
        _game.TapPrice(ShopRig.FreePack);
        Step(_game.WatchAd, firebase: "dailyshop_reward_claimed", gameAnalytics: "ad:Show ad:RewardReceived resource:Source");
        _game.CloseShop();
    }

    private void PlayAChallenge()
    {
        const string Opened = "monthly_challenge_calendar_opened", Started = "monthly_challenge_attempt_started";
        const string Granted = "monthly_challenge_reward_granted";
        Step(() => _game.Tap("Home/Challenge"), firebase: $"screen_opened {Opened}", appMetrica: Opened);
        Step(() => _game.Tap("DailyStreak/Start"),
            firebase: $"{Started} level_start", gameAnalytics: "progression:Start", appMetrica: Started);
        // Leaving out the last word keeps the level unfinished, so going back counts as abandoning
        // it.
        Array.ForEach(_game.Level.AnswerWords[..^1], word => _game.Swipe(word));
        Step(() => _game.TapThrough("Button-Back", "DailyChallengeExit/Exit"),
            firebase: $"popup_responded progression_abandoned {Granted}", gameAnalytics: "progression_abandoned resource:Source",
            appMetrica: $"progression_abandoned {Granted}");
        _game.Press(Key.Escape);
        _game.Advance(2);
    }

    private void ShareTheRankings()
    {
        Step(() => _game.TapThrough("OpenLeaderboard", "Tabs/AllTime"), firebase: "screen_opened tab_selected");
        // Played outside a step, so nothing is asserted about the events it sends.
        _game.TapThrough("Leaderboard/Share", "ShareSheet/Close", "Leaderboard/Close");
        _game.Advance(1);
    }

    /// <summary>Of all the events named in a step, each service must hear its own and none of the others.</summary>
    private void Step(Action play, string firebase = "", string gameAnalytics = "", string appMetrica = "")
    {
        int before = _machine.CallsTo().Count;
        play();
        // Gives events that are passed on with a delay time to reach the services.
        _game.Advance(2);

        ILookup<string, string?> heard = _machine.CallsTo().Skip(before).ToLookup(call => call.Service, call => call.Event);
        // The names for all three services are pooled, so one meant for Firebase alone fails the
        // step if AppMetrica hears it too. Events that no argument names are ignored.
        string[] named = $"{firebase} {gameAnalytics} {appMetrica}".Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Check("Firebase", firebase);
        Check("GameAnalytics", gameAnalytics);
        Check("AppMetrica", appMetrica);

        // Intersect drops repeats, so an event heard twice counts once and a name must not be
        // listed twice for one service. A service that heard nothing yields an empty sequence,
        // which matches an empty argument.
        void Check(string service, string events) =>
            Assert.Equal(events.Split(' ', StringSplitOptions.RemoveEmptyEntries).Order(), heard[service].Intersect(named).Order());
    }
}
