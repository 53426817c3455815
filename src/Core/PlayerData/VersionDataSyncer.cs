namespace Quorvanta.Core.PlayerData;

/// <summary>Brings the data of an older version, or progress restored from a server, into the shape that this version expects.</summary>
public sealed class VersionDataSyncer(IDataSyncer dataSyncer, LevelsManager levels)
{
    private const string PendingKey = "version_migration_pending";
    private const int OldMapCount = 20;
    private const int OldSeasonsPerMap = 4;

    private static readonly Version FirstVersionWithCurrentData = new(4, 9, 0);
    private static readonly (string Name, int PassedAtLevel)[] GameplayTutorials =
        [("Shuffle", 3), ("ExtraWord", 4), ("Hint", 5), ("Shop", 15)];

    // Stored, because the second half has to wait for the levels and the game may end before they come.
    private static bool IsMigrationPending => App.Current.Store.Plain.GetBool(PendingKey);

    /// <summary>Should the game end before <see cref="SyncDataAfterLoadLevel"/>, the next start makes up for it.</summary>
    public static void MarkMigrationPending() => App.Current.Store.Plain.SetBool(PendingKey, true);

    /// <summary>Notes the running version and, after an update from an old one, migrates what needs no levels.</summary>
    public void CheckApplicationVersion()
    {
        string previous = Prefs.LastSavedVersion;
        if (previous != App.Current.Version)
        {
            bool hasCurrentData = Version.TryParse(previous, out Version? known) && known >= FirstVersionWithCurrentData;
            if (previous != Prefs.FirstInstallVersion && !hasCurrentData)
                MarkMigrationPending();
            Prefs.IsDeveloper = false;
            Prefs.LastSavedVersion = App.Current.Version;
        }

        if (IsMigrationPending)
            SyncDataAfterUpdate();
    }

    /// <summary>The rest of a migration, once the levels are loaded.</summary>
    public void FinishPendingMigration()
    {
        if (!IsMigrationPending)
            return;

        UpdateLevelsData();
        App.Current.Store.Plain.DeleteKey(PendingKey);
    }

    /// <summary>After the player's progress was replaced by the server's.</summary>
    public void SyncDataAfterLoadLevel()
    {
        SyncDataAfterUpdate();
        UpdateLevelsData();
        App.Current.Store.Plain.DeleteKey(PendingKey);
    }

    private static int NoteHighestLevel() => Prefs.MaxUnlockedLevel = LanguageHandler.SupportedLanguages.Max(Prefs.GetMainLevel);

    private void UpdateLevelsData()
    {
        // Since the first half, the splash may have led to another account.
        NoteHighestLevel();
        DeleteAllUnlockAnimationKeys();
        Prefs.Load_Level_Season_Map();
        foreach (string language in LanguageHandler.SupportedLanguages)
            UnlockUpToMainLevel(language);
    }

    /// <summary>Old versions kept these marks in the plain store. Today's have the same names, in the encrypted one.</summary>
    private static void DeleteAllUnlockAnimationKeys()
    {
        var store = App.Current.Store;
        foreach (string language in LanguageHandler.SupportedLanguages)
        {
            for (int map = 0; map < OldMapCount; map++)
            {
                store.Plain.DeleteKey($"UnLockAnimation_{map}_{language}");
                for (int season = 0; season < OldSeasonsPerMap; season++)
                    store.Plain.DeleteKey($"UnLockAnimation_{map}_{season}_{language}");
            }
        }

        store.Save();
    }

    private void UnlockUpToMainLevel(string language)
    {
        int level = Prefs.GetMainLevel(language);
        int lastMap = levels.GetMapOfThisLevel(level);
        for (int map = 0; map <= lastMap; map++)
        {
            Prefs.SetChapterUnlock(map, language);
            int seasons = map < lastMap ? levels.GetSeasonCountOfMap(map) : levels.GetSeasonOfThisLevel(level) + 1;
            for (int season = 0; season < seasons; season++)
                Prefs.SetSeasonUnlock(map, season, language);
        }
    }

    private void SyncDataAfterUpdate()
    {
        MyDebug.Info("[Sync Version] : SyncData");
        int unlockedLevel = NoteHighestLevel();
        if (unlockedLevel > 0)
            Prefs.SetPlayedGame();
        MyDebug.Info($"[Sync Version] : Unlock level : {unlockedLevel}");

        MarkPassedTutorials(RemoteConfigController.Instance, unlockedLevel);
        dataSyncer.SyncData();
    }

    private static void MarkPassedTutorials(RemoteConfigController config, int unlockedLevel)
    {
        if (config.LevelsInfoConfig.MinLevelToUnlockDailyChallenge < unlockedLevel)
            Prefs.SeenHomeDailyChallengeTutorial = Prefs.SeenWeeklyLeaderboardTutorial = true;
        if (config.RewardedHintConfig.LevelToShow < unlockedLevel)
            Prefs.SeenRewardAdHintTutorial = true;
        foreach ((string name, int passedAtLevel) in GameplayTutorials)
        {
            if (unlockedLevel >= passedAtLevel)
                Prefs.SetSeenTutorial(name);
        }
    }
}
