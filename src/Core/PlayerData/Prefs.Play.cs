/*
 * Keeps what play leaves behind: extra words and the counts towards their reward, the prize owed
 * for a level, hints, the order of the wheel and the monthly challenge. Values under an OwnKey
 * belong to an account, and the rule given with each key decides what TakeAlongFrom does with
 * them. Values under a bare name take no drawer, so accounts have them in common. Extra words are
 * stored twice, by level and for the whole language, and saving those of a level updates both.
 */
namespace Quorvanta.Core.PlayerData;

// What a level in play leaves behind: extra words, the order of the wheel, hints.
public static partial class Prefs
{
    /// <summary>
    /// The counts are added and leave the other account: 3 there and 4 here become 7 here, with
    /// nothing left behind to claim again.
    /// </summary>
    private static readonly OwnKey ExtraProgressKey = new("extra_progress_", Sum);
    private static readonly OwnKey TotalExtraAddedKey = new("total_extra_added_", Sum);
    /// <summary>
    /// A goal and not a possession, so the two are not added; the larger number is copied.
    /// </summary>
    private static readonly OwnKey ExtraTargetKey = new("extra_target_", Higher);
    private static readonly OwnKey ExtraWordsKey = new("extra_words_", WordsOfEachLevel);
    /// <summary>
    /// This mark and the number of its level have one rule, so they move as a pair or both stay.
    /// </summary>
    private static readonly OwnKey LevelRewardKey = new("is_Eligible_For_Level_Reward", WithLevelReward);
    private static readonly OwnKey LevelOfOwedRewardKey = new("level_of_owed_reward", WithLevelReward);
    /// <summary>
    /// No underscore at the end, so an account has one time for all languages. ForgetLevelInPlay
    /// has to compare languages for that reason.
    /// </summary>
    private static readonly OwnKey LevelTimeProgressKey = new("LevelTimeProgress", Stays);
    /// <summary>
    /// Begins like the lists of single levels, but the second 0 keeps it apart from level 0, whose
    /// key in "en" is extra_words_0_en.
    /// </summary>
    private static readonly OwnKey ChallengeExtraWordsKey = new("extra_words_0_0_", Stays);
    /// <summary>
    /// The record moves only where none is stored. If both accounts have one, each keeps its own,
    /// for nothing here merges them.
    /// </summary>
    private static readonly OwnKey ChallengeKey = new("MonthlyChallengeSaveDataV1", (name, _, here) => !Encrypted.HasKey(name + here));

    public static int ExtraProgress
    {
        get => Encrypted.GetInt(ExtraProgressKey);
        set => Encrypted.SetInt(ExtraProgressKey, value);
    }

    public static int TotalExtraAdded
    {
        get => Encrypted.GetInt(TotalExtraAddedKey);
        set => Encrypted.SetInt(TotalExtraAddedKey, value);
    }

    public static int ExtraTarget
    {
        get => Encrypted.GetInt(ExtraTargetKey, 5);
        set => Encrypted.SetInt(ExtraTargetKey, value);
    }

    /// <summary>The number of the level whose prize is owed, in whichever language. 0 in older versions' data.</summary>
    public static int LevelOfOwedReward
    {
        get => Encrypted.GetInt(LevelOfOwedRewardKey);
        set => Encrypted.SetInt(LevelOfOwedRewardKey, value);
    }

    public static bool IsEligibleForLevelReward
    {
        get => Encrypted.GetBool(LevelRewardKey);
        set => Encrypted.SetBool(LevelRewardKey, value);
    }

    public static int HighestReportedProgressionMilestone
    {
        // Stored as given, even if lower than before; the caller has to compare first.
        get => Encrypted.GetInt("highest_reported_progression_milestone");
        set => Encrypted.SetInt("highest_reported_progression_milestone", value);
    }

    public static float LevelTimeProgress
    {
        get => Encrypted.GetFloat(LevelTimeProgressKey);
        set => Encrypted.SetFloat(LevelTimeProgressKey, value);
    }

    public static bool CompletedLevel
    {
        get => Plain.GetBool("CompletedLevel");
        set => Plain.SetBool("CompletedLevel", value);
    }

    public static int HintsUsed
    {
        get => Encrypted.GetInt("HintClicked");
        set => Encrypted.SetInt("HintClicked", value);
    }

    public static int FreeRewardHint
    {
        get => Encrypted.GetInt("FreeRewardHint", 3);
        set => Encrypted.SetInt("FreeRewardHint", value);
    }

    public static string LastTimeUseRvHint
    {
        // A date as text. The default is a day long past, so a reader gets a date even if no such
        // hint was ever used.
        get => Encrypted.GetString("LastTimeUseRewardVideoHint", "2020/1/1");
        set => Encrypted.SetString("LastTimeUseRewardVideoHint", value);
    }

    public static int NumberOfRvHintsUsedToday
    {
        // Not set back here when the day changes; the caller does that by way of
        // LastTimeUseRvHint.
        get => Encrypted.GetInt("NumberOfRvHintsUsedToday");
        set => Encrypted.SetInt("NumberOfRvHintsUsedToday", value);
    }

    public static int LastLevelUseRvHint
    {
        get => Encrypted.GetInt("LastLevelUseRvHint");
        set => Encrypted.SetInt("LastLevelUseRvHint", value);
    }

    public static bool IsPlayedGame() => Encrypted.GetBool("played_game");

    public static void SetPlayedGame() => Encrypted.SetBool("played_game", true);

    /// <summary>
    /// The indexes are one text with '|' between them, such as 2|0|1, so the separator must be the
    /// same in reading and writing.
    /// </summary>
    public static IEnumerable<int> GetPanWordIndexes(int level) => Plain.GetString(PanWordIndexesKey(level)).BuildListFromString<int>('|');

    public static void SetPanWordIndexes(int level, IEnumerable<int> indexes) =>
        Plain.SetString(PanWordIndexesKey(level), indexes.BuildStringFromCollection('|'));

    /// <summary>
    /// "dc" takes the place of the level number. The date is no part of the key, so the order for a
    /// new challenge replaces the last one.
    /// </summary>
    public static IEnumerable<int> GetChallengePanWordIndexes() => Plain.GetString(PanWordIndexesKey("dc")).BuildListFromString<int>('|');

    public static void SetChallengePanWordIndexes(IEnumerable<int> indexes) =>
        Plain.SetString(PanWordIndexesKey("dc"), indexes.BuildStringFromCollection('|'));

    /// <summary>Every extra word ever found in the language.</summary>
    public static string[] GetExtraWords(string language) => Encrypted.GetStringArray(ExtraWordsKey.Of(language));

    /// <summary>
    /// Replaces the whole list. To add the words of a level, use the overload with a level, which
    /// joins them.
    /// </summary>
    public static void SetExtraWords(IReadOnlyList<string> words, string language) =>
        Encrypted.SetStringArray(ExtraWordsKey.Of(language), words);

    public static string[] GetExtraWords(string language, int level) => Encrypted.GetStringArray(ExtraWordsKey.Of($"{level}_{language}"));

    public static void SetExtraWords(IReadOnlyList<string> words, string language, int level)
    {
        Encrypted.SetStringArray(ExtraWordsKey.Of($"{level}_{language}"), words);
        // The language's list only grows here: a, b joined with b, c gives a, b, c. A word dropped
        // from the level's list therefore remains in this one.
        SetExtraWords([.. GetExtraWords(language).Union(words)], language);
    }

    public static string[] GetExtraWordsOfDailyChallenge(string date) =>
        Encrypted.GetStringArray(ChallengeExtraWordsKey.Of($"{date}_{CurrentLanguage}"));

    /// <summary>
    /// These words go into the list of that date alone, not into the language's list.
    /// </summary>
    public static void SetExtraWordsOfDailyChallenge(string date, IReadOnlyList<string> words) =>
        Encrypted.SetStringArray(ChallengeExtraWordsKey.Of($"{date}_{CurrentLanguage}"), words);

    /// <summary>The challenge's record, as JSON.</summary>
    public static string MonthlyChallengeSaveData
    {
        get => Encrypted.GetString(ChallengeKey);
        set => Encrypted.SetString(ChallengeKey, value);
    }

    /// <summary>The last record that could not be parsed, kept so that it can still be rescued.</summary>
    public static string UnreadableMonthlyChallengeSaveData
    {
        get => Encrypted.GetString(ChallengeKey.Of("_unreadable"));
        set => Encrypted.SetString(ChallengeKey.Of("_unreadable"), value);
    }

    /// <summary>A month that has left <see cref="MonthlyChallengeSaveData"/>, as JSON.</summary>
    public static string GetPastChallengeMonth(string month) => Encrypted.GetString(ChallengeKey.Of($"_{month}"));

    /// <summary>
    /// The month follows the record's own name, so each month has a separate key and can be read
    /// without parsing the others.
    /// </summary>
    public static void SetPastChallengeMonth(string month, string value) =>
        Encrypted.SetString(ChallengeKey.Of($"_{month}"), value);

    /// <summary>
    /// Takes an object because the slot is either a level number or the text "dc".
    /// </summary>
    private static string PanWordIndexesKey(object level) => PerLanguage($"pan_word_indexes_v2_{level}");

    /// <summary>
    /// Looks at the mark whichever of the two keys is asking, hence LevelRewardKey.Name and not the
    /// name passed in. It works because TakeAlongFrom asks all keys before it moves any; otherwise
    /// the second would find the mark gone.
    /// </summary>
    private static bool WithLevelReward(string name, string there, string here) => Encrypted.GetBool(LevelRewardKey.Name + there);

    /// <summary>The lists of the language and of each level. The account left keeps its own as well.</summary>
    private static bool WordsOfEachLevel(string name, string there, string here)
    {
        // The language's own list has no number in its key, so it is done apart from the loop.
        Unite(name);
        // Goes down from the level unlocked in the account shown: with 2 it unites levels 2, 1 and
        // 0. The key is built as in GetExtraWords, with the language already at the front of both
        // places.
        for (int level = Encrypted.GetInt(UnlockedLevelKey.Name + here); level >= 0; level--)
            Unite($"{name}{level}_");
        // The words are copied by now. True would move the other account's list over the joined
        // one.
        return false;

        void Unite(string list)
        {
            // Words from here come first and duplicates are dropped. An empty list there causes no
            // write.
            if (Encrypted.GetStringArray(list + there) is { Length: > 0 } words)
                Encrypted.SetStringArray(list + here, [.. Encrypted.GetStringArray(list + here).Union(words)]);
        }
    }
}
