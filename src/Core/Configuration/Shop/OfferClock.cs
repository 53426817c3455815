using System.Globalization;

namespace Quorvanta.Core.Configuration;

/// <summary>Offers run on the device's local time. The end of a window that this device opened is kept in the plain preferences.</summary>
internal static class OfferClock
{
    public static TimeSpan Since(DateTime moment) => TimeController.GetCurrentTime(moment.Kind) - moment;

    public static string ExpiryKey(string offer) => "Expired_" + offer;

    public static DateTime? ReadExpiry(string key) =>
        DateTimeOffset.TryParse(App.Current.Store.Plain.GetString(key), CultureInfo.InvariantCulture, out DateTimeOffset expiry)
            ? ToLocal(expiry)
            : null;

    /// <returns>The end of the window.</returns>
    public static DateTime OpenWindow(string key, double hours)
    {
        DateTimeOffset expiry = App.Current.Clock.GetLocalNow().AddHours(hours);
        App.Current.Store.Plain.SetString(key, expiry.ToString("O", CultureInfo.InvariantCulture));
        return ToLocal(expiry);
    }

    private static DateTime ToLocal(DateTimeOffset moment) => TimeZoneInfo.ConvertTime(moment, App.Current.Clock.LocalTimeZone).DateTime;
}
