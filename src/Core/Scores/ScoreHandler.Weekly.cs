using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Scores;

// The weekly score is kept in two ways side by side, since a server may speak either: a dated list (protocol 2), and a
// running total that is squared with the server's (protocol 1).
public static partial class ScoreHandler
{
    public const int WeeklyLeaderboardProtocolVersion = 2;

    private const int KeptWeeks = 3;

    public static void SetTotalWeekScore(int totalScore)
    {
        if (!RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled)
            return;

        Prefs.WeeklyLegacyLocalScore = ClampWeeklyScore((long)GetLegacyLocalWeeklyTotalScore() + totalScore);
        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Utc);
        var entry = new WeeklyScoreModel
        {
            ClaimDateTime = now,
            Score = totalScore,
            WeekStartUtcTicks = LeaderboardCache.GetWeekStartUtc(now).Ticks,
            Tally = Prefs.RunName,
        };
        List<WeeklyScoreModel> entries = [.. GetWeeklyScoreList(), entry];

        // A wrong clock may make another week of this one for a while, and must not cost its points. So those played last are kept.
        HashSet<long> kept = [.. entries.AsEnumerable().Reverse().Select(won => won.GetWeekStartUtcTicks()).Distinct().Take(KeptWeeks)];
        Prefs.WeeklyTotalScoreOfAllLanguages = WeeklyScoreModel.ToJson(entries.FindAll(won => kept.Contains(won.GetWeekStartUtcTicks())));
    }

    public static List<WeeklyScoreModel> GetWeeklyScoreList() => ReadWeeklyScores(Prefs.WeeklyTotalScoreOfAllLanguages);

    public static string JoinWeeklyScores(string first, string second) =>
        WeeklyScoreModel.ToJson([.. ReadWeeklyScores(first), .. ReadWeeklyScores(second)]);

    public static int GetWeeklyTotalScoreForActiveBackend() => Prefs.WeeklyLeaderboardProtocolVersion < WeeklyLeaderboardProtocolVersion
        ? GetLegacyWeeklyTotalScoreOfAllLanguages()
        : GetWeeklyTotalScoreOfAllLanguages();

    public static int GetWeeklyTotalScoreOfAllLanguages()
    {
        DateTime now = TimeController.GetCurrentTime(DateTimeKind.Utc);
        return Sum(GetWeeklyScoreList().FindAll(entry => entry.IsForWeek(now)));
    }

    /// <summary>
    /// The points of each week's start by the run that won them. Each run counts its own, so that nothing is lost or counts twice when the
    /// data folder was copied or put back: the service adds the runs up, and keeps the highest count that it has heard of each.
    /// </summary>
    public static JsonObject GetWeeklyTallies()
    {
        JsonObject weeks = [];
        foreach (WeeklyScoreModel entry in GetWeeklyScoreList())
        {
            string week = new DateTime(entry.GetWeekStartUtcTicks(), DateTimeKind.Utc).ToString("O");
            string run = entry.Tally ?? Prefs.WeeklyTallyId;
            var tallies = (JsonObject)(weeks[week] ??= new JsonObject());
            tallies[run] = ClampWeeklyScore((long)((int?)tallies[run] ?? 0) + entry.Score);
        }

        return weeks;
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

    public static int ClampWeeklyScore(long score) => (int)Math.Clamp(score, 0, int.MaxValue);

    private static List<WeeklyScoreModel> ReadWeeklyScores(string json)
    {
        try
        {
            return WeeklyScoreModel.FromJson(json);
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            MyDebug.LogWarning("Could not read saved weekly scores; starting a fresh list. " + e.Message);
            return [];
        }
    }

    private static int Sum(IEnumerable<WeeklyScoreModel> entries) => ClampWeeklyScore(entries.Sum(entry => (long)entry.Score));
}
