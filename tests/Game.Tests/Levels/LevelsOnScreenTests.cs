/*
 * Plays whole levels through the headless screen while the level files cannot be written or are
 * damaged. Both tests spoil the data folder first and then launch or restart the game, so that its
 * loading meets the damage. They finish by checking the saved progress and the errors logged.
 */
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Levels;

public sealed class LevelsOnScreenTests
{
    [Fact]
    public void A_newcomer_whose_disk_takes_no_level_file_chooses_Turkish_and_wins_the_first_level()
    {
        using var machine = new TestMachine();
        Directory.CreateDirectory(machine.DataFolder);

        // A file in the place of a folder refuses every write, as a full disk does.
        foreach (string language in (string[])["Persian", "Turkish"])
            File.WriteAllText(Path.Combine(machine.DataFolder, language), "");
        using var game = HeadlessGame.Launch(machine);

        game.WaitFor("SelectLanguage/Turkish");
        game.Advance(1);
        game.Tap("SelectLanguage/Turkish");
        game.WaitFor("Main/Row");
        game.Advance(2);
        GameLevel level = game.Level;
        // Swiping the answers in their order fills the grid in that order, which is what the grid
        // text below is compared with.
        Array.ForEach(level.AnswerWords, game.Swipe);
        game.Advance(1);

        Assert.Equal(("Turkish", string.Join(' ', level.AnswerWords)), (level.Language, game.Grid));
        game.WaitFor("Win/Next");
        Assert.Equal(1, Prefs.UnlockedLevel);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_broken_level_that_the_player_comes_to_is_repaired_and_the_log_names_it()
    {
        using HeadlessGame game = PlayScreen.Open(7);
        string chunk = Path.Combine(game.Machine.DataFolder, "English", "MainLevels_0001_0100.json");
        // Level 8 follows the one about to be played and lies in the same chunk. Its number turns
        // into an array, and the restart makes a new run read the changed file.
        File.WriteAllText(chunk, File.ReadAllText(chunk).Replace("\"LevelNumber\":8,", "\"LevelNumber\":[],", StringComparison.Ordinal));
        game.Restart();
        game.EnterLevel();

        game.FinishLevel();
        game.Advance(3);
        game.Tap("Win/Next");
        game.EnterLevel();
        game.FinishLevel();

        // Reaching 8 shows that the repaired level could be finished and was counted.
        Assert.Equal(8, Prefs.UnlockedLevel);
        Assert.Contains(game.Errors, error => error.Contains("Level 8:", StringComparison.Ordinal));
    }
}
