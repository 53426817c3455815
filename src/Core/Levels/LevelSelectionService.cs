using System.Globalization;

namespace Quorvanta.Core.Levels;

/// <summary>Chooses the level to play. Nothing here throws: a failure is logged, and ends in another level or in none.</summary>
internal static class LevelSelectionService
{
    /// <summary>Lets a tester see what the game does without a level.</summary>
    private const int MissingLevelTestIndex = -5499;

    private const double GoldenRatioFraction = 0.618033988749895;

    /// <summary>The level with a 0-based index. A stand-in for a missing one keeps its own number, by which the game refuses it.</summary>
    public static GameLevel? GetMainLevel(LevelKeeper keeper, int index)
    {
        if (index == MissingLevelTestIndex)
        {
            MyDebug.LogError($"GetMainLevel test case: simulating null data. Requested index: {index}");
            return null;
        }

        if (keeper.MainLevels is not { AllLevelsCount: > 0 } main)
        {
            MyDebug.LogWarning(
                $"GetMainLevel called before main levels are available. Requested index: {index}, Language: {keeper.Language}");
            return null;
        }

        if (index < 0)
        {
            MyDebug.LogError($"GetMainLevel received negative index {index}; using index 0.");
            index = 0;
        }
        else if (index >= main.AllLevelsCount)
        {
            MyDebug.LogError($"GetMainLevel index {index} is out of range; wrapping across {main.AllLevelsCount} levels.");
            index %= main.AllLevelsCount;
        }

        if (FindMainLevel(keeper, main, index) is { } level)
            return level;

        MyDebug.Verbose($"Main level {index + 1} not found, trying fallback methods.");
        if ((main.PickUniqueAfterSecondHalf(index) ?? main.PickIndex(index)) is { } standIn)
            return standIn;

        MyDebug.LogException(
            new InvalidDataException($"GetMainLevel: All attempts failed for index {index}"),
            $"GetMainLevel completely failed - no level found. Requested index: {index}, Available levels: {main.AllLevelsCount}");
        return null;
    }

    /// <summary>
    /// Finds the existing level nearest to the requested one and checks that it can be played. When it cannot, the chunks are
    /// not to be trusted and are deleted; the next load builds them anew.
    /// </summary>
    public static bool TryGetPlayableMainLevelIndex(LevelKeeper keeper, int requestedLevel, out int playableLevel)
    {
        playableLevel = -1;
        if (!keeper.MainLevelsReady || keeper.MainLevels is not { } main)
            return false;

        // A repair may bring in a pack of another length, and then another level is the nearest.
        LoadChunk(keeper, main, Nearest());
        int index = Nearest();
        if (FindMainLevel(keeper, main, index) is not null && main.LevelsData?.FindMainLevelFault(index, keeper.Language) is null)
        {
            playableLevel = index;
            return true;
        }

        keeper.Storage.DeleteMainLevelsChunks(main);
        return false;

        int Nearest() => Math.Clamp(requestedLevel, 0, main.AllLevelsCount - 1);
    }

    /// <summary>The level of the challenge day in play, or else of today. A date without a level of its own borrows one.</summary>
    public static GameLevel? GetDailyLevel(LevelKeeper keeper)
    {
        if (keeper.DailyLevels is not { LevelsData: not null } daily)
        {
            MyDebug.Info("Daily levels data is null");
            return null;
        }

        if (!MonthlyChallengeRuntimeContext.TryGetSelectedGregorianDate(out DateTime date))
            date = TimeController.GetCurrentTime(DateTimeKind.Utc);

        string key = date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        if (!daily.LevelsData.Contains(key))
            MyDebug.Info($"Daily level for exact date {key} not found, using improved year-round distribution");

        // As for main levels: what is stored, then the archive, then the built-in pack.
        if (!IsPlayable() && keeper.Storage.ReadArchive(daily) is { } archived)
            daily.SetLevelsData(archived);
        if (!IsPlayable())
            daily.StandInBuiltIn();

        GameLevel? level = daily.GetGameLevelSafe(DailyKey()) ?? daily.PickRandomFromAnyLevel();
        if (level is null)
        {
            MyDebug.LogException(
                new InvalidDataException("GetDailyLevel: Complete failure"),
                $"All daily level methods failed for {key}. Available levels: {daily.AllLevelsCount}");
        }
        else
        {
            MyDebug.Verbose($"Successfully loaded daily level for {key}");
        }

        return level;

        string DailyKey() => daily.LevelsData!.Contains(key)
            ? key
            : daily.LevelsData.Keys[GetDistributedLevelIndex(date.DayOfYear, daily.LevelsData.Count)];

        bool IsPlayable() => daily.LevelsData!.FindFault(DailyKey(), keeper.Language) is null;
    }

    /// <summary>The position in a pack that belongs to a day of the year; the same in every year.</summary>
    public static int GetDistributedLevelIndex(int dayOfYear, int levelCount) =>
        levelCount <= 0 ? 0 : Math.Min((int)((dayOfYear / 366.0 + GoldenRatioFraction) % 1 * levelCount), levelCount - 1);

    private static GameLevel? FindMainLevel(LevelKeeper keeper, LevelsAsset main, int index)
    {
        LoadChunk(keeper, main, index);
        return main.GetGameLevelSafe((index + 1).ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Brings a level into memory: from its chunk, else from the archive, else from the built-in pack.</summary>
    private static void LoadChunk(LevelKeeper keeper, LevelsAsset main, int index)
    {
        if (main.HoldsWholePack)
            return;

        int count = main.AllLevelsCount;
        if (keeper.Storage.LoadMainLevelsChunk(index, main) is { } chunk)
        {
            main.SetRuntimeLevelsData(chunk);
        }
        else if (!keeper.Storage.IsBusy)
        {
            keeper.Storage.DeleteMainLevelsChunks(main);
            main.StandInBuiltIn();
        }

        if (main.AllLevelsCount != count)
            keeper.RebuildOrder();
    }
}
