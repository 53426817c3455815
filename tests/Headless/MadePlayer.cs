using Quorvanta.Engine.Storage;

namespace Quorvanta.Headless;

/// <summary>For whoever wants to look at a later level: a data folder in which a player has come that far.</summary>
public static class MadePlayer
{
    public const string Usage = "player <new folder> <language> <level> <coins>, for example: player /tmp/rose English 40 5000";

    public static bool TryMake(string[] arguments)
    {
        if (arguments is not ["player", var folder, var language, var levelText, var coinsText]
            || !LanguageHandler.SupportedLanguages.Contains(language)
            || !int.TryParse(levelText, out int level) || level < 1
            || !int.TryParse(coinsText, out int coins) || coins < 0
            || (Directory.Exists(folder) && Directory.EnumerateFileSystemEntries(folder).Any()))
            return false;

        PrivateFolder.Prepare(folder, [""]);
        using var machine = new TestMachine { Medium = new SqliteMedium(folder, Console.Error.WriteLine) };
        using var game = HeadlessGame.StartEmpty(machine);
        (Prefs.Language, Prefs.CurrentLanguage, Prefs.FirstAskLanguage) = (language, language, true);
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = level - 1;
        (Prefs.Coins, Prefs.FreeRewardHint) = (coins, 0);
        Prefs.SetFirstVisitGame();

        // The next start works out what else such a player has: seen lessons, open chapters.
        VersionDataSyncer.MarkMigrationPending();
        game.Quit();
        return true;
    }
}
