/*
 * Holds the daily challenge's costs, rewards and star thresholds as plain data. Apart from the
 * empty range list, nothing has a default of its own: unset numbers are 0 and ScoreConfig is null.
 */
namespace Quorvanta.Core.Configuration;

public sealed record DailyChallengeConfigModel
{
    public int CompletedStreakReward { get; set; }
    public bool IsDailyChallengeExtraTimeEnabled { get; set; }

    /// <summary>In seconds.</summary>
    public double DailyChallengeExtraTime { get; set; }

    public int MaxPlayingOnDay { get; set; }
    public int FirstIterateCost { get; set; }
    public int CostPerIterate { get; set; }
    public int MaxIterateCost { get; set; }
    public int SaveStreakCost { get; set; }
    public double TwoStarThreshold { get; set; }
    public double ThreeStarThreshold { get; set; }
    public ScoreModel? ScoreConfig { get; set; }
    public List<int> DailyChallengeRange { get; set; } = [];
}
