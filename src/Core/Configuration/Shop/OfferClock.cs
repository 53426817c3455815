using System.Globalization;

namespace Quorvanta.Core.Configuration;

/// <summary>Offers run on the device's local time. The end of a window that this device opened is kept in the plain preferences.</summary>
internal static class OfferClock
{
    /// <summary>More than a century. An offer that is meant never to end may ask for more than the calendar has.</summary>
    private const double MostHours = 1_000_000;

    public static TimeSpan Since(DateTime moment) => TimeController.GetCurrentTime(moment.Kind) - moment;

    public static string ExpiryKey(string offer) => "Expired_" + offer;

    /// <param name="hours">How long a window stays open; 0 or less if the configuration no longer says.</param>
    public static DateTime? ReadExpiry(string key, double hours)
    {
        if (!DateTimeOffset.TryParse(App.Current.Store.Plain.GetString(key), CultureInfo.InvariantCulture, out DateTimeOffset expiry))
            return null;
        return ToLocal(hours > 0 ? StoredMoment.Read(expiry, EndIfOpenedNow(hours), end => Store(key, end)) : expiry);
    }

    /// <summary>Follows a clock that was put right, and a player who came into another time zone, while the window was known.</summary>
    public static DateTime Recheck(DateTime expireAt, string key, double hours) => ReadExpiry(key, hours) ?? expireAt;

    /// <returns>The end of the window.</returns>
    public static DateTime OpenWindow(string key, double hours)
    {
        DateTimeOffset expiry = EndIfOpenedNow(hours);
        Store(key, expiry);
        return ToLocal(expiry);
    }

    private static DateTimeOffset EndIfOpenedNow(double hours) => App.Current.Clock.GetLocalNow().AddHours(Math.Clamp(hours, 0, MostHours));

    private static void Store(string key, DateTimeOffset expiry) =>
        App.Current.Store.Plain.SetString(key, expiry.ToString("O", CultureInfo.InvariantCulture));

    private static DateTime ToLocal(DateTimeOffset moment) => TimeZoneInfo.ConvertTime(moment, App.Current.Clock.LocalTimeZone).DateTime;
}
