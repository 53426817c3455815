/*
 * Writes Solar Hijri dates from a fixed table of month names. Only the start button's text comes
 * from localization, and it is requested in Persian by name.
 */
using System.Globalization;

namespace Quorvanta.Game.Challenge.Rules.Dates;

/// <summary>The Solar Hijri calendar. Its dates are written in Persian, whatever the player's language.</summary>
public sealed class PersianCalendarProvider() : CalendarProviderBase("persian", new PersianCalendar(), DayOfWeek.Saturday)
{
    /// <summary>
    /// The order matters: month 7 is read from index 6, and a month outside 1 to 12 throws.
    /// </summary>
    private static readonly string[] Months =
        ["فروردین", "اردیبهشت", "خرداد", "تیر", "مرداد", "شهریور", "مهر", "آبان", "آذر", "دی", "بهمن", "اسفند"];

    public override string GetLocalizedMonthName(int month) => Months[month - 1];

    public override string FormatDay(int month, int day) => $"{day} {GetLocalizedMonthName(month)}";

    public override string FormatStartButtonText(int month, int day) =>
        LocalizationUtils.GetStringInLanguage(nameof(LanguageHandler.LanguageType.Persian), "CHALLENGE/START", FormatDay(month, day));
}
