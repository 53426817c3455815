/*
 * Describes one reward and the completed days and stars it asks for.
 */
namespace Quorvanta.Core.Configuration;

public sealed record MonthlyChallengeRewardMilestoneConfig
{
    public string MilestoneId { get; set; } = "";
    public int RequiredCompletedDays { get; set; }
    public int RequiredStars { get; set; }
    /// <summary>
    /// The built-in milestones keep this default and give only an amount.
    /// </summary>
    public string RewardType { get; set; } = "Coin";
    public int RewardAmount { get; set; }
    public string RewardItemId { get; set; } = "";
    public string RewardIcon { get; set; } = "";
    public string RewardPresentationId { get; set; } = "";
    public int SortOrder { get; set; }
    public bool IsEnabled { get; set; } = true;
    /// <summary>
    /// Off unless set; the built-in milestones switch it on.
    /// </summary>
    public bool AutoClaim { get; set; }
}
