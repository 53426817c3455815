/*
 * Holds a finished picture of one month: its days, rewards and totals. Several values are derived
 * from Days, so that list needs one entry for each day of the month, with one of them marked as
 * selected.
 */
namespace Quorvanta.Game.Challenge;

/// <summary>The current month, as the calendar shows it.</summary>
public sealed record MonthlyChallengePanelModel
{
    public required MonthlyChallengeTrackConfig TrackConfig { get; init; }
    public string TrackId => TrackConfig.TrackId;
    public string CalendarId => TrackConfig.CalendarId;
    public required int CalendarYear { get; init; }
    public required int CalendarMonth { get; init; }
    public required int Today { get; init; }
    public int DaysInMonth => Days.Count;
    public required DayOfWeek FirstDayOfWeek { get; init; }

    /// <summary>The blanks before day 1.</summary>
    public required int FirstWeekdayOffset { get; init; }

    public required string MonthTitle { get; init; }
    public required int CompletedDaysCount { get; init; }
    public required int StarCount { get; init; }
    /// <summary>
    /// The most stars the month can give: 30 days make 90.
    /// </summary>
    public int MaxStars => DaysInMonth * MonthlyChallengeStars.PerDay;
    public required IReadOnlyList<MonthlyChallengeDayPresentation> Days { get; init; }
    /// <summary>
    /// Throws when no day is selected; if several are, the first one wins.
    /// </summary>
    public MonthlyChallengeDayPresentation SelectedDay => Days.First(day => day.IsSelected);
    public required IReadOnlyList<MonthlyChallengeRewardPresentation> Rewards { get; init; }

    public bool IsMonth(int year, int month) => (CalendarYear, CalendarMonth) == (year, month);
}
