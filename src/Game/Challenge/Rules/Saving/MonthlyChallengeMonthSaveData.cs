/*
 * One stored month of a track: its started days and the milestones that were claimed or wait to be
 * celebrated. A day without an entry was never started, so readers use FindDay and only a start
 * should use GetOrCreateDay.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge.Rules.Saving;

public sealed class MonthlyChallengeMonthSaveData
{
    public int CalendarYear { get; set; }
    public int CalendarMonth { get; set; }

    /// <summary>The days that were ever started, in the order of their first start.</summary>
    [AllowNull]
    public List<MonthlyChallengeDaySaveData> Days { get; set => field = value ?? []; } = [];

    [AllowNull]
    public List<string> ClaimedMilestoneIds { get; set => field = value ?? []; } = [];

    /// <summary>
    /// Ids stay here until they are claimed, and the repository keeps the month in the main record
    /// while any are left.
    /// </summary>
    [AllowNull]
    public List<string> PendingCelebrationMilestoneIds { get; set => field = value ?? []; } = [];

    /// <summary>Stored, but never read back.</summary>
    public int CompletedDaysCount => Days.Count(day => day.Status == MonthlyChallengeStoredDayStatus.Completed);

    /// <summary>UTC ticks.</summary>
    public long LastUpdatedTimestamp { get; set; }

    public string? ConfigVersion { get; set; } = "";

    /// <summary>
    /// Clamps each day, so a damaged value such as -1 counts as 0 and can't lower the sum.
    /// </summary>
    public int CountStars() => Days.Sum(day => Math.Clamp(day.Stars, 0, MonthlyChallengeStars.PerDay));

    public MonthlyChallengeDaySaveData? FindDay(int day) => Days.Find(entry => entry.Day == day);

    public MonthlyChallengeDaySaveData GetOrCreateDay(int day)
    {
        if (FindDay(day) is not { } entry)
            Days.Add(entry = new() { Day = day });
        return entry;
    }

    public void MarkUpdated() => LastUpdatedTimestamp = TimeController.GetCurrentTime(DateTimeKind.Utc).Ticks;
}
