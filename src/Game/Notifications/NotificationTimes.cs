/*
 * Finds a due time for each notification of a batch. A configured delay is checked first, then the
 * time is moved clear of those already recorded. NotificationBatch must call Record after each
 * successful send, or later times are not kept apart from it.
 */
namespace Quorvanta.Game.Notifications;

/// <summary>When the notifications of one batch may come: two hours apart, and letters only by day.</summary>
internal sealed class NotificationTimes
{
    public const double MaxNotificationDelayHours = 720;
    public const double MinimumNotificationDelaySeconds = 1;

    private const double MinimumConfiguredDelayHours = 1;
    private const double MinimumNotificationGapHours = 2;
    private const int LetterNotificationStartHour = 10;
    private const int LetterNotificationEndHour = 22;

    private readonly SortedSet<DateTime> _scheduledFireTimes = [];

    /// <summary>
    /// Outside 1 to 720 hours a fallback applies: 0.5 gives 24 hours for index 0 and 48 for any
    /// other.
    /// </summary>
    public static TimeSpan CreateNotificationDelay(double rawDelayHours, int index, string context)
    {
        if (rawDelayHours is >= MinimumConfiguredDelayHours and <= MaxNotificationDelayHours)
            return TimeSpan.FromHours(rawDelayHours);

        int hours = index == 0 ? 24 : 48;
        MyDebug.LogError($"{context}: Invalid delay '{rawDelayHours}'. Using {hours} hours");
        return TimeSpan.FromHours(hours);
    }

    /// <summary>
    /// 06:00 becomes 10:00 the same day, 22:00 sharp stays, and anything later becomes 10:00 the
    /// next day.
    /// </summary>
    public static DateTime FitLetterWindow(DateTime time)
    {
        DateTime start = time.Date.AddHours(LetterNotificationStartHour);
        return time < start ? start : time > time.Date.AddHours(LetterNotificationEndHour) ? start.AddDays(1) : time;
    }

    public void Record(DateTime fireTime) => _scheduledFireTimes.Add(fireTime);

    /// <summary>Moves a time later until it is clear of all scheduled ones. It never moves earlier, so the recursion ends.</summary>
    public DateTime KeepApartFromScheduled(DateTime target, bool isLetter)
    {
        var gap = TimeSpan.FromHours(MinimumNotificationGapHours);
        DateTime candidate = target;
        // Ascending order lets one pass climb over neighbours: with 10:00 and 12:00 taken, 11:00
        // moves to 12:00, then 14:00.
        foreach (DateTime taken in _scheduledFireTimes)
        {
            if ((candidate - taken).Duration() < gap)
                candidate = taken + gap;
        }

        if (isLetter)
            candidate = FitLetterWindow(candidate);
        // The letter window may have moved the time onto a taken one, so a changed time is checked
        // again.
        return candidate == target ? target : KeepApartFromScheduled(candidate, isLetter);
    }
}
