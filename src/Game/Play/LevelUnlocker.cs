/*
 * Advances the current level and, if the finished one was the player's newest, records the new
 * depth, the owed rewards and the analytics milestones. Replaying an older level only moves the
 * current and last played level.
 */
namespace Quorvanta.Game.Play;

/// <summary>What finishing the current main level opens up.</summary>
public static class LevelUnlocker
{
    private const int ProgressionMilestoneInterval = 500;

    /// <summary>Moves the current level on; after the very last one it stands one past the end.</summary>
    public static void CheckUnlock()
    {
        // This and the next value are read before the level moves, since the season check and the
        // choice of branch concern the finished level.
        int completed = GameState.CurrentLevel;
        bool wasNewest = Prefs.IsPlayerLastLevel();
        if (wasNewest && IsLastLevelOfSeason(completed))
            Prefs.ShouldHaveSeasonReward = true;
        if (completed <= LevelsManager.Instance.GetLastLevelNumber())
            GameState.CurrentLevel++;

        if (wasNewest)
            UnlockNextLevel();
        else
            Prefs.LastPlayedLevel = completed + 1;
    }

    private static bool IsLastLevelOfSeason(int level)
    {
        LevelsManager levels = LevelsManager.Instance;
        // A season ends where the next level starts a new season or a new map, or where no level
        // follows.
        return levels.GetSeasonOfThisLevel(level + 1) == levels.GetSeasonOfThisLevel(level) + 1
            || levels.GetMapOfThisLevel(level + 1) == levels.GetMapOfThisLevel(level) + 1
            || level == levels.GetLastLevelNumber();
    }

    private static void UnlockNextLevel()
    {
        int reached = GameState.CurrentLevel;
        // Read before UnlockedLevel is written, so the comparison below uses the depth from before
        // this unlock.
        int deepestBefore = Prefs.MaxUnlockedLevel;
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = reached;
        Prefs.UnlockedMap = GameState.CurrentMap;
        Prefs.UnlockedSeason = GameState.CurrentSeason;
        Prefs.IsEligibleForLevelReward = true;
        Prefs.LevelOfOwedReward = reached;

        ProgressionLevel level = LanguageHandler.GetAnalyticsMainLevel(reached);
        if (reached switch { 10 => "early_depth", 40 => "mid_depth", 100 => "core_depth", _ => null } is { } milestone)
            ProductAnalytics.TrackProgressionUnlocked(level, milestone);

        bool isNewDepth = deepestBefore < reached && Prefs.HighestReportedProgressionMilestone < reached;
        // The milestone is noted only if the tracking call returns true. Reaching 500 from 499
        // qualifies; reaching it with an earlier depth of 700 doesn't.
        if (isNewDepth && reached % ProgressionMilestoneInterval == 0
            && ProductAnalytics.TrackProgressionMilestoneReached(level, ProgressionMilestoneInterval))
            Prefs.HighestReportedProgressionMilestone = reached;
    }
}
