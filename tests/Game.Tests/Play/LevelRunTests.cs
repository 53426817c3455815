/*
 * Plays single levels on a headless game and checks the rules of a run: scoring, notices, hints,
 * extra words, the ending, and what is saved when a level is left, replayed or killed. Most tests
 * open a level through PlayScreen.Open, act through swipes and taps, and move the game's time on
 * by hand before they look. Saved state is reached through Prefs, where levels count from zero:
 * CurrentLevel 29 opens level 30.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class LevelRunTests
{
    [Fact]
    public void Three_answers_in_a_row_make_a_combo_and_a_repeat_only_shakes_its_row()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        string[] words = game.Level.AnswerWords[..3];
        Vector2 rest = game.FindAll("Row/Cell").First().WorldCentre;

        // The first word is swiped twice more after the three answers. Neither repeat may score or
        // start another combo; each only shakes the row that already holds the word.
        foreach (string word in (string[])[.. words, words[0], words[0]])
            game.Swipe(word);
        // Three frames are few enough to catch the row in the middle of its shake. A second later
        // it must stand exactly where it began.
        game.Frame(3);
        Assert.NotEqual(rest, game.FindAll("Row/Cell").First().WorldCentre);
        game.Advance(1);

        // Each letter of an answer is worth 50 and the combo adds 50 once. Words of 3, 4 and 5
        // letters would give 50 * 12 + 50 = 650.
        Assert.Equal(50 * words.Sum(word => word.Length) + 50, ScoreHandler.GetCurrentLevelScore());
        Assert.Single(game.Sounds, "Combo");
        Assert.Equal(rest, game.FindAll("Row/Cell").First().WorldCentre);
    }

    [Theory]
    [InlineData("Compliment")]
    [InlineData("Notice")]
    public void Praise_for_the_last_row_and_a_notice_make_way_for_the_next_word(string answer)
    {
        using HeadlessGame game = PlayScreen.Open(30);
        // The last answer in the list brings the compliment, while two letters that make no word
        // bring the notice. Both must be gone 0.15 seconds after a finger touches the wheel, when
        // the bubble of the new word is up.
        game.Swipe(answer == "Compliment" ? game.Level.AnswerWords[^1] : game.Nonsense(2));
        game.Advance(0.4);
        Assert.True(game.Shows(answer));

        game.PressAt(game.WayOf(game.Level.MainWord)[0]);
        game.Advance(0.15);
        Assert.Equal((false, true), (game.Shows(answer), game.Shows("Bubble")));
    }

    [Fact]
    public void A_short_miss_only_warns_and_the_third_real_miss_or_a_long_silence_nudges_the_hint()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        Vector2 rest = game.Find("Button-Hint").WorldCentre;

        game.Swipe(game.Nonsense(2));
        game.Advance(0.4);
        Assert.True(game.Shows(Say("GAMEPLAY/TOAST/WORDCOUNT_INFO", 3)));
        for (int miss = 0; miss < 3; miss++)
            game.Swipe(game.Nonsense(4));
        game.Advance(24);
        // The two-letter swipe makes no sound here and does not count as a miss. Of the three real
        // misses, the first two sound "Wrong" and the third sounds "Help" in its place.
        Assert.Equal(["Wrong", "Wrong", "Help"], game.Sounds.Where(name => name is "Wrong" or "Help"));

        // The silence has its own timer: after 24 seconds there is still one "Help", and 1.2
        // seconds later there are two.
        game.Advance(1.2);
        Assert.Equal(2, game.Sounds.Count(name => name == "Help"));

        // The next nudge begins while this one is still moving the button.
        for (int miss = 0; miss < 3; miss++)
            game.Swipe(game.Nonsense(4));
        game.Advance(1);
        // A nudge that took the moving button's position as its starting point would leave it
        // displaced, so the button must end exactly at the place noted before the first one.
        Assert.Equal((3, rest), (game.Sounds.Count(name => name == "Help"), game.Find("Button-Hint").WorldCentre));
    }

    [Theory]
    [InlineData("Persian", 'آ')]
    [InlineData("Arabic", 'ة')]
    [InlineData("Turkish", 'İ')]
    public void An_answer_keeps_its_own_spelling_when_the_wheel_spells_it_plainly(string language, char letter)
    {
        using HeadlessGame game = PlayScreen.Open(1, language);
        // Looks through the levels from index 20 to 919 for the first with an answer that holds
        // the letter. First throws if the language has none, so the test cannot pass without
        // trying the spelling.
        int level = Enumerable.Range(20, 900)
            .First(index => LevelsManager.Instance.GetMainLevel(index)!.AnswerWords.Any(word => word.Contains(letter)));
        game.Press(Key.Escape);
        // The level is left before the progress is changed, and showing Main again then loads the
        // level just chosen. Both values are the zero-based index that the search found.
        Prefs.UnlockedLevel = GameState.CurrentLevel = level;
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        string answer = game.Level.AnswerWords.First(word => word.Contains(letter));

        game.Swipe(answer);

        Assert.Contains(answer, game.Grid.Split(' '));
    }

    [Theory]
    [InlineData("Persian", "آفتاب", "آفتاب")]
    [InlineData("Turkish", "ilık", "İLIK")]
    public void A_pack_may_spell_its_main_word_as_a_dictionary_does(string language, string word, string shown)
    {
        using HeadlessGame game = PlayScreen.Open(30, language);
        var level = new GameLevel { MainWord = word, AnswerWords = [word], Language = language, LevelNumber = 30 };
        var session = game.Get<GameplaySession>();
        // The made-up level goes straight into the wheel and the grid, past the level store. Both
        // must get the same object, since the swipe takes its letters from one and fills the row
        // in the other.
        session.Pan!.Load(level);
        session.WordRegion!.Load(level);
        game.Advance(2);
        // The wheel mixes its letters, so both sides are sorted before they are compared. In
        // Turkish the dotted i becomes İ and the dotless ı becomes I.
        Assert.Equal(shown.Order(), game.TextIn("Wheel").Replace(" ", "").Order());

        game.Swipe(shown);

        Assert.Equal(shown, game.Grid);
    }

    [Fact]
    public void Three_hints_are_free_then_they_cost_coins_and_without_coins_they_lead_to_the_shop()
    {
        using HeadlessGame game = PlayScreen.Open(30, prepare: () => App.Current.Store.Encrypted.DeleteKey("SeenTutorial_Shop"));
        // One coin short of three prices: after the free hints the balance pays for two more, and
        // the sixth fails. At a price of 10 the six balances would be 29, 29, 29, 19, 9, 9.
        int price = RemoteConfigController.Instance.InGameCurrencies.HintPrice, coins = 3 * price - 1;
        CurrencyController.RestoreBalanceFromServer(coins);
        List<int> balances = [];

        for (int hint = 0; hint < 6; hint++)
        {
            // The second half of a double click buys no second one. A player in a hurry gets one for each click.
            Vector2 button = game.Find("Button-Hint").WorldCentre;
            game.TapAt(button);
            game.TapAt(button);
            // Read straight after the taps, so a hint must be paid for at once and not when its
            // letter arrives. The quarter second that follows is enough for the next tap to count
            // as a new click.
            balances.Add(CurrencyController.GetBalance());
            game.Advance(0.25);
        }

        Assert.Equal([coins, coins, coins, coins - price, price - 1, price - 1], balances);
        Assert.Equal(5, game.Grid.Count(char.IsLetter));
        // The sixth hint could not be paid, and since the shop lesson has not been seen it comes
        // first. Only the next tap on the button opens the shop itself.
        game.WaitFor(Say("TUTORIAL/SHOP/TITLE"));
        game.DismissTutorial();
        game.Tap("Button-Hint");
        game.WaitFor("Shop");
    }

    /// <summary>
    /// The new word adds one and the claim takes the old target away: 22 + 1 - 10 = 13, and 6 + 1 -
    /// 5 = 2. The next target is 10 in both cases, so 13 can be claimed again and the panel stays,
    /// while 2 closes it.
    /// </summary>
    [Theory]
    [InlineData(22, 10, 10, 13, true)]
    [InlineData(6, 5, 5, 2, false)]
    public void A_full_extra_word_counter_pays_its_target(int before, int target, int coins, int rest, bool staysOpen)
    {
        using HeadlessGame game = PlayScreen.Open(30, prepare: () => (Prefs.ExtraProgress, Prefs.ExtraTarget) = (before, target));
        string word = game.Level.ExtraWords[0];
        game.Swipe(word);
        game.Swipe(game.Nonsense(2));
        // The same extra word a second time must not count again, or the rest would be one higher
        // than expected.
        game.Swipe(word);
        game.Advance(1);
        Assert.True(game.Shows(Say("TUTORIAL/EXTRAWORD_TOAST/DESC")));

        game.Tap("Button-ExtraWord");
        game.Advance(0.5);
        Assert.Equal(word, game.TextIn("ExtraWord/Words"));
        game.Tap("Claim");
        game.Advance(4);

        Assert.Equal((290 + coins, rest, 10), (CurrencyController.GetDisplayBalance(), Prefs.ExtraProgress, Prefs.ExtraTarget));
        Assert.Equal(staysOpen, game.Shows("ExtraWord/Claim"));
    }

    [Fact]
    public void The_last_answer_blocks_input_until_the_ending_and_leaving_that_early_loses_no_coin()
    {
        using HeadlessGame game = PlayScreen.Open(21);
        Array.ForEach(game.Level.AnswerWords, game.Swipe);

        // Neither way out may work between the last answer and the ending. The checks below then
        // follow the clock: no firework at 0.7 seconds, one by 0.8, still the play screen at 1.65
        // and the ending at 2.15.
        game.Press(Key.Escape);
        game.Tap("Button-Back");
        game.Advance(0.7);
        Assert.DoesNotContain("Firework", game.Sounds);
        game.Advance(0.1);
        Assert.Contains("Firework", game.Sounds);
        game.Advance(0.85);
        Assert.Equal((true, false, false), (game.Shows("Main"), game.Shows("Win"), game.Shows("Bubble")));
        game.Advance(0.5);
        Assert.True(game.Shows(Say("GAMEPLAY/ENDING/TITLE", "21")));

        game.Tap("Win/Next");
        // The prize of 10 on top of 290 must be in the balance and in the number on screen, even
        // though Next is tapped as soon as the ending shows.
        Assert.Equal((300, 300), (CurrencyController.GetBalance(), CurrencyController.GetDisplayBalance()));
    }

    [Fact]
    public void The_music_makes_way_for_the_firework_and_returns_after_the_fanfare()
    {
        using HeadlessGame game = PlayScreen.Open(21);
        AudioSource music = Music.Instance.Object.Get<AudioSource>();
        Array.ForEach(game.Level.AnswerWords, game.Swipe);
        game.AdvanceUntil(() => game.Sounds.Contains("Firework"));
        game.Advance(0.4);
        Assert.Equal((true, false), (music.Volume <= 0.1f, game.Sounds.Contains("Win")));

        // The fanfare has to start within 0.6 seconds of the last check, with the music still low.
        // The music is back only after the whole clip has played, so the wait is measured from the
        // clip's own length.
        game.AdvanceUntil(() => game.Sounds.Contains("Win"), mostSeconds: 0.6);
        Assert.True(game.Shows("Win") && music.Volume <= 0.1f);
        game.Advance(Sound.ClipOf(Sound.Others.Win).Seconds + 1.5);
        Assert.True(music.Volume > 0.9f);
    }

    [Fact]
    public void An_ending_that_cannot_open_leaves_the_level_in_sight_with_its_way_back()
    {
        using HeadlessGame game = PlayScreen.Open(21);
        game.ExpectsFailures = true;
        // Unloading the view makes the ending load it afresh, and the line below makes that load
        // throw. With the view still in memory the failure might not be reached.
        game.Get<IUiManager>().UnloadView("Win");
        game.App.Assets.BeforeLoad = _ => throw new IOException("Unreadable.");

        Array.ForEach(game.Level.AnswerWords, game.Swipe);
        game.Advance(4);

        Assert.Contains(game.Errors, line => line.Contains("Level not Finished Error by Dialog"));
        // The last answer blocks the back button, so a failed ending has to give it back, or the
        // player would be stuck on a solved level.
        Assert.True(game.CanTap("Button-Back"));
    }

    [Theory]
    [InlineData(21, "English", 22, 10)]
    [InlineData(301, "Persian", 1, 20)]
    public void A_game_killed_before_the_ending_pays_the_prize_with_the_next_level_once(int won, string nextLanguage, int next, int prize)
    {
        using HeadlessGame game = PlayScreen.Open(won);
        Array.ForEach(game.Level.AnswerWords, game.Swipe);
        Prefs.Language = nextLanguage;
        // A single frame passes after the last answer, far too little for the ending to open. The
        // prize can therefore only come from what was saved by then.
        game.Frame();

        // The second kill shows that the prize is paid once: level 21 must end at 300 coins, not
        // 310. The Persian case opens level 1 but still gets the 20 coins won on English level
        // 301.
        for (int run = 0; run < 2; run++)
        {
            game.Restart(kill: true);
            game.EnterLevel();
        }

        Assert.Equal((next, 290 + prize), (game.Level.LevelNumber, CurrencyController.GetBalance()));
    }

    [Fact]
    public void After_the_last_level_the_running_score_goes_with_the_saved_letters()
    {
        using HeadlessGame game = PlayScreen.Open(7, prepare: () => Prefs.UnlockedLevel = 1250);
        game.Swipe(game.Level.AnswerWords[0]);
        int score = ScoreHandler.GetCurrentLevelScore();

        // The items are evaluated from left to right. Index 6 is level 7 again, whose letters are
        // still saved, so its score returns; index 8 is another level and begins at 0.
        Assert.Equal([score, 0], [ScoreOnOpening(6), ScoreOnOpening(8)]);

        int ScoreOnOpening(int level)
        {
            GameState.CurrentLevel = level;
            game.Await(game.Get<IUiManager>().ShowMain("Main"));
            return ScoreHandler.GetCurrentLevelScore();
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_replay_and_the_back_button_leave_the_newest_level_and_its_score_alone(bool restarts)
    {
        using HeadlessGame game = PlayScreen.Open(30);
        game.Swipe(game.Level.AnswerWords[0]);
        (string grid, int score) = (game.Grid, ScoreHandler.GetCurrentLevelScore());
        if (restarts)
            game.Restart();

        // Index 2 is level 3, long since won. Its replay must pay no coins and must keep its own
        // points apart from the unfinished level 30.
        GameState.CurrentLevel = 2;
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        game.FinishLevel();
        Assert.False(game.Shows("Win/Prizes/Coins"));
        Assert.Equal(50 * game.Level.AnswerWords.Sum(word => word.Length), ScoreHandler.LevelScoreDetails.CorrectWordScore);
        // Back to level 30 by its index. Its letters and running score must be as they were before
        // the replay, and the unlocked level must not have moved.
        GameState.CurrentLevel = 29;
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        game.Advance(2);
        Assert.Equal((grid, score, 29), (game.Grid, ScoreHandler.GetCurrentLevelScore(), Prefs.UnlockedLevel));

        game.Tap("Button-Back");
        game.EnterLevel();
        Assert.Equal((grid, score), (game.Grid, ScoreHandler.GetCurrentLevelScore()));
    }

    [Fact]
    public void Saved_letters_that_complete_a_level_finish_it_properly()
    {
        using HeadlessGame game = PlayScreen.Open(1);
        string[] words = game.Level.AnswerWords;
        game.Press(Key.Escape);
        // Marks each letter of each answer as found, so "CAT" would be saved as "111". No swipe is
        // left to end the level, so opening it has to notice that it is complete and run the
        // ending.
        Prefs.LevelProgressToJson = new LevelProgress
        {
            Level = 1,
            LineWordProgresses = [.. words.Select(word => new LineWordProgress
            {
                MainWord = word, GuessedLetterFormation = new string('1', word.Length),
            })],
        }.ToJson();
        game.EnterLevel();

        Assert.True(game.Shows(Say("GAMEPLAY/ENDING/TITLE", "1")));
        Assert.Equal((1, 1, true), (Prefs.UnlockedLevel, Prefs.LastPlayedLevel, Prefs.CompletedLevel));
    }

    [Fact]
    public void A_newest_level_that_a_release_has_given_other_words_begins_without_its_old_points_and_keeps_new_ones()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        game.Swipe(game.Level.AnswerWords[0]);
        // Renaming a saved word makes the progress disagree with the level's own answers, as if
        // the words had been exchanged. The old points must then go as well.
        Prefs.LevelProgressToJson = Prefs.LevelProgressToJson.Replace(game.Level.AnswerWords[0], "OTHER", StringComparison.Ordinal);
        Assert.Equal(0, ScoreOnReturn());

        game.Swipe(game.Level.ExtraWords[0]);
        // An extra word is worth 2 points a letter, so one of four letters gives 8. They must
        // survive the second return, which shows that the old progress is dropped once and not on
        // each opening.
        Assert.Equal(2 * game.Level.ExtraWords[0].Length, ScoreOnReturn());

        int ScoreOnReturn()
        {
            game.Tap("Button-Back");
            game.EnterLevel();
            return ScoreHandler.GetCurrentLevelScore();
        }
    }

    [Fact]
    public void A_level_that_cannot_be_loaded_leads_home_where_the_toast_can_be_read()
    {
        using HeadlessGame game = PlayScreen.Open(1);

        GameState.CurrentLevel = 5000;
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        game.Advance(1.5);

        // Both must be visible together: the player is back home while the message is still up.
        Assert.True(game.Shows("Home") && game.Shows(LocalizationUtils.GetLocalizedString(LocalizeStringKey.Alert.GeneralProblemAlert)));
    }

    [Fact]
    public void The_hand_moves_on_when_its_row_is_solved_by_hints()
    {
        using HeadlessGame game = PlayScreen.Open(1, prepare: () => Prefs.MaxUnlockedLevel = 30);
        (string first, string second) = (game.Level.AnswerWords[0], game.Level.AnswerWords[1]);
        Assert.True(game.Shows(Say("TUTORIAL/SWIPE/DESC", first)));

        for (int hint = 0; hint < 3; hint++)
        {
            game.Advance(0.5);
            game.Tap("Button-Hint");
        }

        // The new size moves the wheel's letters, so the hand has to aim at where the second
        // answer starts now and not at a position it worked out earlier.
        game.Resize(540, 1200);
        game.Advance(1.3);

        Assert.True(game.Shows(Say("TUTORIAL/SWIPE/DESC", second)));
        Assert.True(Vector2.Distance(game.WayOf(second)[0], game.Find("HandTutorial/tutorial-hand").WorldPosition) < 1);
    }

    [Fact]
    public void The_star_comes_with_the_lesson_about_it()
    {
        using HeadlessGame game = PlayScreen.Open(5, prepare: () => App.Current.Assets.Register(FlowAssets.FlowsAddress, () =>
        {
            FlowItemConfig lesson = Array.Find(FlowAssets.ReadFlows(App.Current.Assets), flow => flow.Id == "extra_word_tutorial")!;
            lesson.MinLevelToShow = 6;
            return new[] { lesson };
        }));
        Assert.Equal((true, false), (game.Shows("Button-Hint"), game.Shows("Button-ExtraWord")));
        Prefs.UnlockedLevel = 5;
        game.Press(Key.Escape);
        game.EnterLevel();
        Assert.True(game.Shows("Button-ExtraWord"));
    }

    [Fact]
    public void A_word_found_during_an_upload_goes_with_the_next_one()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        // A slow answer keeps the first upload open for 3 seconds, long enough to find the second
        // word in the meantime. That word must cause a second request, and exactly one, within the
        // next 125 seconds.
        game.Machine.Network.Answer("datalake/words", afterSeconds: 3);

        game.Swipe(game.Level.AnswerWords[0]);
        game.AdvanceUntil(() => Uploads() == 1, mostSeconds: 60);
        game.Swipe(game.Level.AnswerWords[1]);
        game.Advance(125);

        Assert.Equal(2, Uploads());

        int Uploads() => game.Machine.Network.Requests.Count(
            address => address.AbsolutePath.EndsWith("developers/datalake/words/", StringComparison.Ordinal));
    }
}
