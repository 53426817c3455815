/*
 * Drives the home screen in a headless game: its buttons, the prompts and pushes that wait for it,
 * its event listeners and the tutorials over it. Each test first assigns _game, either started on
 * _machine or opened by ShopRig or PlayScreen, then moves game time by hand and reads the result
 * from the interface, Prefs or the log. ReturnHome makes a fresh visit, and Push sends a prize
 * message to the machine of the current game. Listener counts come from reflection, because a
 * doubled handler may have no visible effect.
 */
using System.Reflection;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Home;
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Hints;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Home;

public sealed class HomeTests : IDisposable
{
    private readonly TestMachine _machine = new() { Prepare = _ => Prefs.Language = "English" };
    /// <summary>
    /// Assigned by each test before anything else, since Ui and Dispose both dereference it.
    /// </summary>
    private HeadlessGame _game = null!;

    private IUiManager Ui => _game.Get<IUiManager>();

    public void Dispose()
    {
        // The game goes first because it may still be running on the machine that is disposed
        // next.
        _game.Dispose();
        _machine.Dispose();
    }

    [Theory]
    [InlineData("OpenMap", "Chapter")]
    [InlineData("OpenShop", "Shop")]
    [InlineData("Home/Coins", "Shop")]
    [InlineData("OpenLeaderboard", "Leaderboard")]
    [InlineData("OpenSettings", "Settings")]
    public void Every_button_arrives_and_leads_to_its_view_also_after_an_entrance_that_was_cut_short(string button, string view)
    {
        _game = HeadlessGame.Start(_machine);
        Prefs.SeenWeeklyLeaderboardTutorial = true;
        // Leaves the entrance after a tenth of a second, so that the second visit starts from an
        // unfinished animation. A button left displaced or disabled by it would fail the tap
        // below.
        _game.Advance(0.1);
        ReturnHome();

        _game.Tap(button);
        _game.Advance(0.5);

        // Some destinations are panels and others main views. An open panel has to be the expected
        // one, and only without a panel is the main view compared.
        Assert.True(Ui.IsPanelShowing ? Ui.IsPanelOpen(view) : Ui.CurrentMain == view);
    }

    [Fact]
    public void Play_answers_from_the_first_frame_and_breathes_at_every_visit()
    {
        _game = HeadlessGame.Start(_machine);
        // Tapped without advancing first, so the button has to react before its entrance has
        // played.
        _game.Tap("Home/Play");
        _game.AdvanceUntil(() => Ui.CurrentMain == "Main", mostSeconds: 1);

        ReturnHome();
        // Twenty samples, 0.2 seconds apart, cover four seconds of breathing. The lowest must be
        // near the resting scale of 1 and the highest near the token's peak; the tolerance of
        // 0.002 allows for samples that miss the exact turning points.
        float[] scales = [.. Enumerable.Range(0, 20).Select(_ =>
        {
            _game.Advance(0.2);
            return _game.Find("Home/Play").Scale.X;
        })];

        Assert.InRange(scales.Min(), 1, 1.002f);
        Assert.Equal(Tokens.Motion.IdleBreathScale, scales.Max(), tolerance: 0.002f);
        Assert.Equal(GameState.LevelsType.None, GameState.CurrentLevelsType);
        Assert.True(Music.Instance.IsPlaying);
    }

    [Fact]
    public void The_first_visit_is_recorded_and_the_time_of_play_from_the_second_on()
    {
        _machine.Network.Refuse("/Client/");
        _game = HeadlessGame.Start(_machine);
        long before = Prefs.LastPlayedDate;
        Assert.False(Prefs.IsFirstVisitGame());
        Assert.Equal(1, LevelListeners()); // No level check yet.

        // The clock moves before the return, so the time recorded by the second visit must be at
        // least one hour of ticks later than the value read after the first.
        _machine.Clock.Advance(TimeSpan.FromHours(1));
        ReturnHome();

        Assert.True(Prefs.LastPlayedDate >= before + TimeSpan.TicksPerHour);
    }

    [Fact]
    public void A_configuration_that_did_not_come_at_the_start_is_asked_for_again()
    {
        _machine.IsNetworkReachable = false;
        _machine.Network.Refuse();
        _game = HeadlessGame.Start(_machine);
        // Both obstacles have to go, the unreachable network and the scripted refusals, before a
        // new request can succeed.
        _machine.IsNetworkReachable = true;
        _machine.Network.ClearScripts();

        // There is no Assert because reaching the condition is the check.
        _game.AdvanceUntil(Prefs.HasPendingRemoteConfig);
    }

    [Fact]
    public void What_waits_is_handed_over_before_the_gate_which_shows_one_prompt_a_visit()
    {
        _game = HeadlessGame.Start(_machine);
        // Away from home, so the update reward and the push both have to wait; the second that
        // follows shows that neither opens a panel here.
        _game.ShowEmptyScreen();
        Prefs.GameUpdateReward = 40;
        Push("A present");
        _game.Advance(1);
        Assert.False(Ui.IsPanelShowing);

        ReturnHome();
        Assert.Contains("A present", _game.TextIn("Message"));
        Assert.Equal("reward", _game.Events.Single(sent => sent.Name == "notification_opened").Properties["deeplink_target"]);

        // The push used up the first visit's prompt, so the update reward set before it appears
        // only on this one.
        ReturnHome();
        Assert.Contains(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Message.AppUpdateSuccessfulTitle), _game.TextIn("Message"));
    }

    [Fact]
    public void A_push_that_arrives_at_home_shows_at_once_and_a_broken_one_is_dropped()
    {
        _game = HeadlessGame.Start(_machine);
        // An empty message makes the payload invalid: one error is logged and no panel opens. The
        // valid push afterwards shows that the listener survived it.
        Push(message: "");
        _game.Advance(1);
        Assert.False(Ui.IsPanelShowing);
        Assert.Contains("Invalid Firebase push notification payload.", Assert.Single(_game.Errors));

        Push("A present");
        _game.Advance(1);
        Assert.Contains("A present", _game.TextIn("Message"));
    }

    [Fact]
    public void Prizes_that_are_pushed_while_one_is_open_follow_it_in_the_servers_own_words()
    {
        _game = HeadlessGame.Start(_machine);
        // The first text is Persian although the game runs in English, and it must appear
        // unchanged.
        string[] messages = ["تا ساعت 21:30", "Second", "Third"];
        Array.ForEach(messages, Push);

        foreach (string message in messages)
        {
            _game.Advance(1);
            Assert.Contains(message, _game.TextIn("Message"));
            // Closing one prize lets the next appear, in the order in which they were sent.
            _game.Tap("Message/Action");
        }

        // Each push carries a PrizeValue of 25, so three add 75 and the balance ends at 365.
        Assert.Equal(290 + 3 * 25, CurrencyController.GetBalance());
    }

    [Fact]
    public void However_often_the_player_returns_one_of_each_listener_is_left_and_none_outlives_the_screen()
    {
        _machine.Network.Refuse("/Client/");
        _game = HeadlessGame.Start(_machine);
        for (int visit = 0; visit < 4; visit++)
            ReturnHome();

        // The level check, and the offer to recover progress that every screen makes.
        Assert.Equal((2, 1), Count());

        _game.ShowEmptyScreen();
        // Leaving the screen drops the push listener and one of the two level listeners. The other
        // stays until the view itself is destroyed.
        Assert.Equal((1, 0), Count());

        Ui.DestroyView("Home");
        _game.Frame();
        Assert.Equal((0, 0), Count());

        // Level listeners come first in the pair, push listeners second.
        static (int, int) Count() => (LevelListeners(), Listeners(typeof(FirebaseMessagingService), "PendingNotificationChanged"));
    }

    [Theory]
    [InlineData(false, "FCM Token: abcdef…")]
    [InlineData(true, "FCM Token: abcdefghijklmnopqrstuvwxyz")]
    public void Only_a_developer_finds_the_whole_push_token_in_the_log(bool isDeveloper, string line)
    {
        _game = HeadlessGame.Start(_machine);
        Prefs.IsDeveloper = isDeveloper;
        _machine.Push.IssueToken("abcdefghijklmnopqrstuvwxyz");

        ReturnHome();

        // Single also demands that the token is logged once only. A player's log shows its first
        // six letters and an ellipsis, a developer's all 26.
        Assert.Equal(line, _game.App.Console.Lines.Single(written => written.Text.Contains("Token: abc", StringComparison.Ordinal)).Text);
    }

    [Fact]
    public void A_tutorial_lifts_the_button_it_points_at_until_a_tap_ends_it()
    {
        _game = HeadlessGame.Start(_machine);
        SceneObject place = _game.Find("Home").Get<HomeMenu>().ProfilePlace;

        UiView view = _game.Await(Ui.GetView("HomeTutorial"))!;
        MainTutorial tutorial = view.Object.Get<MainTutorial>();
        tutorial.ChangePhase("Profile");
        _game.Await(Ui.ShowPanel("HomeTutorial", ShowOrder.OVERRIDE_CURRENT));
        // One order above the panel, so the profile button is drawn over the tutorial and stays
        // tappable while the other buttons are covered.
        tutorial.SetLayerSetting("Profile", view.SortingLayer, view.SortingOrder + 1);
        _game.Advance(0.17);
        // This tap comes 0.17 seconds after the panel was shown and does not end the tutorial: a
        // second later the profile button is still the only one of the two in reach. The same tap
        // after that closes it.
        _game.TapAt(new Vector2(540, 1000));
        _game.Advance(1);
        Assert.Equal((true, false, true), (_game.CanTap("OpenProfile"), _game.CanTap("OpenSettings"), Prefs.SeenHomeProfileButtonTutorial));

        _game.TapAt(new Vector2(540, 1000));
        _game.Advance(1);
        Assert.False(Ui.IsPanelShowing);
        // The raised sorting must be taken off again, or the button would stay above later panels.
        Assert.Null(place.Sorting);
    }

    [Fact]
    public void A_lesson_is_not_used_up_behind_the_screen_that_a_long_click_opens()
    {
        _game = ShopRig.AtHome(12);
        // Makes the profile lesson due again, and showing Home once more starts a visit that can
        // offer it.
        _game.App.Store.Plain.DeleteKey("profile_tutorial");
        _game.Await(Ui.ShowMain("Home"));
        Vector2 pixel = _game.App.Stage.ToPixels(_game.Find("Home/Play").WorldCentre);
        _game.App.Input.PointerDown(pixel);
        // Holding the pointer for 0.3 seconds keeps the click unfinished while the lesson is about
        // to open. The release then leads to Main, and no date may have been stored for a lesson
        // that nobody saw.
        _game.Advance(0.3);
        _game.App.Input.PointerUp(pixel);
        _game.Advance(1);
        Assert.Equal("Main", Ui.CurrentMain);
        Assert.False(PlayerPrefsUtility.TryGetDate("profile_tutorial", out _));

        ReturnHome();
        Assert.True(_game.Shows("HomeTutorial"));
    }

    [Fact]
    public void The_first_letter_for_a_video_is_explained_with_its_button_in_reach()
    {
        _game = PlayScreen.Open(levelNumber: 30, "Persian");
        _game.Get<GameplaySession>().MainWordRegion!.TurnALetterToRewardAdButtonHint();
        _game.Advance(1);
        _game.SavePicture("tutorial-video-letter");
        Assert.Equal((true, true, true), (_game.Shows("HomeTutorial/Card"), _game.CanTap("Watch"), Prefs.SeenRewardAdHintTutorial));

        // Escape closes only the tutorial and must not also leave the level.
        _game.Press(Key.Escape);
        _game.Advance(1);
        Assert.Equal((false, "Main"), (Ui.IsPanelShowing, Ui.CurrentMain));
    }

    [Fact]
    public void The_letter_for_a_video_is_explained_another_time_if_the_word_being_drawn_contains_it()
    {
        _game = PlayScreen.Open(levelNumber: 30, "Persian");
        var grid = _game.Get<GameplaySession>().MainWordRegion!;
        grid.TurnALetterToRewardAdButtonHint();
        // Finds the answer of the one row that holds the video button, so that the word drawn
        // below is sure to contain it.
        string word = grid.Lines.Single(row => row.Cells.Any(cell => cell.Object.FindInChildren<RewardAdHintBtn>().Any())).Answer;
        Vector2[] way = [.. _game.WayOf(word).Select(_game.App.Stage.ToPixels)];
        _game.App.Input.PointerDown(way[0]);
        foreach (Vector2 letter in way)
        {
            _game.App.Input.PointerMove(letter);
            // A tenth of a second per letter keeps the pointer down while the explanation would
            // otherwise appear.
            _game.Advance(0.1);
        }

        _game.App.Input.PointerUp(way[^1]);
        _game.Advance(1);
        // The word is solved, so the video letter is gone. The explanation stays unseen and can be
        // given at another time.
        Assert.Equal((true, false, false),
            (grid.Lines.Any(row => row.IsShown), _game.Shows("HomeTutorial"), Prefs.SeenRewardAdHintTutorial));
    }

    [Fact]
    public void The_teaching_hand_does_not_follow_a_newcomer_home()
    {
        _game = PlayScreen.Open(levelNumber: 1);

        _game.Press(Key.Escape);
        // Ten seconds give any delayed step of the teaching hand time to run after the level was
        // left, where it would show up as an error.
        _game.Advance(10);

        Assert.Equal("Home", Ui.CurrentMain);
        Assert.Empty(_game.Errors);
    }

    private void Push(string message) =>
        _game.Machine.Push.Send(new Dictionary<string, string> { ["Status"] = "Prize", ["Message"] = message, ["PrizeValue"] = "25" });

    /// <summary>
    /// Reads the field behind the Received event, which is null without subscribers and then counts
    /// as 0. The member names are plain strings, so a rename breaks this only at run time.
    /// </summary>
    private static int LevelListeners()
    {
        const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance;
        object account = typeof(PlayFabController).GetProperty("Account", Any)!.GetValue(null)!;
        object levels = account.GetType().GetProperty("Levels")!.GetValue(account)!;
        return (levels.GetType().GetField("Received", Any)!.GetValue(levels) as Delegate)?.GetInvocationList().Length ?? 0;
    }

    /// <summary>Counts the handlers of a facade's event. While nothing answers, a doubled one would show in no other way.</summary>
    private static int Listeners(Type facade, string eventName)
    {
        // Single relies on the facade having exactly one non-public static property, the one that
        // holds its state.
        object state = facade.GetProperties(BindingFlags.NonPublic | BindingFlags.Static).Single().GetValue(null)!;
        return (state.GetType().GetProperty(eventName)!.GetValue(state) as Delegate)?.GetInvocationList().Length ?? 0;
    }

    private void ReturnHome()
    {
        // Passing through the empty screen makes this a new visit even when Home is already
        // showing.
        _game.ShowEmptyScreen();
        _game.Await(Ui.ShowMain("Home"));
        _game.Advance(1);
    }
}
