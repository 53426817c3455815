/*
 * Keeps the player's place in the main levels, for each language and each account. An OwnKey turns
 * into a stored key by itself, adding CurrentLanguage and the drawer of the account shown, so the
 * properties speak of the current language while methods that take a language go through Of. The
 * map and season follow from the unlocked level once the packs are loaded. A level begun is kept
 * as JSON beside its points and time, and these are forgotten together.
 */
namespace Quorvanta.Core.PlayerData;

// Where the player stands in each language. Levels, maps and seasons count from 0.
public static partial class Prefs
{
    /// <summary>
    /// The underscore at the end makes the key one per language, both when it turns into a string
    /// and when TakeAlongFrom asks it. With language "en" it is unlocked_level_en, and with a
    /// drawer "x" it is unlocked_level_en@x.
    /// </summary>
    private static readonly OwnKey UnlockedLevelKey = new("unlocked_level_", Stays);
    private static readonly OwnKey LastPlayedLevelKey = new("lastPlayedLevel_", Stays);
    private static readonly OwnKey PendingMainLevelKey = new("pendingMainLevel_", Stays);
    private static readonly OwnKey UnlockedMapKey = new("unlocked_Map_", Stays);
    private static readonly OwnKey UnlockedSeasonKey = new("unlocked_Season_", Stays);
    private static readonly OwnKey UnlockAnimationKey = new("UnLockAnimation_", Stays);
    /// <summary>
    /// Only a true mark moves, so a false one in the account left cannot wipe out a prize owed
    /// here.
    /// </summary>
    private static readonly OwnKey SeasonRewardKey = new("ShouldHaveSeasonReward_", MovesIfTrue);
    private static readonly OwnKey OlderLevelProgressKey = new("level_progress_", Stays);
    /// <summary>
    /// Has the same rule as the two keys of the last level's score, so that letters and points come
    /// together or not at all.
    /// </summary>
    private static readonly OwnKey LevelProgressKey = new("LevelProgressToJson_", WithLevelInPlay);

    public static int UnlockedLevel
    {
        get => GetMainLevel(CurrentLanguage);
        set
        {
            Encrypted.SetInt(UnlockedLevelKey, value);
            // The maximum only rises: after 12 in one language, storing 5 in another leaves it at
            // 12.
            if (value > MaxUnlockedLevel)
                MaxUnlockedLevel = value;
        }
    }

    /// <summary>Over all languages.</summary>
    public static int MaxUnlockedLevel
    {
        // A bare name without language or drawer, so there is one value for all accounts.
        get => Encrypted.GetInt("max_unlocked_level");
        set => Encrypted.SetInt("max_unlocked_level", value);
    }

    public static int LastPlayedLevel
    {
        // Until a level has been played in this language, the unlocked one stands in for it.
        get => Encrypted.GetInt(Moved(LastPlayedLevelKey), UnlockedLevel);
        set => Encrypted.SetInt(LastPlayedLevelKey, value);
    }

    /// <summary>A level that was asked for before its pack had arrived; -1 when there is none.</summary>
    public static int PendingMainLevel
    {
        get => Encrypted.GetInt(PendingMainLevelKey, -1);
        set
        {
            // A negative value removes the key, and the getter then answers -1 by its default.
            if (value < 0)
                Encrypted.DeleteKey(PendingMainLevelKey);
            else
                Encrypted.SetInt(PendingMainLevelKey, value);
        }
    }

    public static int UnlockedMap
    {
        get => Encrypted.GetInt(UnlockedMapKey);
        set => Encrypted.SetInt(UnlockedMapKey, value);
    }

    public static int UnlockedSeason
    {
        get => Encrypted.GetInt(UnlockedSeasonKey);
        set => Encrypted.SetInt(UnlockedSeasonKey, value);
    }

    /// <summary>Per language, like the progress from which the prize and the unlock are worked out.</summary>
    public static bool ShouldHaveSeasonReward
    {
        get => Encrypted.GetBool(Moved(SeasonRewardKey));
        set => Encrypted.SetBool(Moved(SeasonRewardKey), value);
    }

    public static string[] LevelProgress
    {
        get => Encrypted.GetStringArray(Moved(OlderLevelProgressKey));
        set => Encrypted.SetStringArray(OlderLevelProgressKey, value);
    }

    /// <summary>
    /// Asks whether the key exists, not what it holds. WithLevelInPlay makes the same test, so a
    /// stored text blocks the one from another account.
    /// </summary>
    public static bool HasLevelProgress => Encrypted.HasKey(LevelProgressKey);

    public static string LevelProgressToJson
    {
        // With nothing stored, a fresh record is made but not saved. Its Level is one more than
        // the unlocked level, so 0 gives 1.
        get => HasLevelProgress
            ? Encrypted.GetString(LevelProgressKey)
            : new LevelProgress { Level = UnlockedLevel + 1 }.ToJson();
        set => Encrypted.SetString(LevelProgressKey, value);
    }

    /// <summary>
    /// Removes the letters only. The score, its details and the time stay until ForgetLevelInPlay.
    /// </summary>
    public static void ClearLevelProgress() => Encrypted.DeleteKey(LevelProgressKey);

    /// <summary>The level in play is the newest one.</summary>
    public static bool IsPlayerLastLevel() => GameState.CurrentLevel == UnlockedLevel;

    /// <summary>
    /// Strictly less: with a last level of 99, an unlocked 99 is still to be played and 100 means
    /// finished.
    /// </summary>
    public static bool IsGameFinished() => LevelsManager.Instance.GetLastLevelNumber() < UnlockedLevel;

    /// <summary>Stores the map and season of the unlocked level, provided that the loaded packs have that level.</summary>
    public static void Load_Level_Season_Map()
    {
        LevelsManager levels = LevelsManager.Instance;
        // The order matters: IsGameFinished asks the packs for their last level, so it comes after
        // the check that they are ready. On return the stored map and season stay as they were.
        if (!levels.MainLevelsReady || UnlockedLevel < 0 || IsGameFinished())
            return;

        UnlockedSeason = levels.GetSeasonOfThisLevel(UnlockedLevel);
        UnlockedMap = levels.GetMapOfThisLevel(UnlockedLevel);
    }

    public static int GetMainLevel(string language) => Encrypted.GetInt(UnlockedLevelKey.Of(language));

    /// <summary>Takes one level for each language, in the order of <see cref="Languages"/>.</summary>
    public static void SetLevelsBaseOnLanguage(IReadOnlyList<int> levels)
    {
        // A list shorter than Languages leaves the remaining languages untouched; entries beyond
        // it are logged and skipped.
        for (int i = 0; i < levels.Count; i++)
        {
            if (i >= Languages.Count)
            {
                MyDebug.LogWarning($"GetLanguageByIndex returned null or empty. index: {i}, levels.Count: {levels.Count}");
                continue;
            }

            // Written straight to the keys and not through the UnlockedLevel setter, which knows
            // only the current language, so MaxUnlockedLevel is not changed here.
            Encrypted.SetInt(UnlockedLevelKey.Of(Languages[i]), levels[i]);
            Encrypted.SetInt(LastPlayedLevelKey.Of(Languages[i]), levels[i]);
        }
    }

    /// <summary>The letters, points and time of the level that was begun last.</summary>
    public static void ForgetLevelInPlay(string language)
    {
        // Of is used because the language may not be the current one, which is what the keys would
        // add by themselves.
        Array.ForEach([LevelProgressKey, LastLevelScoreKey, LastLevelScoreDetailsKey], key => Encrypted.DeleteKey(key.Of(language)));
        // The time is stored once per account, without a language, so it is cleared only if the
        // level forgotten is in the language being played.
        if (language == CurrentLanguage)
            LevelTimeProgress = 0;
    }

    /// <summary>
    /// Takes the higher of the last played and the pending level, but none beyond the unlocked one:
    /// 7, 9 and 8 give 8, and 3, -1 and 8 give 3. The inner Math.Max keeps the upper bound from
    /// falling below 0, for which Math.Clamp would throw.
    /// </summary>
    public static int ResolveStartupRequestedMainLevel(int lastPlayedLevel, int pendingMainLevel, int unlockedLevel) =>
        Math.Clamp(Math.Max(lastPlayedLevel, pendingMainLevel), 0, Math.Max(unlockedLevel, 0));

    public static int GetStartupRequestedMainLevel() => ResolveStartupRequestedMainLevel(LastPlayedLevel, PendingMainLevel, UnlockedLevel);

    public static void PreservePendingMainLevel(int requestedLevel)
    {
        // A request can only raise the pending level: with 4 pending, 6 replaces it and 2 does
        // not. Negative requests are ignored, since the setter would take them as an order to
        // delete.
        if (requestedLevel >= 0 && PendingMainLevel < requestedLevel)
            PendingMainLevel = requestedLevel;
    }

    /// <summary>Older games kept one list for all languages. It is not read: nobody knows whose it was.</summary>
    public static string GetLatestLevelsInformation(string language) =>
        Encrypted.GetString($"latestLevelsInformation_{language}", DefaultData.GetDefaultLevelsInformation());

    public static void SetLatestLevelsInformation(string language, string list) =>
        Encrypted.SetString($"latestLevelsInformation_{language}", list);

    public static int GetLevelVersion(string name) => Encrypted.GetInt($"{name}_Version");

    public static void SetLevelVersion(string name, int version) => Encrypted.SetInt($"{name}_Version", version);

    /// <summary>
    /// Map 0 is open without any mark. For map 2 in "en" the key is UnLockAnimation_2_en, before
    /// the drawer.
    /// </summary>
    public static bool IsThisChapterUnlocked(int mapNumber) =>
        mapNumber == 0 || Encrypted.GetBool(UnlockAnimationKey.Of($"{mapNumber}_{CurrentLanguage}"));

    public static void SetChapterUnlock(int mapNumber, string? language = null) =>
        Encrypted.SetBool(UnlockAnimationKey.Of($"{mapNumber}_{language ?? CurrentLanguage}"), true);

    /// <summary>
    /// Shares its prefix with the marks of the maps; the second number tells them apart, as in
    /// UnLockAnimation_2_1_en.
    /// </summary>
    public static bool IsThisSeasonUnlocked(int mapNumber, int seasonNumber) =>
        Encrypted.GetBool(UnlockAnimationKey.Of($"{mapNumber}_{seasonNumber}_{CurrentLanguage}"));

    public static void SetSeasonUnlock(int mapNumber, int seasonNumber, string? language = null) =>
        Encrypted.SetBool(UnlockAnimationKey.Of($"{mapNumber}_{seasonNumber}_{language ?? CurrentLanguage}"), true);

    /// <summary>Letters and points of a level begun: they come where none was, if the account shown is at the same level.</summary>
    private static bool WithLevelInPlay(string name, string there, string here) =>
        !Encrypted.HasKey(LevelProgressKey.Name + here)
        && Encrypted.GetInt(UnlockedLevelKey.Name + there) == Encrypted.GetInt(UnlockedLevelKey.Name + here);
}
