/*
 * Plays as a careless player would and checks that the game comes to rest in a sound state. The
 * main test makes 400 random moves: ReturnToLevel brings the play screen back when a move has left
 * it, and Mash picks the next action. The other tests take single rough situations, such as
 * leaving during a lesson, double taps, switching languages and replaying the last level. The dice
 * are seeded, so a failing run can be repeated.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Wheel;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class WildPlayerTests
{
    /// <summary>
    /// Mash draws from this list at random, so the hint button, listed twice, comes up twice as
    /// often as the others.
    /// </summary>
    private static readonly string[] Buttons =
    [
        "Main/Button-Hint", "Main/Button-Hint", "Main/Button-Shuffle", "Main/Button-ExtraWord", "Main/Button-Settings", "Main/Button-Back",
        "Main/Button-SpecialReward", "ExtraWord/Claim", "Win/Next", "Button-FullScreen-Close",
    ];

    [Theory]
    [InlineData(1, "Persian", 0)]
    [InlineData(21, "English", 4)]
    public void Mashing_everything_breaks_nothing_and_all_comes_to_rest(int levelNumber, string language, int seed)
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber, language, seenTutorials: false);
        var dice = new Random(seed);
        var session = game.Get<GameplaySession>();
        var views = game.Get<IUiManager>();
        for (int move = 0; move < 400; move++)
        {
            ReturnToLevel(game, patience: dice.Next(3));
            Mash(game, dice);
            // One move in four is followed by a pause of up to 39 frames. The others ask for none,
            // so the next move falls into whatever is still running.
            game.Frame(dice.Next(4) == 0 ? dice.Next(40) : 0);
        }

        // The last moves may have left the finger down, which would keep a word open, so it is
        // lifted before the game is given time to settle.
        game.Release();
        game.Advance(3);
        views.HideAllViews();
        // Without a controller the comparison is null != false, which is true, so a missing level
        // is treated like a finished one. Going home first matters because ReturnToLevel does
        // nothing while Main is the current screen, and the checks need a level that can still be
        // played.
        if (session.Controller?.IsGameComplete != false)
            game.Await(views.ShowMain("Home"));
        ReturnToLevel(game, patience: 0);
        game.Advance(8);

        Assert.Equal(CurrencyController.GetBalance(), CurrencyController.GetDisplayBalance());
        // Compares what the cells hold as shown with the text that is drawn, so a letter lost or
        // left over in an animation makes the two differ.
        Assert.Equal(string.Join(' ', session.WordRegion!.Lines.Select(Revealed)), game.Grid);
        Assert.False(game.Shows("Bubble") || game.Shows("FlyingWord") || game.Shows("WheelLetter/Badge"));
        // Shakes and drops move these parts away from their parents. An animation cut short would
        // leave an offset other than zero.
        Assert.All(game.FindAll("Cell/Tile").Concat(game.FindAll("Row/Cells")), part => Assert.Equal(Vector2.Zero, part.Position));
        Pan wheel = session.Pan!;
        Assert.All(Enumerable.Range(0, wheel.NumLetters), slot =>
        {
            SceneObject letter = wheel.LetterAt(slot).Object;
            Assert.Equal((1, Vector2.One), (letter.AlphaInHierarchy, letter.Scale));
            Assert.True(Vector2.Distance(wheel.LetterPosition(slot), letter.WorldCentre) < 0.01f);
        });
        // The level must still be winnable after all this. Errors are read only afterwards, so
        // those of the ending count too; lines with "Credit Balanced" are let through.
        game.FinishLevel();
        Assert.DoesNotContain(game.Errors, error => !error.Contains("Credit Balanced", StringComparison.Ordinal));

        static string Revealed(LineWord row) => string.Concat(row.Cells.Select(cell => cell.IsShown ? cell.Letter : "."));
    }

    /// <summary>Otherwise what a random search has found could not be found again.</summary>
    [Fact]
    public void The_same_seed_brings_the_same_game_again()
    {
        Assert.Equal(Play(), Play());

        static List<string> Play()
        {
            using HeadlessGame game = PlayScreen.Open(21, "English");
            List<string> seen = [];
            for (int moves = 0; moves < 4; moves++)
            {
                game.Tap("Main/Button-Shuffle");
                game.Tap("Main/Button-Hint");
                game.Advance(1);
                // Records the order of the wheel and the grid after each round, so a difference
                // shows the round in which the two games parted.
                seen.Add($"{game.Get<GameplaySession>().Pan!.PanWord} {game.Grid}");
            }

            return seen;
        }
    }

    [Fact]
    public void A_lesson_does_not_follow_a_player_who_leaves_at_once_and_waits_for_the_next_visit()
    {
        using HeadlessGame game = PlayScreen.Open(1, seenTutorials: false);
        game.Press(Key.Escape);
        // The saved number is one below the lesson's level, so the next tap on Play opens exactly
        // that level.
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = game.Get<IFlowDirector>().FirstLevelOf("shuffle_tutorial") - 1;
        game.Advance(1);
        game.Tap("Home/Play");
        // Waits only until the screen is there and leaves at once, before the lesson has opened.
        // It must neither appear over the home screen nor be counted as seen.
        game.WaitFor(ViewNames.Main);
        game.Press(Key.Escape);
        game.Advance(1);
        Assert.Equal((true, false), (game.Shows("Home"), game.Shows("TutorialPanel")));

        game.EnterLevel();
        Assert.True(game.Shows("TutorialPanel/Button-Shuffle"));
    }

    [Fact]
    public void A_lesson_that_has_been_seen_leaves_no_dim_screen_behind()
    {
        using HeadlessGame game = PlayScreen.Open(3);

        Assert.False(game.Get<IUiManager>().IsPanelShowing);
        // A lesson that is skipped must also open the gate again, or the level would stay behind
        // the dim panel.
        Assert.Equal(GateState.InGame, game.Get<GameFlowDirector>().Gate);
    }

    [Fact]
    public void The_hand_follows_its_letters_through_a_shuffle()
    {
        using HeadlessGame game = PlayScreen.Open(1, prepare: () => Prefs.MaxUnlockedLevel = 30);
        SceneObject hand = game.Find("HandTutorial/tutorial-hand");
        game.AdvanceUntil(() => Vector2.Distance(LastLetter(), hand.WorldPosition) < 0.01f);
        // A shuffle can leave the last letter where it was, and then the check would prove
        // nothing. The loop shuffles until that letter has really moved.
        for (Vector2 before = LastLetter(); LastLetter() == before;)
            game.Get<GameplaySession>().Pan!.Shuffle();
        game.Advance(0.45);

        Assert.True(Vector2.Distance(LastLetter(), hand.WorldPosition) < 1);

        Vector2 LastLetter() => game.WayOf(game.Level.AnswerWords[0])[^1];
    }

    [Fact]
    public void A_double_tap_on_a_hint_without_coins_still_gives_the_shop_lesson()
    {
        using HeadlessGame game = PlayScreen.Open(30, prepare: () =>
        {
            // With neither coins nor free hints, the first tap already fails. The second must not
            // pass over the lesson and open the shop.
            Prefs.Coins = Prefs.FreeRewardHint = 0;
            App.Current.Store.Encrypted.DeleteKey("SeenTutorial_Shop");
        });
        Vector2 button = game.Find("Button-Hint").WorldCentre;
        game.TapAt(button);
        game.TapAt(button);
        game.Advance(1);
        Assert.Equal((true, false), (game.Shows(Say("TUTORIAL/SHOP/TITLE")), game.Shows("Shop")));
    }

    [Fact]
    public void Switching_the_language_in_the_middle_of_a_level_and_back_loses_neither_letters_nor_points()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        game.Swipe(game.Level.AnswerWords[0]);
        (string, int) before = (game.Grid, ScoreHandler.GetCurrentLevelScore());

        SwitchTo("Persian");
        // Persian has no progress yet, so it begins at level 1 with an empty grid and no points.
        // An answer is then found there, to show that saving it does not overwrite the English
        // level.
        Assert.Equal((1, game.GridWith(), 0), (game.Level.LevelNumber, game.Grid, ScoreHandler.GetCurrentLevelScore()));
        game.Swipe(game.Level.AnswerWords[0]);
        SwitchTo("English");

        Assert.Equal(before, (game.Grid, ScoreHandler.GetCurrentLevelScore()));
        Assert.Empty(game.Errors);

        void SwitchTo(string language)
        {
            foreach (string control in (string[])["Button-Settings", "Settings/Language", $"SelectLanguage/{language}"])
            {
                game.Tap(control);
                game.Advance(0.6);
            }

            // Choosing a language leads back to the home screen, so the level is entered again
            // from there.
            game.WaitFor("Home");
            game.EnterLevel();
        }
    }

    [Fact]
    public void The_last_level_ends_with_its_season_reward_and_can_be_played_again_for_no_prize()
    {
        using HeadlessGame game = PlayScreen.Open(1250);
        game.FinishLevel();
        string title = Say("GAMEPLAY/ENDING/TITLE", "1250");
        Assert.True(game.Shows(title) && game.Shows("SeasonReward"));
        Prefs.ShouldHaveSeasonReward = false;

        game.Restart();
        game.EnterLevel();
        // The finished level opens empty, not with the letters of its first run.
        Assert.DoesNotContain(game.Grid, char.IsLetter);
        game.FinishLevel();
        Assert.Equal((true, true, false), (game.Shows(title), game.Shows("Win/Next"), game.Shows("Win/Season")));
        // Both level numbers stay at 1250 after the replay. The balance is 290 plus a single prize
        // of 20.
        Assert.Equal((1250, 1250, 310), (Prefs.UnlockedLevel, Prefs.LastPlayedLevel, CurrencyController.GetBalance()));
        Assert.Empty(game.Errors);
    }

    /// <summary>What lies beyond the play screen has tests of its own.</summary>
    private static void ReturnToLevel(HeadlessGame game, int patience)
    {
        var views = game.Get<IUiManager>();
        if (views.CurrentMain == "Main")
            return;
        game.Frame(patience * 10);
        // Indexes count from zero, so 1249 is the last level. After that level is won the saved
        // number is 1250, which has no level of its own.
        GameState.CurrentLevel = Math.Min(Prefs.LastPlayedLevel, 1249);
        game.Await(views.ShowMain("Main"));
    }

    private static void Mash(HeadlessGame game, Random dice)
    {
        // Of 20 rolls, 0 to 5 swipe an answer, 6 to 9 an extra word or a two-letter miss, 10 to 15
        // tap a button, 16 resizes, 17 minimises and restores, and 18 and 19 press Escape. While a
        // panel is showing, 0 to 9 fall through to Escape as well, so panels tend to be closed
        // quickly.
        int roll = dice.Next(20);
        if (roll < 10 && !game.Get<IUiManager>().IsPanelShowing)
        {
            string[] words = roll < 6 ? game.Level.AnswerWords : [.. game.Level.ExtraWords, game.Level.MainWord[..2]];
            Vector2[] way = game.WayOf(words[dice.Next(words.Length)]);
            game.PressAt(way[0]);
            game.MoveThrough(way);
            // Now and then the finger stays down through whatever comes next.
            if (dice.Next(4) > 0)
                game.Release();
        }
        else if (roll is >= 10 and < 16)
        {
            // Draws two buttons and taps the first that can be tapped. If neither can, the move
            // does nothing.
            string[] reachable = [.. dice.GetItems(Buttons, 2).Where(game.CanTap)];
            if (reachable is [var button, ..])
                game.Tap(button);
        }
        else if (roll == 16)
        {
            game.Resize(dice.Next(200, 1400), dice.Next(200, 1200));
        }
        else if (roll == 17)
        {
            game.SetFocus(false);
            game.Minimise();
            game.Restore();
            game.SetFocus(true);
        }
        else
        {
            game.Press(Key.Escape);
        }
    }
}
