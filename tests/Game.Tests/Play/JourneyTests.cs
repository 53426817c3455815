/*
 * Plays levels 1 to 10 from a fresh start in four languages, as one continuous game. Each turn of
 * the loop checks what the level shows, plays it with extra words and hints, finishes it and goes
 * back through the home screen to the next one. Nothing is reset between turns, so the sums after
 * the loop check what all ten levels have left behind in progress, coins, scores and events.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class JourneyTests
{
    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    [InlineData("Arabic")]
    [InlineData("Turkish")]
    public void A_new_player_plays_the_first_ten_levels_with_tutorials_hints_extra_words_and_a_crash(string language)
    {
        using var machine = new TestMachine { Prepare = _ => (Prefs.Language, Prefs.FirstAskLanguage) = (language, true) };
        using var game = HeadlessGame.Start(machine);
        var lessons = game.Get<IFlowDirector>();
        int shuffle = lessons.FirstLevelOf("shuffle_tutorial");
        int extraWord = lessons.FirstLevelOf("extra_word_tutorial");
        int hint = lessons.FirstLevelOf("hint_tutorial");
        List<int> taughtOn = [];

        for (int number = 1; number <= 10; number++)
        {
            game.Advance(2);
            Assert.Equal(number, game.Level.LevelNumber);
            Assert.Equal(number <= 2, game.Shows("HandTutorial/tutorial-hand"));
            if (game.Shows("TutorialPanel"))
                taughtOn.Add(number);
            game.SavePicture($"play/{language}-{number}");
            game.DismissTutorial();

            if (number >= extraWord)
                game.Swipe(game.Level.ExtraWords[0]);
            // Four levels in a row take one hint each. Only one price is missing from the final
            // balance, since the first three are free.
            if (number >= hint && number < hint + 4)
                game.Tap("Button-Hint");
            if (number == 7)
            {
                // One answer is found before the kill, so the comparison covers a grid with
                // letters in it as well as the order of the wheel.
                game.Swipe(game.Level.AnswerWords[^1]);
                game.Advance(1);
                string before = game.Grid + game.TextIn("Wheel");
                game.Restart(kill: true);
                game.EnterLevel();
                Assert.Equal(before, game.Grid + game.TextIn("Wheel"));
            }

            game.FinishLevel();
            game.Advance(3);
            game.SavePicture($"play/{language}-{number}-win");
            Assert.Equal(number == 5, game.Shows("SeasonReward"));

            // The season's reward is the map's business; this player leaves it for later.
            Prefs.ShouldHaveSeasonReward = false;
            // The season reward is showing after level 5, so this turn goes home directly and not
            // through the Next button.
            if (number == 5)
                game.Await(game.Get<IUiManager>().ShowMain("Home"));
            else
                game.Tap("Win/Next");
            game.Advance(1);
            Vector2 play = game.Find("Home/Play").WorldCentre;
            game.Tap("Home/Play");

            // A double click must not take the next level's lesson away.
            game.Advance(0.17);
            game.TapAt(play);
        }

        Assert.Equal(new[] { shuffle, extraWord, hint }.Order(), taughtOn);
        // One extra word is found on each level from extraWord to 10, both included, which makes
        // 11 - extraWord: 6 words if the lesson came on level 5.
        Assert.Equal((10, 11 - extraWord), (Prefs.UnlockedLevel, Prefs.ExtraProgress));
        Assert.Equal(290 + 10 * 5 - RemoteConfigController.Instance.InGameCurrencies.HintPrice, CurrencyController.GetDisplayBalance());
        Assert.Equal(Prefs.TotalScoreOfCurrentLanguages, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages());
        Assert.Single(game.Events, sent => sent.Properties.Values.Contains("early_depth"));
        Assert.Empty(game.Errors);
    }
}
