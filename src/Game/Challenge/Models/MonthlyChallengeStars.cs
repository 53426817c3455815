namespace Quorvanta.Game.Challenge;

public static class MonthlyChallengeStars
{
    /// <summary>A day with this many stars is completed.</summary>
    public const int PerDay = 3;

    /// <summary>Progress that rounding leaves short of a star's threshold by no more than this has reached it.</summary>
    public const float Margin = 0.0001f;

    /// <param name="progress">The share of the answers' letters that has been found.</param>
    public static int Count(float progress, IEnumerable<double>? thresholds) =>
        Math.Min(PerDay, thresholds?.Count(threshold => threshold <= progress + Margin) ?? 0);
}
