using Quorvanta.Game.Chapters;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Chapters;

/// <summary>Through every screen around the puzzle, by taps alone. The pictures are in artifacts/pictures/tour.</summary>
public sealed class GardenTourTests
{
    [Theory]
    [InlineData("Persian", "English", "۵۱")]
    [InlineData("English", "Persian", "51")]
    public void A_player_finishes_a_chapter_from_the_map_and_finds_it_again_after_a_switch_of_language(
        string language, string other, string nextLevel)
    {
        using var machine = new TestMachine { Prepare = _ => StandBeforeLevelFifty(language) };
        machine.Network.Refuse("remoteconfig");
        using var game = HeadlessGame.Start(machine);
        int coins = CurrencyController.GetBalance(), pictures = 0;
        Look("home", "Home");

        game.Tap("OpenMap");
        Look("map", "Chapter");
        game.Tap("Card 1/Season 4");
        Look("levels", "Panel-Levels");
        game.Tap("Level 50");
        Look("level", "Main");
        game.FinishLevel();
        Look("win", "Win", seconds: 3);

        game.Tap("Win/SeasonReward");
        Look("box", "Prize/Open");
        game.Tap("Prize/Open");
        Look("coins", "Prize/Claim");
        Assert.Equal(LevelStatus.Locked, MapProgress.GetChapterStatus(1));
        game.Tap("Prize/Claim");
        Look("unlock", "Chapter", seconds: 2.1);
        Look("unlocked", "Chapter", seconds: 3);
        Assert.False(game.Shows("Card 2/Lock"));
        Assert.Equal(coins + 10 + Prizes.ForSeasonOf(20), CurrencyController.GetDisplayBalance());

        game.Tap("Chapter/Back");
        Look("home-again", "Home");
        Assert.Contains(nextLevel, game.TextIn("Home/Play"));

        // Each language has a garden of its own; the coins are the same in all.
        SwitchTo(other);
        Assert.True(game.Shows("Card 2/Lock"));
        game.Tap("Card 1/Season 1");
        Look("other-levels", "Panel-Levels/Level 1");
        game.Tap("Panel-Levels/Close");
        game.Advance(0.5);
        game.Press(Key.Escape);

        SwitchTo(language);
        game.Tap("Card 2/Season 1");
        game.Advance(1);
        Assert.Contains(nextLevel, game.TextIn("Panel-Levels/Play"));
        game.Tap("Panel-Levels/Play");
        game.Advance(1);
        Assert.Equal((51, language), (game.Level.LevelNumber, game.Level.Language));
        Assert.Equal(coins + 10 + Prizes.ForSeasonOf(20), CurrencyController.GetBalance());
        Assert.Empty(game.Errors);

        void Look(string picture, string what, double seconds = 1.5)
        {
            game.WaitFor(what);
            game.Advance(seconds);
            game.SavePicture($"tour/{language}-{++pictures:00}-{picture}");
        }

        void SwitchTo(string wanted)
        {
            game.Advance(1);
            game.Tap("OpenSettings");
            Look("settings", "Settings");
            game.Tap("Settings/Language");
            Look("language", "SelectLanguage");
            game.Tap($"SelectLanguage/{wanted}");
            game.AdvanceUntil(() => LanguageHandler.CurrentLanguage == wanted && game.Get<IUiManager>().CurrentMain == "Home");
            Look($"home-{wanted}", "Home");
            game.Tap("OpenMap");
            Look($"map-{wanted}", "Chapter");
            Assert.Equal(wanted == "Persian", game.Find("Chapter/Back").WorldCentre.X > Stage.DesignWidth / 2);
        }
    }

    private static void StandBeforeLevelFifty(string language)
    {
        Prefs.Language = Prefs.CurrentLanguage = language;
        Prefs.UnlockedLevel = 49;
        Prefs.FirstAskLanguage = true;
        Prefs.SetPlayedGame();
        Prefs.CurrentLanguage = "";
    }
}
