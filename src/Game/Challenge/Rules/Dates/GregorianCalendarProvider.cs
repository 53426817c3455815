/*
 * Takes its texts from localization keys that contain the month's number, so months 1 to 12 each
 * need an entry under both CHALLENGE/MONTH and CHALLENGE/DAY_OF.
 */
using System.Globalization;

namespace Quorvanta.Game.Challenge.Rules.Dates;

/// <summary>The Gregorian calendar. Its dates are written in the player's language.</summary>
public sealed class GregorianCalendarProvider() : CalendarProviderBase("gregorian", new GregorianCalendar(), DayOfWeek.Sunday)
{
    public override string GetLocalizedMonthName(int month) => LocalizationUtils.GetLocalizedString($"CHALLENGE/MONTH/{month}");

    public override string FormatDay(int month, int day) =>
        LocalizationUtils.GetLocalizedStringWithParameters($"CHALLENGE/DAY_OF/{month}", day);

    /// <summary>
    /// The finished day text is inserted whole, so each language controls its own word order.
    /// </summary>
    public override string FormatStartButtonText(int month, int day) =>
        LocalizationUtils.GetLocalizedStringWithParameters("CHALLENGE/START", FormatDay(month, day));
}
