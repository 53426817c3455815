namespace Quorvanta.Game.Challenge;

public static class MonthlyChallengeStars
{
    /// <summary>A day that has them all is completed.</summary>
    public const int PerDay = 3;

    /// <summary>What rounding may take from a share that has truly reached its threshold.</summary>
    public const float Margin = 0.0001f;

    /// <param name="progress">The share of the answers' letters that has been found.</param>
    public static int Count(float progress, IEnumerable<double>? thresholds) =>
        Math.Min(PerDay, thresholds?.Count(threshold => threshold <= progress + Margin) ?? 0);
}
