using System.Text.Json;

namespace Quorvanta.Core.Scores;

// The weekly score is kept in two ways side by side, since a server may speak either: a dated list (protocol 2), and a
// running total that is squared with the server's (protocol 1).
public static partial class ScoreHandler
{
    public const int WeeklyLeaderboardProtocolVersion = 2;

    public static void SetTotalWeekScore(int totalScore)
    {
        if (!RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled)
            return;

        Prefs.WeeklyLegacyLocalScore = ClampWeeklyScore((long)GetLegacyLocalWeeklyTotalScore() + totalScore);
        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Utc);
        long week = LeaderboardCache.GetWeekStartUtc(now).Ticks;
        var entry = new WeeklyScoreModel { ClaimDateTime = now, Score = totalScore, WeekStartUtcTicks = week };
        List<WeeklyScoreModel> earlier = GetWeeklyScoreList();

        // A list that starts from nothing, in a new week or after a switch of accounts, comes on top of what the account has.
        if (!earlier.Exists(won => won.IsForWeek(now)))
            Prefs.WeeklyTallyId = Guid.NewGuid().ToString("N");
        Prefs.WeeklyTotalScoreOfAllLanguages = WeeklyScoreModel.ToJson([.. earlier, entry]);
    }

    public static List<WeeklyScoreModel> GetWeeklyScoreList()
    {
        try
        {
            return WeeklyScoreModel.FromJson(Prefs.WeeklyTotalScoreOfAllLanguages);
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            MyDebug.LogWarning("Could not read saved weekly scores; starting a fresh list. " + e.Message);
            return [];
        }
    }

    public static int GetWeeklyTotalScoreForActiveBackend() => Prefs.WeeklyLeaderboardProtocolVersion < WeeklyLeaderboardProtocolVersion
        ? GetLegacyWeeklyTotalScoreOfAllLanguages()
        : GetWeeklyTotalScoreOfAllLanguages();

    /// <summary>Also forgets the entries of earlier weeks.</summary>
    public static int GetWeeklyTotalScoreOfAllLanguages()
    {
        // The running total starts from the whole list, so it must exist before the list is pruned.
        GetLegacyLocalWeeklyTotalScore();
        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Utc);
        List<WeeklyScoreModel> thisWeek = GetWeeklyScoreList().FindAll(entry => entry.IsForWeek(now));
        Prefs.WeeklyTotalScoreOfAllLanguages = WeeklyScoreModel.ToJson(thisWeek);
        return Sum(thisWeek);
    }

    public static int GetLegacyLocalWeeklyTotalScore()
    {
        if (!Prefs.WeeklyLegacyLocalScoreInitialized)
        {
            Prefs.WeeklyLegacyLocalScore = Sum(GetWeeklyScoreList());
            Prefs.WeeklyLegacyLocalScoreInitialized = true;
        }

        return Prefs.WeeklyLegacyLocalScore;
    }

    public static int GetLegacyWeeklyTotalScoreOfAllLanguages() => ClampWeeklyScore(
        Math.Max(0, (long)GetLegacyLocalWeeklyTotalScore() - Prefs.WeeklyLegacyLocalScoreCheckpoint) + Prefs.WeeklyLegacyServerScore);

    /// <summary>A server that has counted less than this device never lowers the score.</summary>
    public static void SynchronizeLegacyWeeklyScore(int serverScore)
    {
        if (serverScore < GetLegacyWeeklyTotalScoreOfAllLanguages())
            return;
        Prefs.WeeklyLegacyServerScore = serverScore;
        Prefs.WeeklyLegacyLocalScoreCheckpoint = GetLegacyLocalWeeklyTotalScore();
    }

    /// <summary>For a switch to another account, which has not earned it.</summary>
    public static void ForgetWeeklyScore()
    {
        Prefs.WeeklyTotalScoreOfAllLanguages = WeeklyScoreModel.ToJson([]);
        Prefs.WeeklyLegacyLocalScore = Prefs.WeeklyLegacyLocalScoreCheckpoint = Prefs.WeeklyLegacyServerScore = 0;
    }

    public static int ClampWeeklyScore(long score) => (int)Math.Clamp(score, 0, int.MaxValue);

    private static int Sum(List<WeeklyScoreModel> entries) => ClampWeeklyScore(entries.Sum(entry => (long)entry.Score));
}
