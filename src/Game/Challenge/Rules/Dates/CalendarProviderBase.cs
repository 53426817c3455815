using System.Globalization;

namespace Quorvanta.Game.Challenge.Rules.Dates;

/// <summary>A calendar that tracks count their days in, and what it calls them.</summary>
public abstract class CalendarProviderBase(string calendarId, Calendar calendar, DayOfWeek defaultFirstDayOfWeek)
{
    public string CalendarId => calendarId;

    /// <summary>The day that a moment belongs to on a track, which has its own offset and its own hour of change.</summary>
    public MonthlyChallengeCalendarDate GetDate(DateTime utc, MonthlyChallengeTrackConfig track)
    {
        DateTime time = utc + MonthlyChallengeUtcOffsetResolver.Resolve(track) - TimeSpan.FromHours(track.DailyResetHour);
        return new(calendarId, calendar.GetYear(time), calendar.GetMonth(time), calendar.GetDayOfMonth(time));
    }

    public DateTime ToGregorianDate(int year, int month, int day) => calendar.ToDateTime(year, month, day, 0, 0, 0, 0);

    public int GetDaysInMonth(int year, int month) => calendar.GetDaysInMonth(year, month);

    public DayOfWeek GetFirstDayOfWeek(MonthlyChallengeTrackConfig track) =>
        Enum.TryParse(track.FirstDayOfWeek, ignoreCase: true, out DayOfWeek day) && Enum.IsDefined(day) ? day : defaultFirstDayOfWeek;

    /// <summary>The blanks before day 1 in a week that starts on the track's first weekday.</summary>
    public int GetFirstWeekdayOffset(int year, int month, MonthlyChallengeTrackConfig track) =>
        (ToGregorianDate(year, month, 1).DayOfWeek - GetFirstDayOfWeek(track) + 7) % 7;

    public string FormatMonthYear(int year, int month) => $"{GetLocalizedMonthName(month)} {year}";

    public abstract string GetLocalizedMonthName(int month);

    /// <summary>"Oct 5".</summary>
    public abstract string FormatDay(int month, int day);

    /// <summary>"Play Oct 5".</summary>
    public abstract string FormatStartButtonText(int month, int day);
}
