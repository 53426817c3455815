/*
 * Identifies a day by its calendar as well as its numbers, so equal numbers in two calendars
 * remain different days.
 */
namespace Quorvanta.Game.Challenge.Rules.Dates;

/// <summary>One day of one calendar.</summary>
public readonly record struct MonthlyChallengeCalendarDate(string CalendarId, int Year, int Month, int Day)
{
    public string MonthKey => $"{CalendarId}:{Year:0000}-{Month:00}";

    public string DayKey => $"{MonthKey}-{Day:00}";

    /// <summary>
    /// Borrowing the other day's number leaves calendar, year and month to decide the equality.
    /// </summary>
    public bool SameMonth(MonthlyChallengeCalendarDate other) => this with { Day = other.Day } == other;
}
