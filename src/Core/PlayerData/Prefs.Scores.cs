using R3;

namespace Quorvanta.Core.PlayerData;

// Scores, the weekly competition and the cached leaderboard pages.
public static partial class Prefs
{
    public static int TotalScoreOfCurrentLanguages
    {
        get => Encrypted.GetInt(Own(Moved("TotalScore")));
        set => Encrypted.SetInt(OwnPerLanguage("TotalScore"), value);
    }

    public static int TotalScoreOfAllLanguages => Languages.Sum(GetTotalScore);

    public static int LastLevelScore
    {
        get => Encrypted.GetInt(Own(Moved("LastLevelScore")));
        set => Encrypted.SetInt(OwnPerLanguage("LastLevelScore"), value);
    }

    public static string LastLevelScoreDetails
    {
        get => Encrypted.GetString(Own(Moved("LastLevelScoreDetails")), new LevelScoreDetails().ToJson());
        set => Encrypted.SetString(OwnPerLanguage("LastLevelScoreDetails"), value);
    }

    public static int DailyChallengeScore
    {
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
        get => Encrypted.GetString(Own("WeeklyTotalScore"));
        set => Encrypted.SetString(Own("WeeklyTotalScore"), value);
    }

    /// <summary>By which the service knows the entries of older versions in the list above. Newer ones each name their run.</summary>
    public static string WeeklyTallyId => Encrypted.GetString(Own("WeeklyTallyId"));

    public static int WeeklyLeaderboardProtocolVersion
    {
        get => Encrypted.GetInt("WeeklyLeaderboardProtocolVersion", 1);
        set => Encrypted.SetInt("WeeklyLeaderboardProtocolVersion", value);
    }

    public static int WeeklyLegacyServerScore
    {
        get => Encrypted.GetInt(Own("WeeklyLegacyServerScore"));
        set => Encrypted.SetInt(Own("WeeklyLegacyServerScore"), value);
    }

    public static int WeeklyLegacyLocalScore
    {
        get => Encrypted.GetInt(Own("WeeklyLegacyLocalScore"));
        set => Encrypted.SetInt(Own("WeeklyLegacyLocalScore"), value);
    }

    public static int WeeklyLegacyLocalScoreCheckpoint
    {
        get => Encrypted.GetInt(Own("WeeklyLegacyLocalScoreCheckpoint"));
        set => Encrypted.SetInt(Own("WeeklyLegacyLocalScoreCheckpoint"), value);
    }

    public static bool WeeklyLegacyLocalScoreInitialized
    {
        get => Encrypted.GetBool(Own("WeeklyLegacyLocalScoreInitialized"));
        set => Encrypted.SetBool(Own("WeeklyLegacyLocalScoreInitialized"), value);
    }

    public static ReadOnlyReactiveProperty<int> WeeklyChallengeRewardProperty => Shared.WeeklyChallengeReward;

    public static int WeeklyChallengeReward
    {
        get => Shared.WeeklyChallengeReward.Value;
        set
        {
            if (value == WeeklyChallengeReward)
                return;

            Encrypted.SetInt(Own(WeeklyChallengeRewardKey), value);
            Shared.WeeklyChallengeReward.Value = value;
        }
    }

    public static int GetTotalScore(string language)
    {
        Moved("TotalScore");
        return Encrypted.GetInt(Own($"TotalScore_{language}"));
    }

    public static void SetTotalScore(string language, int score) => Encrypted.SetInt(Own($"TotalScore_{language}"), score);

    public static string GetLeaderBoardKey(LeaderboardPageType page) =>
        (page == LeaderboardPageType.DailyChallenge ? PerLanguage(page.ToString()) : page.ToString()) + "LeaderBoard";

    public static string GetCachedLeaderBoard(LeaderboardPageType page) => Encrypted.GetString(GetLeaderBoardKey(page) + "CacheV2");

    public static void CacheLeaderBoard(LeaderboardPageType page, string json) =>
        Encrypted.SetString(GetLeaderBoardKey(page) + "CacheV2", json);
}
