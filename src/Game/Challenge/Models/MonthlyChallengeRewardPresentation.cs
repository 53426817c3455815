namespace Quorvanta.Game.Challenge;

/// <param name="RequiredStars">In this month, which may be too short for what the milestone asks.</param>
public sealed record MonthlyChallengeRewardPresentation(
    MonthlyChallengeRewardMilestoneConfig Milestone, int RequiredStars, bool IsReached, bool IsClaimed)
{
    public string MilestoneId => Milestone.MilestoneId;
    public int RewardAmount => Milestone.RewardAmount;
}
