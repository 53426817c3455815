/*
 * Checks rewarded ads against two scripted networks and local clips that step in when both fail.
 * The constructor supplies one clip; a test that needs others, or none, replaces it before the
 * game starts. Silenced networks answer only when a story tells them to, which makes late, missing
 * and repeated answers repeatable. The tests compare the events and callbacks of a request and
 * then check that the game runs again.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Ads;

public sealed class RewardedTests : AdRig
{
    private const string Clipped = "loaded localfallback, shown localfallback, rewarded localfallback";
    private const string BothFailed = "requested, load_failed tapsellplus, load_failed adivery";
    private const string Paid = "opened rewarded closed";

    public RewardedTests() => Script(new Clip("A"));

    /// <summary>
    /// Five seconds cover the whole request here: a failure at 4 seconds and 1.1 more end it at
    /// 5.1, and the second network's late ad is ignored in favour of the clip. The clip itself
    /// lasts about a second, hence the closing 1.1. Leaving the app or being offline ends in
    /// failure even where clips are enabled.
    /// </summary>
    [Theory]
    [InlineData(true, "2.has ask 2.opened 2.rewarded 2.closed", "requested, loaded adivery, shown adivery, rewarded adivery", Paid)]
    [InlineData(true, "ask 1 1.loaded 1.opened 1.closed", "requested, loaded tapsellplus, shown tapsellplus", "opened closed")]
    [InlineData(true, "ask 1.failed 2.failed 1.1", $"{BothFailed}, {Clipped}", Paid)]
    [InlineData(false, "ask 1.failed 2.failed", $"{BothFailed}, mediation_exhausted", "failure")]
    [InlineData(true, "ask 4 1.failed 1.1 2.loaded 1.1", $"requested, load_failed tapsellplus, load_timeout, {Clipped}", Paid)]
    [InlineData(false, "ask 5.1 1.failed 1.loaded", "requested, load_timeout", "failure")]
    [InlineData(true, "1.has ask 1.error 1.1", $"requested, loaded tapsellplus, show_failed tapsellplus, {Clipped}", Paid)]
    [InlineData(false, "1.has ask 1.error", "requested, loaded tapsellplus, show_failed tapsellplus", "failure")]
    [InlineData(true, "1.has leave ask", "requested, app_inactive", "failure")]
    [InlineData(true, "ask leave 1.loaded", "requested, app_inactive tapsellplus", "failure")]
    [InlineData(true, "offline 7 ask", "requested, mediation_exhausted", "failure")]
    public void A_request_pays_by_a_network_or_by_a_clip_or_fails_once(bool hasFallback, string story, string events, string heard)
    {
        Configure(document => document["AdsSystemConfig"]!["RewardedFallback"]!["EnableOnAndroid"] = hasFallback);
        Start();
        First.IsSilent = Second.IsSilent = true;

        Play(story, AdTypeEnum.Rewarded, step =>
        {
            if (step == "ask")
                AskForReward();
            // This runs for "leave" and "offline" as well as "ask". The network stays off once
            // "offline" has come, and the focus keeps its value unless the step is "leave".
            Machine.IsNetworkReachable &= step != "offline";
            Game.SetFocus(Game.App.HasFocus && step != "leave");
        });

        Assert.Equal((events, heard), (NewEvents("Test"), string.Join(' ', Heard)));
        // However many networks and clips a request goes through, its events carry one request id.
        Assert.Single(EventsOf("Test").Select(sent => sent.Properties["request_id"]).Distinct());
        Assert.Equal((heard == Paid ? 1 : 0, true, false), (Prefs.RewardedAdWatched, IsGameRunning, Game.Get<IUiManager>().IsPanelShowing));
    }

    [Fact]
    public void The_configuration_orders_the_networks_and_a_request_starts_one_that_is_not_up()
    {
        // Lower order comes first, so Adivery goes before TapsellPlus, the reverse of the order in
        // the other stories. "Other" has the lowest number but matches no network and leaves no
        // event.
        Configure(document => document["MediationConfig"] = JsonNode.Parse("""
            { "PreferredMediations":
              [{ "name": "TapsellPlus", "order": 2 }, { "name": "Other", "order": 0 }, { "name": "Adivery", "order": 1 }] }
            """));
        First.FailsToStart = Second.FailsToStart = true;
        Start();
        Skip(90);
        (First.FailsToStart, First.IsSilent) = (false, true);
        // Cleared so that the last check counts only the loads that follow the request.
        First.Loads.Clear();

        Play("ask 1.loaded 0.1", AdTypeEnum.Rewarded, _ => AskForReward());

        Assert.Equal("requested, initialization_failed adivery, loaded tapsellplus", NewEvents("Test"));

        // The banner that is due and the next interstitial do not wait for the manager to come round.
        Assert.Equal(Enum.GetValues<AdTypeEnum>(), First.Loads.Select(load => load.Type).Distinct().Order());
    }

    [Fact]
    public void No_network_starts_before_the_player_has_answered_the_privacy_question()
    {
        Machine.Settings.With("Privacy.Region", "DE");
        Start();
        Game.WaitFor("PrivacyConsent");
        // Waiting alone starts nothing, however long the question stays open. A "No" starts the
        // networks as well as a "Yes" would, since the answer concerns privacy and not the ads.
        Skip(30);
        Assert.Equal((false, false), (First.IsInitialized, Ads.CanShowRewardVideo));

        Game.Advance(0.6);
        Game.Tap("PrivacyConsent/No");
        Game.Advance(0.2);
        Assert.Equal((true, true), (First.IsInitialized, Ads.CanShowRewardVideo));
    }

    /// <summary>
    /// With the configuration held back, Start goes ahead even while the privacy question is open.
    /// AfterConsent goes ahead only where no question is asked, and Manual stays down.
    /// </summary>
    [Theory]
    [InlineData(AdsInitType.Start, "DE", true)]
    [InlineData(AdsInitType.AfterConsent, "DE", false)]
    [InlineData(AdsInitType.AfterConsent, "IR", true)]
    [InlineData(AdsInitType.Manual, "IR", false)]
    public void Only_a_manual_start_waits_for_the_configuration_server(AdsInitType initType, string region, bool starts)
    {
        Machine.Settings.With("Privacy.Region", region);
        Machine.Network.StaySilent("/remoteconfig/");
        Machine.Prepare = _ => PlayScreen.GivePast(30);
        using var game = HeadlessGame.Launch(Machine);
        game.Advance(0.3);

        // A second manager is added to the running game so that its way of starting can be chosen
        // for each case.
        AdManager manager = game.App.Stage.Root.AddChild("Second manager").Add(new AdManager { InitType = initType });
        game.Frame();

        Assert.Equal(starts, manager.CanShowRewardVideo);
    }

    [Fact]
    public void One_network_that_never_starts_does_not_keep_the_other_from_preloading()
    {
        (First.FailsToStart, Second.IsSilent, Machine.AdClips) = (true, true, []);
        Start();
        Ads.OnReadyRewardedAd += isReady => Heard.Add($"{isReady}");

        Play("2.loaded", AdTypeEnum.Rewarded, _ => { });

        Assert.Equal(("requested adivery, loaded adivery", "True"), (NewEvents("background_preload"), Assert.Single(Heard)));
    }

    [Fact]
    public void An_unanswered_preload_holds_up_the_next_until_the_focus_changes_and_is_then_forgotten()
    {
        First.IsSilent = Second.IsSilent = true;
        Start();
        // The first network fails and the second never answers. After 21 seconds there is still
        // only one rewarded load on it, so a silent load is not repeated by time alone.
        Play("1.failed 21", AdTypeEnum.Rewarded, _ => { });
        Action lateAnswer = Assert.Single(Second.Loads, load => load.Type == AdTypeEnum.Rewarded).Fail;

        Game.SetFocus(false);
        Game.SetFocus(true);
        Game.Frame();
        // This answer belongs to the forgotten load. If it counted, the new preload would no
        // longer be loading at the check below.
        lateAnswer();
        Play("1.failed", AdTypeEnum.Rewarded, _ => { });
        Assert.True(Ads.RewardAdIsLoading);
        Play("2.failed", AdTypeEnum.Rewarded, _ => { });
        Assert.False(Ads.RewardAdIsLoading);
    }

    [Fact]
    public void Loading_blocks_at_once_shows_after_a_moment_and_is_gone_when_the_clip_stops_the_time()
    {
        Start();
        First.IsSilent = true;
        AskForReward();
        // The cover blocks taps from the start but shows its waiting sign only later, so a quick
        // load does not flicker.
        Game.Advance(0.15);
        Assert.Equal((false, false), (Game.CanTap("Home/Play"), Game.Shows("Loading/Waiting")));
        Game.Advance(0.4);
        Assert.True(Game.Shows("Loading/Waiting"));

        // Only the first network is silent, so its failure lets the request move on to the clip.
        // The loading panel must go although the clip stops the game's time.
        Play("1.failed", AdTypeEnum.Rewarded, _ => { });
        Assert.Equal((true, false), (Game.Get<IUiManager>().IsCovered, Game.Shows("Loading")));
    }

    [Theory]
    [InlineData("ask 1.failed", false)]
    [InlineData("ask 1.failed ask", true)]
    public void A_loading_panel_that_comes_late_stays_only_while_a_request_waits(string story, bool stays)
    {
        Machine.AdClips = [];
        Start();
        // The view's load hangs on this task, so the panel arrives only after the story has ended.
        var view = new TaskCompletionSource();
        (First.IsSilent, Game.App.Assets.BeforeLoad) = (true, _ => view.Task);
        Play(story, AdTypeEnum.Rewarded, _ => AskForReward());

        Game.Get<IUiManager>().OnPanelsHide += Hear("hidden");
        view.SetResult();
        Game.Advance(1);

        // When no request waits any more, the late panel must hide and say so; with a second
        // request open it has to stay.
        Assert.Equal((stays, !stays), (Game.Shows("Loading"), Heard.Contains("hidden")));
    }

    [Fact]
    public void Clips_play_in_turn_pay_only_at_their_end_and_give_the_game_back_each_time()
    {
        List<string> played = [];
        // The empty place between the clips is passed over, so three requests play A, C and A
        // again.
        Script(new Clip("A", played), null, new Clip("C", played));
        Start();

        AskForReward();
        Game.Advance(0.5);
        Game.Minimise();
        // The three seconds in the background do not count: 0.5 before and 0.55 after make 1.05,
        // just past the end of the clip.
        Game.Advance(3);
        Game.Restore();
        Assert.Equal(("opened", 0, true), (Heard[^1], Game.App.Time.Scale, Game.App.Audio.Paused));
        Game.Advance(0.55);
        Assert.True(IsGameRunning);

        // At 0.9 seconds the clip is not over, so neither way of closing it pays, and both must
        // set the game running again.
        foreach (Action close in (Action[])[() => Game.Tap("LocalRewardedAdPlayer/Close"), () => Game.Press(Key.Escape)])
        {
            AskForReward();
            Game.Advance(0.9);
            close();
            Assert.True(IsGameRunning);
        }

        Assert.Equal(("A C A", $"{Paid} opened closed opened closed"), (string.Join(' ', played), string.Join(' ', Heard)));
    }

    [Theory]
    [InlineData("Prepare timed out.", "failure")]
    [InlineData("Prepare failed", "failure")]
    [InlineData("Playback failed: A torn frame", "opened failure")]
    public void A_clip_that_breaks_fails_and_gives_the_game_back(string logged, string heard)
    {
        // The first task never ends, the second has already failed and the third is done, so that
        // case gets as far as playing. Only there is "opened" heard before the failure.
        Task preparation = logged switch
        {
            "Prepare timed out." => new TaskCompletionSource().Task,
            "Prepare failed" => Task.FromException(new IOException()),
            _ => Task.CompletedTask,
        };
        Script(new Clip("A") { Preparation = () => preparation });
        Start();

        AskForReward();
        // Drawing a picture makes the clip render, which brings out the playback error in the
        // third case.
        Game.Picture().Dispose();
        // Preparation that never ends is given up within this limit; without it the game would
        // stay stopped.
        Game.AdvanceUntil(() => IsGameRunning, mostSeconds: 10.1);

        Assert.Equal(heard, string.Join(' ', Heard));
        Assert.Contains(Game.Errors, line => line.Contains("[LocalRewardedAd] " + logged, StringComparison.Ordinal));
    }
}
