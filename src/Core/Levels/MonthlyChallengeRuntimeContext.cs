namespace Quorvanta.Core.Levels;

/// <summary>
/// The challenge day in play. Never saved: the attempt of a game that was closed is repaired from the challenge's record.
/// </summary>
public static class MonthlyChallengeRuntimeContext
{
    public static MonthlyChallengeAttemptContext? ActiveAttempt => Shared.Active;

    /// <summary>The attempt that was cleared last, until the calendar has shown its stars.</summary>
    public static MonthlyChallengeAttemptContext? LastFinishedAttempt => Shared.LastFinished;

    public static bool IsMonthlyAttemptActive => ActiveAttempt is not null;

    private static State Shared => App.Shared<State>();

    public static void SetActiveAttempt(MonthlyChallengeAttemptContext context) => Shared.Active = context;

    public static void SetLastFinishedAttempt(MonthlyChallengeAttemptContext? context) => Shared.LastFinished = context;

    public static void Clear()
    {
        SetLastFinishedAttempt(ActiveAttempt ?? LastFinishedAttempt);
        Shared.Active = null;
    }

    public static MonthlyChallengeAttemptContext? ConsumeLastFinishedAttempt()
    {
        MonthlyChallengeAttemptContext? finished = LastFinishedAttempt;
        SetLastFinishedAttempt(null);
        return finished;
    }

    /// <summary>The date whose daily level is being played; false when there is none.</summary>
    public static bool TryGetSelectedGregorianDate(out DateTime date)
    {
        date = ActiveAttempt?.SelectedGregorianDate ?? default;
        return IsMonthlyAttemptActive;
    }

    /// <param name="context">Null stands for the attempt in play.</param>
    public static ProgressionLevel GetProgressionLevel(MonthlyChallengeAttemptContext? context = null) =>
        (context ?? ActiveAttempt) is { } day
            ? ProgressionLevel.MonthlyChallenge(
                day.TrackId, day.CalendarId, day.CalendarYear, day.CalendarMonth, day.Day, day.SelectedGregorianDate)
            : ProgressionLevel.MonthlyChallenge(null, null, 0, 0, 0, default);

    /// <summary>The analytics id of the challenge day; "unknown" when there is none.</summary>
    public static string GetLevelId(MonthlyChallengeAttemptContext? context = null) => GetProgressionLevel(context).LevelId;

    public static string GetEntryFlowName(MonthlyChallengeEntryFlow entryFlow) => entryFlow switch
    {
        MonthlyChallengeEntryFlow.FreeCalendar => "free_calendar",
        MonthlyChallengeEntryFlow.RewardedCalendarAd => "rewarded_calendar_ad",
        MonthlyChallengeEntryFlow.FailedEndingRewardedRetry => "failed_ending_rewarded_retry",
        _ => ProgressionLevel.Unknown,
    };

    private sealed class State
    {
        public MonthlyChallengeAttemptContext? Active { get; set; }
        public MonthlyChallengeAttemptContext? LastFinished { get; set; }
    }
}
