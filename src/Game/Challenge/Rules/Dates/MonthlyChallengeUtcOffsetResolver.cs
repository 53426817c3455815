/*
 * Turns a track's settings into an offset. The configured minutes win, and the legacy timezone
 * name is read only when they hold the unspecified marker.
 */
namespace Quorvanta.Game.Challenge.Rules.Dates;

/// <summary>A track's distance from UTC. It is the same all year: no track knows daylight saving.</summary>
public static class MonthlyChallengeUtcOffsetResolver
{
    /// <summary>
    /// 840 minutes are 14 hours, allowed in either direction.
    /// </summary>
    private const int MinUtcOffsetMinutes = -840;
    private const int MaxUtcOffsetMinutes = 840;

    public static bool TryResolveMinutes(MonthlyChallengeTrackConfig track, out int minutes)
    {
        minutes = track.UtcOffsetMinutes;
        // An unknown name leaves the marker in place, and the range check below then judges it.
        if (minutes == MonthlyChallengeConfigConstants.UnspecifiedUtcOffsetMinutes)
            minutes = OfLegacyTimezone(track.Timezone) ?? minutes;
        return minutes is >= MinUtcOffsetMinutes and <= MaxUtcOffsetMinutes;
    }

    public static TimeSpan Resolve(MonthlyChallengeTrackConfig track) => TryResolveMinutes(track, out int minutes)
        ? TimeSpan.FromMinutes(minutes)
        : throw new InvalidOperationException($"Monthly Challenge UTC offset is invalid for track {track.TrackId}.");

    /// <summary>
    /// Case and outer spaces are ignored. Iran's 210 minutes are +3:30.
    /// </summary>
    private static int? OfLegacyTimezone(string name) => name.Trim().ToUpperInvariant() switch
    {
        "" or "UTC" or "ETC/UTC" or "GMT" => 0,
        "ASIA/TEHRAN" or "IRAN STANDARD TIME" or "IRAN" => 210,
        _ => null,
    };
}
