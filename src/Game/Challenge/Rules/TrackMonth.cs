/*
 * Applies a track's milestone rules to the stars of a stored month. BuildRewardPresentations works
 * out what is reached and claimed, and QueueReachedMilestones uses that to fill the celebration
 * queue. Nothing is saved here; that is left to the caller.
 */
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Challenge.Rules;

/// <summary>A stored month together with the rules that it is played by.</summary>
public sealed record TrackMonth(MonthlyChallengeTrackConfig Track, MonthlyChallengeMonthSaveData Saved)
{
    public IEnumerable<MonthlyChallengeRewardMilestoneConfig> EnabledMilestones => Track.RewardMilestones
        .Where(milestone => milestone is { IsEnabled: true, RewardAmount: > 0 })
        .OrderBy(milestone => milestone.SortOrder).ThenBy(milestone => milestone.RequiredCompletedDays);

    public MonthlyChallengeRewardMilestoneConfig? FindMilestone(string milestoneId) =>
        EnabledMilestones.FirstOrDefault(milestone => milestone.MilestoneId == milestoneId);

    /// <summary>
    /// Without RequiredStars the target comes from days, capped at what the month can give. With 3
    /// stars a day, 30 days ask for 90, but a month of 28 days lowers that to 84. The product is a
    /// long so that a huge configured number can't overflow before the cap.
    /// </summary>
    public IReadOnlyList<MonthlyChallengeRewardPresentation> BuildRewardPresentations(int daysInMonth) =>
    [
        .. from milestone in EnabledMilestones
           let asked = milestone.RequiredStars > 0
               ? milestone.RequiredStars
               : (long)milestone.RequiredCompletedDays * MonthlyChallengeStars.PerDay
           let required = (int)Math.Min(asked, daysInMonth * MonthlyChallengeStars.PerDay)
           select new MonthlyChallengeRewardPresentation(
               milestone, required, Saved.CountStars() >= required, Saved.ClaimedMilestoneIds.Contains(milestone.MilestoneId)),
    ];

    /// <summary>Only coins can be paid, so nothing else is queued to be celebrated.</summary>
    public void QueueReachedMilestones(int daysInMonth)
    {
        // Runs whenever the panel is built, so ids already queued are skipped.
        foreach (MonthlyChallengeRewardPresentation reward in BuildRewardPresentations(daysInMonth))
        {
            if (reward is { IsReached: true, IsClaimed: false }
                && MonthlyChallengeRewardService.IsCoins(reward.Milestone)
                && !Saved.PendingCelebrationMilestoneIds.Contains(reward.MilestoneId))
                Saved.PendingCelebrationMilestoneIds.Add(reward.MilestoneId);
        }
    }
}
