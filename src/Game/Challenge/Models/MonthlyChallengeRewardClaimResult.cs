namespace Quorvanta.Game.Challenge;

/// <param name="Message">Why nothing was paid; null when it was.</param>
public sealed record MonthlyChallengeRewardClaimResult(MonthlyChallengeRewardMilestoneConfig? Milestone, string? Message = null)
{
    public bool Success => Message is null;
}
