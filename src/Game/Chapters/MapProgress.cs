namespace Quorvanta.Game.Chapters;

/// <summary>
/// The player's progress as the map tells it. A season or chapter that has been reached stays locked until its unlock is recorded,
/// so that it can open in front of the player. Everything counts from 0.
/// </summary>
public static class MapProgress
{
    private static LevelsManager Levels => LevelsManager.Instance;

    private static int LastPlayableChapterIndex => Math.Max(Levels.GetAvailableMapsCount() - 1, 0);

    public static (int Chapter, int Season) GetCurrentChapterAndSeason() => Prefs.IsGameFinished()
        ? (LastPlayableChapterIndex, Levels.GetSeasonCountOfMap(LastPlayableChapterIndex) - 1)
        : (Levels.GetMapOfThisLevel(GameState.UnlockedLevel), Levels.GetSeasonOfThisLevel(GameState.UnlockedLevel));

    /// <summary>The chapter that the map opens on: the one before the player's while that has still to be unlocked.</summary>
    public static int GetShownChapter()
    {
        int chapter = GetCurrentChapterAndSeason().Chapter;
        return Prefs.IsThisChapterUnlocked(chapter) ? chapter : chapter - 1;
    }

    public static void RecordUnlock(int chapter, int season)
    {
        Prefs.SetChapterUnlock(chapter);
        Prefs.SetSeasonUnlock(chapter, season);
    }

    public static LevelStatus GetChapterStatus(int chapter) =>
        StatusOf(chapter, Levels.GetMapOfThisLevel(GameState.UnlockedLevel), Prefs.IsThisChapterUnlocked(chapter));

    public static LevelStatus GetSeasonStatus(int chapter, LevelStatus chapterStatus, int season)
    {
        if (chapterStatus != LevelStatus.InProgress)
            return chapterStatus;
        return Prefs.IsGameFinished()
            ? LevelStatus.Completed
            : StatusOf(season, Levels.GetSeasonOfThisLevel(GameState.UnlockedLevel), Prefs.IsThisSeasonUnlocked(chapter, season));
    }

    public static LevelStatus GetLevelStatus(int level) => StatusOf(level, GameState.UnlockedLevel, isUnlocked: true);

    private static LevelStatus StatusOf(int index, int reached, bool isUnlocked) =>
        index < reached ? LevelStatus.Completed : index == reached && isUnlocked ? LevelStatus.InProgress : LevelStatus.Locked;
}
