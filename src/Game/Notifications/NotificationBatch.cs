/*
 * Schedules what one exit from the game leaves behind: NotificationController cancels the old
 * notifications, makes a new batch and calls Schedule on it. Each push method reads its own part
 * of the configuration, works out a due time and a text, and hands both with a payload to
 * TrySendNotification. That method moves the time clear of earlier ones, checks the delay and
 * passes the notification to LocalNotificationService. Rewards, promised letters and due times are
 * stored only after it has returned true. The push methods measure from the same _now and share
 * _times, so their order decides who gets a contested time.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Challenge.Rules.Dates;
using static Quorvanta.Game.Notifications.LocalNotificationTypes;
using static Quorvanta.Game.Notifications.NotificationTimes;

namespace Quorvanta.Game.Notifications;

/// <summary>The notifications of one exit from the game, as the configuration asks for them.</summary>
internal sealed class NotificationBatch(IMonthlyChallengeService monthlyChallenge)
{
    private const string SmallIcon = "icon_1";
    private const int DebugLetterSeconds = 30;

    // Read once: between two readings a letter that is due at 22:00 sharp would slip to the next morning.
    private readonly DateTime _now = TimeController.GetCurrentTime(DateTimeKind.Local);
    private readonly string _id = Guid.NewGuid().ToString("N");
    private readonly NotificationTimes _times = new();

    private static NotificationsConfig Config => RemoteConfigController.Instance.Notifications;

    /// <summary>In this order: each notification gives way to those before it.</summary>
    public void Schedule()
    {
        // Stored before anything is sent, because NotificationController ignores an opened
        // notification whose batch id differs from this one.
        NotificationRecords.ActiveBatchId = _id;
        Try(nameof(PushDailyStrikeNotification), PushDailyStrikeNotification);
        Try(nameof(PushLetterNotifications), PushLetterNotifications);
        Try(nameof(PushCoinNotification), PushCoinNotification);
        Try(nameof(PushReminderNotifications), PushReminderNotifications);
    }

    /// <summary>
    /// A failure in one kind is logged under its name, and the kinds after it still get their turn.
    /// </summary>
    private static void Try(string kind, Action push) => Guard.Run(push, failure => MyDebug.LogError($"{kind} failed: {failure}", kind));

    /// <summary>
    /// Numbers the entries before filtering, so an index stays the entry's place in the
    /// configuration, on which payloads and stored keys rely. With the first of two entries
    /// disabled, the other still comes out as index 1. Null entries are dropped too.
    /// </summary>
    private static IEnumerable<(int Index, T Entry)> Enabled<T>(List<T> entries) where T : BaseNotificationConfig =>
        entries.Index().Where(entry => entry.Item is { IsEnable: true });

    private void PushDailyStrikeNotification()
    {
        if (Config.DailyStrikeNotification is not { } entry)
        {
            MyDebug.Info("PushDailyStrikeNotification: Config is null");
            return;
        }

        if (!entry.IsEnable || GameState.UnlockedLevel < RemoteConfigController.Instance.LevelsInfoConfig.MinLevelToUnlockDailyChallenge)
            return;

        MonthlyChallengePanelModel month = monthlyChallenge.GetPanelModel(0);
        if (month.CompletedDaysCount >= month.DaysInMonth)
            MyDebug.Info("PushDailyStrikeNotification: Invalid strike value");
        else if (!monthlyChallenge.HasPlayedToday())
            MyDebug.Info("PushDailyStrikeNotification: Monthly challenge was not played today");
        else if (string.IsNullOrWhiteSpace(entry.Time) || string.IsNullOrWhiteSpace(entry.TimeFormat))
            MyDebug.LogError($"PushDailyStrikeNotification: Invalid time config. Time='{entry.Time}', Format='{entry.TimeFormat}'");
        else if (TimeController.GetTimeWithFormat(entry.Time, entry.TimeFormat) is { } time)
            PushForTomorrow(time.TimeOfDay);

        void PushForTomorrow(TimeSpan timeOfDay)
        {
            // By then a new month may have begun, on the challenge's own clock.
            DateTime due = _now.Date.AddDays(1) + timeOfDay;
            MonthlyChallengeCalendarDate date = CalendarProviderRegistry.GetRequiredProvider(month.CalendarId)
                .GetDate(TimeController.GetCurrentTime(DateTimeKind.Utc) + (due - _now), month.TrackConfig);
            // The text names the day that the player would complete next: 12 completed days give
            // 13, but 1 if tomorrow belongs to another month.
            int done = month.IsMonth(date.Year, date.Month) ? month.CompletedDaysCount : 0;
            if (NotificationText.Of(entry, done + 1) is { } text)
                TrySendNotification(text, due, CreatePayload(DailyChallenge, 0));
        }
    }

    private void PushLetterNotifications()
    {
        if (!LevelsManager.Instance.IsMainLevelsAvailable())
        {
            MyDebug.Info("PushLetterNotifications: Main levels are not available");
            return;
        }

        if (Prefs.IsGameFinished() || Config.GetLetterNotification() is not { } entries)
            return;

        // Clears the days of disabled entries as well. A target left from an earlier batch would
        // otherwise be revealed, and counted, when a later letter of this batch is opened.
        for (int day = 1; day <= entries.Count; day++)
            PromisedLetters.Forget(day);

        // An entry that is not sent uses up no letter.
        List<PromisedLetters.HiddenCell> hidden = PromisedLetters.HiddenCells();
        int promised = 0;
        foreach ((int index, LetterNotificationConfig entry) in Enabled(entries))
        {
            // With two hidden cells and three enabled entries that can be sent, the third is only
            // logged. If the first fails instead, the second entry gets the first cell and a
            // letter count of 1.
            if (promised == hidden.Count)
                MyDebug.Info($"PushLetterNotification: No unlockable letter found for notification {index}");
            else if (PushLetterNotification(entry, index, hidden[promised], letterCount: promised + 1))
                promised++;
        }
    }

    private bool PushLetterNotification(LetterNotificationConfig entry, int index, PromisedLetters.HiddenCell cell, int letterCount)
    {
        // In debug mode the letters come 30, 60 and 90 seconds after the exit, at any hour.
        // Otherwise a letter with a delay of one hour, left at 21:30, moves from 22:30 to 10:00
        // the next day.
        DateTime time = DiagnosticsPreferences.UserDebugMode
            ? _now.AddSeconds(letterCount * DebugLetterSeconds)
            : FitLetterWindow(_now + CreateNotificationDelay(entry.Delay, index, "Letter notification"));
        if (NotificationText.Of(entry, cell.Letter) is not { } text
            || !TrySendNotification(text, time, CreatePayload(Letter, index) with { LetterCount = letterCount }))
            return false;

        Prefs.SetNotificationDateTime(index + 1, Letter, time);
        // Stored under the day, which is the index plus one, as PromisedLetters looks it up when
        // the notification is opened.
        PromisedLetters.Promise(index + 1, cell);
        return true;
    }

    private void PushCoinNotification()
    {
        foreach ((int index, CoinNotificationConfig entry) in Enabled(Config.CoinNotification))
        {
            // CoinPrizes turns down a reward of zero or less, so such an entry is skipped and the
            // next one is tried.
            if (entry.Coin <= 0)
            {
                MyDebug.LogError($"PushCoinNotification: Config {index} has invalid coin value {entry.Coin}");
                continue;
            }

            DateTime time = _now + CreateNotificationDelay(entry.Delay, index, "Coin notification");
            if (NotificationText.Of(entry, entry.Coin) is { } text
                && TrySendNotification(text, time, CreatePayload(Coin, index) with { PrizeValue = entry.Coin, Message = text.Body }))
            {
                // CoinPrizes prefers this amount to the one in the payload. The key holds no batch
                // id, so a newer batch overwrites it.
                NotificationRecords.Plain.SetInt(NotificationRecords.GetScheduledRewardKey(Coin, index), entry.Coin);
                Prefs.SetNotificationDateTime(index, Coin, time);
            }
        }
    }

    private void PushReminderNotifications()
    {
        foreach ((int index, ReminderNotificationConfig entry) in Enabled(Config.ReminderNotification))
        {
            DateTime time = _now + CreateNotificationDelay(entry.Delay, index, "Reminder notification");
            if (NotificationText.Of(entry, null) is { } text && TrySendNotification(text, time, CreatePayload(Reminder, index)))
                Prefs.SetNotificationDateTime(index, Reminder, time);
        }
    }

    /// <summary>
    /// The id joins batch, type and index, so it is unique within the batch. Opened notifications
    /// are recognised by it, which keeps one from being honoured or queued twice.
    /// </summary>
    private LocalNotificationPayload CreatePayload(string type, int configIndex) =>
        new($"{_id}:{type}:{configIndex}", _id, type, configIndex);

    private bool TrySendNotification(NotificationText text, DateTime time, LocalNotificationPayload payload)
    {
        // Debug letters are 30 seconds apart, and the two-hour gap would push them away from each
        // other.
        if (!DiagnosticsPreferences.UserDebugMode)
            time = _times.KeepApartFromScheduled(time, isLetter: payload.Type == Letter);

        TimeSpan delay = time - _now;
        // Checked after the shift, which can carry a time over the limit: with 719 hours taken, a
        // delay of 720 becomes 721 and is refused.
        if (delay.TotalSeconds < MinimumNotificationDelaySeconds || delay.TotalHours > MaxNotificationDelayHours)
        {
            MyDebug.LogError($"TrySendNotification: Invalid delay {delay}");
            return false;
        }

        try
        {
            LocalNotificationService.SendNotification(new ScheduledNotification(
                payload.Id, text.Title, text.Body, payload.ToJson(), time, SmallIcon, IsOnlyForItsDay: payload.Type == DailyChallenge));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            MyDebug.LogError($"LocalNotificationService.SendNotification failed: {e}");
            return false;
        }

        // Only a sent notification takes up its time; a refused one leaves it free for the next.
        _times.Record(time);
        return true;
    }
}
