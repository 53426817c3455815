/*
 * Names the marker for a UTC offset that was not given.
 */
namespace Quorvanta.Core.Configuration;

public static class MonthlyChallengeConfigConstants
{
    /// <summary>
    /// 0 could not mark a missing offset, because it is UTC's own.
    /// </summary>
    public const int UnspecifiedUtcOffsetMinutes = int.MinValue;
}
