namespace Quorvanta.Desktop;

/// <summary>The machine's clock, also after a flight: by itself, .NET keeps the time zone that it has seen first.</summary>
internal sealed class SystemClock : TimeProvider
{
    /// <summary>Reading a zone can take a millisecond, and a countdown asks many times.</summary>
    public static readonly TimeSpan ZoneLifetime = TimeSpan.FromSeconds(10);

    private long _zoneReadAt;

    public override TimeZoneInfo LocalTimeZone
    {
        get
        {
            if (GetElapsedTime(Volatile.Read(ref _zoneReadAt)) > ZoneLifetime)
            {
                Volatile.Write(ref _zoneReadAt, GetTimestamp());
                TimeZoneInfo.ClearCachedData();
            }

            return TimeZoneInfo.Local;
        }
    }
}
