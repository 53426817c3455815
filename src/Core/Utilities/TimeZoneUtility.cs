/*
 * Tells from the clock's time zone id whether the device is set to Iran's time.
 */
namespace Quorvanta.Core.Utilities;

public static class TimeZoneUtility
{
    public static string GetTimeZoneId() => App.Current.Clock.LocalTimeZone.Id;

    public static bool IsIranTimeZone()
    {
        string id = GetTimeZoneId();
        MyDebug.Info($"[Time Zone] Local Time : {id}");
        // Systems name the zone differently: the first id is the IANA name, the last the Windows
        // one.
        return id.Equals("Asia/Tehran", StringComparison.OrdinalIgnoreCase)
            || id.Equals("Iran", StringComparison.OrdinalIgnoreCase) // An older name, which systems still offer.
            || id.Equals("Iran Standard Time", StringComparison.OrdinalIgnoreCase);
    }
}
