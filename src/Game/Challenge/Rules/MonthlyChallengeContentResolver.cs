/*
 * Picks a day's content by hashing its track and date into an index of the pool. No choice is
 * random, but changing the pool's size or order can change what a day resolves to.
 */
using Quorvanta.Game.Challenge.Rules.Dates;

namespace Quorvanta.Game.Challenge.Rules;

public static class MonthlyChallengeContentResolver
{
    /// <summary>The id of a day's content, which is the same on every device.</summary>
    public static string ResolveContentId(MonthlyChallengeTrackConfig track, MonthlyChallengeCalendarDate date) =>
        track.ChallengeContentPool is { Count: > 0 } pool
            ? pool[StableHash($"{track.TrackId}:{date.Year}:{date.Month}:{date.Day}") % pool.Count]
            : $"{track.TrackId}:{date.DayKey}";

    private static int StableHash(string text)
    {
        // Computed by hand because string.GetHashCode can differ between runs.
        int hash = text.Aggregate(23, (sum, unit) => unchecked(sum * 31 + unit));
        // Math.Abs would throw for int.MinValue, which has no positive counterpart.
        return hash == int.MinValue ? 0 : Math.Abs(hash);
    }
}
