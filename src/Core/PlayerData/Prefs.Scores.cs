using R3;

namespace Quorvanta.Core.PlayerData;

// Scores, the weekly competition and the cached leaderboard pages.
public static partial class Prefs
{
    public static int TotalScoreOfCurrentLanguages
    {
        get => Encrypted.GetInt(MovedInt("TotalScore"));
        set => Encrypted.SetInt(PerLanguage("TotalScore"), value);
    }

    public static int TotalScoreOfAllLanguages => Languages.Sum(GetTotalScore);

    public static int LastLevelScore
    {
        get => Encrypted.GetInt(MovedInt("LastLevelScore"));
        set => Encrypted.SetInt(PerLanguage("LastLevelScore"), value);
    }

    public static string LastLevelScoreDetails
    {
        get => Encrypted.GetString(MovedString("LastLevelScoreDetails"), new LevelScoreDetails().ToJson());
        set => Encrypted.SetString(PerLanguage("LastLevelScoreDetails"), value);
    }

    public static int DailyChallengeScore
    {
        get => Encrypted.GetInt(MovedInt("DailyChallengeHighScore"));
        set => Encrypted.SetInt(PerLanguage("DailyChallengeHighScore"), value);
    }

    public static int LastPlayedDailyChallengeMaxScore
    {
        get => Encrypted.GetInt(PerLanguage("LastPlayedDailyChallengeMaxScore"));
        set => Encrypted.SetInt(PerLanguage("LastPlayedDailyChallengeMaxScore"), value);
    }

    public static string WeeklyTotalScoreOfAllLanguages
    {
        get => Encrypted.GetString("WeeklyTotalScore");
        set => Encrypted.SetString("WeeklyTotalScore", value);
    }

    /// <summary>Names the list above to the service, which adds up the lists that an account's installations keep in a week.</summary>
    public static string WeeklyTallyId
    {
        get => Encrypted.GetString("WeeklyTallyId");
        set => Encrypted.SetString("WeeklyTallyId", value);
    }

    public static int WeeklyLeaderboardProtocolVersion
    {
        get => Encrypted.GetInt("WeeklyLeaderboardProtocolVersion", 1);
        set => Encrypted.SetInt("WeeklyLeaderboardProtocolVersion", value);
    }

    public static int WeeklyLegacyServerScore
    {
        get => Encrypted.GetInt("WeeklyLegacyServerScore");
        set => Encrypted.SetInt("WeeklyLegacyServerScore", value);
    }

    public static int WeeklyLegacyLocalScore
    {
        get => Encrypted.GetInt("WeeklyLegacyLocalScore");
        set => Encrypted.SetInt("WeeklyLegacyLocalScore", value);
    }

    public static int WeeklyLegacyLocalScoreCheckpoint
    {
        get => Encrypted.GetInt("WeeklyLegacyLocalScoreCheckpoint");
        set => Encrypted.SetInt("WeeklyLegacyLocalScoreCheckpoint", value);
    }

    public static bool WeeklyLegacyLocalScoreInitialized
    {
        get => Encrypted.GetBool("WeeklyLegacyLocalScoreInitialized");
        set => Encrypted.SetBool("WeeklyLegacyLocalScoreInitialized", value);
    }

    public static ReadOnlyReactiveProperty<int> WeeklyChallengeRewardProperty => Shared.WeeklyChallengeReward;

    public static int WeeklyChallengeReward
    {
        get => Shared.WeeklyChallengeReward.Value;
        set
        {
            if (value == WeeklyChallengeReward)
                return;

            Encrypted.SetInt(WeeklyChallengeRewardKey, value);
            Shared.WeeklyChallengeReward.Value = value;
        }
    }

    public static int GetTotalScore(string language)
    {
        MovedInt("TotalScore");
        return Encrypted.GetInt($"TotalScore_{language}");
    }

    public static void SetTotalScore(string language, int score) => Encrypted.SetInt($"TotalScore_{language}", score);

    public static string GetLeaderBoardKey(LeaderboardPageType page) =>
        (page == LeaderboardPageType.DailyChallenge ? PerLanguage(page.ToString()) : page.ToString()) + "LeaderBoard";

    public static string GetCachedLeaderBoard(LeaderboardPageType page) => Encrypted.GetString(GetLeaderBoardKey(page) + "CacheV2");

    public static void CacheLeaderBoard(LeaderboardPageType page, string json) =>
        Encrypted.SetString(GetLeaderBoardKey(page) + "CacheV2", json);
}
