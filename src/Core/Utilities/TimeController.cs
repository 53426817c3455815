using System.Globalization;

namespace Quorvanta.Core.Utilities;

/// <summary>The calendar time. It is always the device's; the server's only tells whether there is one to be had.</summary>
public static class TimeController
{
    /// <summary>Whether the last request for the server's time was answered.</summary>
    public static bool IsNetTime
    {
        get => App.Shared<State>().IsNetTime;
        set => App.Shared<State>().IsNetTime = value;
    }

    public static DateTime GetCurrentTime(DateTimeKind kind) => kind == DateTimeKind.Utc
        ? App.Current.Clock.GetUtcNow().UtcDateTime
        : DateTime.SpecifyKind(App.Current.Clock.GetLocalNow().DateTime, DateTimeKind.Local);

    public static int GetDaysBetweenTwoTimes(DateTime a, DateTime b) => Math.Abs((a.Date - b.Date).Days);

    public static bool IsThisTimeExactlyToday(DateTime time) => time.Date == GetCurrentTime(DateTimeKind.Utc).Date;

    /// <summary>Counts to the local time, not to UTC.</summary>
    public static double GetCurrentTimeBySeconds() => GetTimeFrom1970BySecond(GetCurrentTime(DateTimeKind.Local));

    public static double GetTimeFrom1970BySecond(DateTime time) => (time - DateTime.UnixEpoch).TotalSeconds;

    /// <summary>Null when the text does not fit the format.</summary>
    public static DateTime? GetTimeWithFormat(string text, string format)
    {
        try
        {
            return DateTime.ParseExact(text, format, CultureInfo.InvariantCulture);
        }
        catch (FormatException e)
        {
            MyDebug.LogError($"{e}  =======  {text} ---- {format}");
            return null;
        }
    }

    /// <summary>Two days ago when the text is no date.</summary>
    public static DateTime ParseStringToUtcDateTimeType(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, out DateTime time) ? time : GetCurrentTime(DateTimeKind.Utc).AddDays(-2);

    public static DateTime GetLastPlayDate(DateTimeKind kind)
    {
        long ticks = Prefs.LastPlayedDate;
        if (ticks < 0 || ticks > DateTime.MaxValue.Ticks)
            return new DateTime(Prefs.LastPlayedDate = GetCurrentTime(DateTimeKind.Local).AddDays(-2).Ticks);

        var stored = new DateTime(ticks);
        if (kind != DateTimeKind.Utc)
            return stored;

        // The stored time is read as a local one, although it was written in UTC.
        long shifted = ticks - App.Current.Clock.LocalTimeZone.GetUtcOffset(stored).Ticks;
        return new DateTime(Math.Clamp(shifted, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
    }

    public static void SetLastPlayTime() => Prefs.LastPlayedDate = GetCurrentTime(DateTimeKind.Utc).Ticks;

    private sealed class State
    {
        public bool IsNetTime { get; set; }
    }
}
