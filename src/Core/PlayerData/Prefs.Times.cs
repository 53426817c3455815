/*
 * Reads and writes the player's stored dates and times, mostly as local ticks; the daily challenge
 * dates are UTC day texts kept per language. Several getters pass the stored ticks through
 * StoredMoment.Read, which turns a future moment into now and saves that through the property's
 * own setter. The first opening is kept twice, as text and as ticks: the text is consulted until
 * the ticks exist, and RepairFirstOpenTime rewrites both when neither can be used.
 */
using System.Globalization;

namespace Quorvanta.Core.PlayerData;

// When things last happened. A long is a date in ticks.
public static partial class Prefs
{
    private static readonly OwnKey LastExtraWordsSyncedTimeKey = new("LastExtraWordsSyncedTime_", Stays);
    private static readonly OwnKey LastAdRemovalCheckKey = new("LastAdRemovalCheck", Stays);

    public static long LastPlayedDate
    {
        get => Encrypted.GetLong("LastPlayDate", LocalNow.Ticks);
        set => Encrypted.SetLong("LastPlayDate", value);
    }

    public static long LastSpinDate
    {
        get => Encrypted.GetLong("LastSpinDate", TimeController.GetLastPlayDate(DateTimeKind.Local).Ticks);
        set => Encrypted.SetLong("LastSpinDate", value);
    }

    public static long LastPurchaseTime
    {
        // Reading may write: a future value is replaced by now through this property's setter.
        // Ticks beyond DateTime.MaxValue come back unchanged.
        get => StoredMoment.Read(Encrypted.GetLong("LastPurchaseTime"), LocalNow, ticks => LastPurchaseTime = ticks);
        set => Encrypted.SetLong("LastPurchaseTime", value);
    }

    public static long LastSeenFullBannerAd
    {
        // The default lies two days back, so it is never in the future and a missing value causes
        // no write here.
        get => StoredMoment.Read(
            Encrypted.GetLong("lastSeenFullBannerAd", LocalNow.AddDays(-2).Ticks), LocalNow, ticks => LastSeenFullBannerAd = ticks);
        set => Encrypted.SetLong("lastSeenFullBannerAd", value);
    }

    /// <summary>The day on which the account last said that it had not bought the removal of the ads.</summary>
    public static long LastAdRemovalCheck
    {
        get => Encrypted.GetLong(LastAdRemovalCheckKey);
        set => Encrypted.SetLong(LastAdRemovalCheckKey, value);
    }

    public static string LastDailyChallengeDate
    {
        // Moved carries the value once shared by all languages to the current language's key
        // before the read. The default is a day three days back, so it differs from today's text.
        get => Encrypted.GetString(Moved("lastDailyChallengeDate"), ChallengeDate(daysAgo: 3));
        set => Encrypted.SetString(PerLanguage("lastDailyChallengeDate"), value);
    }

    public static string ProgressUpdateDate
    {
        get => Encrypted.GetString(Moved("dailyChallengeProgressUpdateDate"), ChallengeDate(daysAgo: 2));
        set => Encrypted.SetString(PerLanguage("dailyChallengeProgressUpdateDate"), value);
    }

    /// <summary>The older form of <see cref="NewFirstOpenTime"/>.</summary>
    public static string FirstOpenTime
    {
        get => Encrypted.GetString("firstOpenTime", FormatDate(LocalNow));
        set => Encrypted.SetString("firstOpenTime", value);
    }

    public static long NewFirstOpenTime
    {
        // Without stored ticks the older text decides, and that itself defaults to now. If the
        // text cannot be used, ManualParseOpenTime has already stored a repaired date before Read
        // sees it.
        get => StoredMoment.Read(
            Encrypted.HasKey("newFirstOpenTime") ? Encrypted.GetLong("newFirstOpenTime") : ManualParseOpenTime(FirstOpenTime).Ticks,
            LocalNow,
            ticks => NewFirstOpenTime = ticks);
        set => Encrypted.SetLong("newFirstOpenTime", value);
    }

    private static DateTime LocalNow => TimeController.GetCurrentTime(DateTimeKind.Local);

    public static bool IsFirstVisitGame() => Encrypted.GetBool("first_visit_game", true);

    public static void SetFirstVisitGame()
    {
        Encrypted.SetBool("first_visit_game", false);
        // Once these ticks are stored, the getter no longer looks at FirstOpenTime.
        NewFirstOpenTime = LocalNow.Ticks;
    }

    /// <summary>
    /// An unreadable text gives null, which fails the pattern just as an early year does: 2000 is
    /// repaired, 2001 is kept.
    /// </summary>
    public static DateTime ManualParseOpenTime(string text) => ParseDate(text) is { Year: > 2000 } date ? date : RepairFirstOpenTime();

    public static DateTime GetNewFirstOpenAsDateTime()
    {
        // StoredMoment.Read lets negative ticks and those beyond DateTime.MaxValue through, and
        // the DateTime constructor throws on both.
        try
        {
            return new DateTime(NewFirstOpenTime);
        }
        catch (ArgumentOutOfRangeException e)
        {
            MyDebug.LogError($"Invalid first-open timestamp; using a fallback value: {e}");
            return RepairFirstOpenTime();
        }
    }

    /// <summary>
    /// Counts full spans of 24 hours, not calendar days: opened at 23:00, the game is still at 0 at
    /// 22:00 the next evening.
    /// </summary>
    public static int GetDaysSinceInstall() => (LocalNow - GetNewFirstOpenAsDateTime()).Days;

    public static double GetActionTime(string action, double defaultValue = 0) => Encrypted.GetDouble($"{action}_time", defaultValue);

    public static void SetActionTime(string action) => SetActionTime(action, TimeController.GetCurrentTimeBySeconds());

    public static void SetActionTime(string action, double time) => Encrypted.SetDouble($"{action}_time", time);

    public static long GetLastExtraWordsSyncedTime(string language) =>
        Encrypted.GetLong(LastExtraWordsSyncedTimeKey.Of(language), LocalNow.AddDays(-2).Ticks);

    public static void SetLastExtraWordsSyncedTime(string language, long ticks) =>
        Encrypted.SetLong(LastExtraWordsSyncedTimeKey.Of(language), ticks);

    /// <summary>
    /// A text that does not parse gives this time tomorrow.
    /// </summary>
    public static DateTime GetNotificationDateTime(int day, string notifType) =>
        ParseDate(Plain.GetString($"timeOf{notifType}NotifDay_{day}")) ?? LocalNow.AddDays(1);

    public static void SetNotificationDateTime(int day, string notifType, DateTime dateTime) =>
        Plain.SetString($"timeOf{notifType}NotifDay_{day}", FormatDate(dateTime));

    /// <summary>
    /// Month and day carry no leading zero, so these texts can be compared for equality but do not
    /// sort by date.
    /// </summary>
    private static string ChallengeDate(int daysAgo) =>
        TimeController.GetCurrentTime(DateTimeKind.Utc).AddDays(-daysAgo).ToString("yyyy-M-d", CultureInfo.InvariantCulture);

    /// <summary>
    /// Writes both forms, so that the next read finds a valid date instead of guessing again from a
    /// later now.
    /// </summary>
    private static DateTime RepairFirstOpenTime()
    {
        DateTime guess = LocalNow.AddDays(-5);
        FirstOpenTime = FormatDate(guess);
        NewFirstOpenTime = guess.Ticks;
        return guess;
    }

    /// <summary>
    /// The round-trip form does not depend on the device's culture, and ParseDate tries it first.
    /// </summary>
    private static string FormatDate(DateTime date) => date.ToString("O", CultureInfo.InvariantCulture);

    // Older versions wrote dates in the device's own form, which may even count in another calendar.
    private static DateTime? ParseDate(string text) =>
        DateTime.TryParseExact(text, "O", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out DateTime date)
        || DateTime.TryParse(text, App.Current.Device.Culture, out date)
            ? date
            : null;
}
