/*
 * Stores the scores by language and account, the figures of the weekly competition and the
 * leaderboard pages as JSON. Most keys are OwnKeys, whose rules decide what comes along from
 * another account; the scores of the daily challenge are not among them. The weekly reward lives
 * both in the store and in a reactive property that others can watch, so a change has to reach
 * both. Its setter does so, and TakeAlongFrom reloads the property after moving the stored number.
 */
using R3;

namespace Quorvanta.Core.PlayerData;

// Scores, the weekly competition and the cached leaderboard pages.
public static partial class Prefs
{
    private static readonly OwnKey TotalScoreKey = new("TotalScore_", Stays);
    /// <summary>
    /// Shares WithLevelInPlay with the letters of the level, so points never arrive without the
    /// level they were earned in.
    /// </summary>
    private static readonly OwnKey LastLevelScoreKey = new("LastLevelScore_", WithLevelInPlay);
    private static readonly OwnKey LastLevelScoreDetailsKey = new("LastLevelScoreDetails_", WithLevelInPlay);
    /// <summary>
    /// If the other account has a list, JoinWeeklyScores gets the one here first and that one
    /// second, and the result replaces both. An empty list there changes nothing.
    /// </summary>
    private static readonly OwnKey WeeklyTotalScoreKey = new("WeeklyTotalScore", Joined(ScoreHandler.JoinWeeklyScores));
    /// <summary>
    /// The id and the legacy figures below stay with their account, although the list of weekly
    /// scores is united.
    /// </summary>
    private static readonly OwnKey WeeklyTallyIdKey = new("WeeklyTallyId", Stays);
    private static readonly OwnKey WeeklyLegacyServerScoreKey = new("WeeklyLegacyServerScore", Stays);
    private static readonly OwnKey WeeklyLegacyLocalScoreKey = new("WeeklyLegacyLocalScore", Stays);
    private static readonly OwnKey WeeklyLegacyCheckpointKey = new("WeeklyLegacyLocalScoreCheckpoint", Stays);
    private static readonly OwnKey WeeklyLegacyInitializedKey = new("WeeklyLegacyLocalScoreInitialized", Stays);
    /// <summary>
    /// Added up and moved, so that a reward cannot be claimed in both accounts.
    /// </summary>
    private static readonly OwnKey WeeklyChallengeRewardKey = new("WeeklyChallengeReward", Sum);

    public static int TotalScoreOfCurrentLanguages
    {
        get => Encrypted.GetInt(Moved(TotalScoreKey));
        set => Encrypted.SetInt(TotalScoreKey, value);
    }

    /// <summary>
    /// Goes through GetTotalScore for each of Languages. LINQ's Sum throws an OverflowException if
    /// the total exceeds an int.
    /// </summary>
    public static int TotalScoreOfAllLanguages => Languages.Sum(GetTotalScore);

    public static int LastLevelScore
    {
        get => Encrypted.GetInt(Moved(LastLevelScoreKey));
        set => Encrypted.SetInt(LastLevelScoreKey, value);
    }

    public static string LastLevelScoreDetails
    {
        // The default is the JSON of empty details, so a reader can parse the answer even before a
        // level was scored.
        get => Encrypted.GetString(Moved(LastLevelScoreDetailsKey), new LevelScoreDetails().ToJson());
        set => Encrypted.SetString(LastLevelScoreDetailsKey, value);
    }

    public static int DailyChallengeScore
    {
        // Built from a bare name and not from an OwnKey, so TakeAlongFrom does not ask about it.
        get => Encrypted.GetInt(Moved("DailyChallengeHighScore"));
        set => Encrypted.SetInt(PerLanguage("DailyChallengeHighScore"), value);
    }

    public static int LastPlayedDailyChallengeMaxScore
    {
        get => Encrypted.GetInt(PerLanguage("LastPlayedDailyChallengeMaxScore"));
        set => Encrypted.SetInt(PerLanguage("LastPlayedDailyChallengeMaxScore"), value);
    }

    public static string WeeklyTotalScoreOfAllLanguages
    {
        get => Encrypted.GetString(WeeklyTotalScoreKey);
        set => Encrypted.SetString(WeeklyTotalScoreKey, value);
    }

    /// <summary>By which the service knows the entries of older versions in the list above. Newer ones each name their run.</summary>
    public static string WeeklyTallyId => Encrypted.GetString(WeeklyTallyIdKey);

    public static int WeeklyLeaderboardProtocolVersion
    {
        // Version 1 holds until another one is stored.
        get => Encrypted.GetInt("WeeklyLeaderboardProtocolVersion", 1);
        set => Encrypted.SetInt("WeeklyLeaderboardProtocolVersion", value);
    }

    public static int WeeklyLegacyServerScore
    {
        get => Encrypted.GetInt(WeeklyLegacyServerScoreKey);
        set => Encrypted.SetInt(WeeklyLegacyServerScoreKey, value);
    }

    public static int WeeklyLegacyLocalScore
    {
        get => Encrypted.GetInt(WeeklyLegacyLocalScoreKey);
        set => Encrypted.SetInt(WeeklyLegacyLocalScoreKey, value);
    }

    public static int WeeklyLegacyLocalScoreCheckpoint
    {
        get => Encrypted.GetInt(WeeklyLegacyCheckpointKey);
        set => Encrypted.SetInt(WeeklyLegacyCheckpointKey, value);
    }

    public static bool WeeklyLegacyLocalScoreInitialized
    {
        get => Encrypted.GetBool(WeeklyLegacyInitializedKey);
        set => Encrypted.SetBool(WeeklyLegacyInitializedKey, value);
    }

    /// <summary>
    /// A read-only view for those who want to follow changes. Writing goes through
    /// WeeklyChallengeReward, which also stores the number.
    /// </summary>
    public static ReadOnlyReactiveProperty<int> WeeklyChallengeRewardProperty => Shared.WeeklyChallengeReward;

    public static int WeeklyChallengeReward
    {
        // Read from memory, not from the store, so a direct write to the key is not seen until the
        // property is set too.
        get => Shared.WeeklyChallengeReward.Value;
        set
        {
            // An equal value causes neither a write nor a notice to subscribers.
            if (value == WeeklyChallengeReward)
                return;

            // Stored before the property changes, because subscribers run during that assignment
            // and may already read the key.
            Encrypted.SetInt(WeeklyChallengeRewardKey, value);
            Shared.WeeklyChallengeReward.Value = value;
        }
    }

    public static int GetTotalScore(string language)
    {
        // The result is not used: the call is made for its effect alone, before the total is read.
        Moved("TotalScore");
        return Encrypted.GetInt(TotalScoreKey.Of(language));
    }

    public static void SetTotalScore(string language, int score) => Encrypted.SetInt(TotalScoreKey.Of(language), score);

    /// <summary>
    /// Only the daily challenge has a page per language; the others have one each. The name of the
    /// enum member is part of the stored key, so renaming a member would lose its cached page.
    /// </summary>
    public static string GetLeaderBoardKey(LeaderboardPageType page) =>
        (page == LeaderboardPageType.DailyChallenge ? PerLanguage(page.ToString()) : page.ToString()) + "LeaderBoard";

    public static string GetCachedLeaderBoard(LeaderboardPageType page) => Encrypted.GetString(GetLeaderBoardKey(page) + "CacheV2");

    /// <summary>
    /// The ending must match the one in GetCachedLeaderBoard, or the page saved is not found again.
    /// </summary>
    public static void CacheLeaderBoard(LeaderboardPageType page, string json) =>
        Encrypted.SetString(GetLeaderBoardKey(page) + "CacheV2", json);
}
