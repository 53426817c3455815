namespace Quorvanta.Core.Scores;

/// <summary>The leaderboard's week rule, which the weekly score follows too. No pages are cached yet.</summary>
public static class LeaderboardCache
{
    private static readonly TimeSpan WeekStartTime = new(hours: 20, minutes: 30, seconds: 0);

    /// <summary>The latest Friday 20:30 UTC (midnight in Tehran) that is not after the given time.</summary>
    public static DateTime GetWeekStartUtc(DateTime utcNow)
    {
        int daysSinceFriday = (utcNow.DayOfWeek - DayOfWeek.Friday + 7) % 7;
        DateTime start = utcNow.Date.AddDays(-daysSinceFriday) + WeekStartTime;
        return utcNow < start ? start.AddDays(-7) : start;
    }
}
