/*
 * Answers the panel's questions about the current month and pays its milestones. Methods that need
 * the month go through OpenMonth, which loads the record, recovers it and finds the month in it;
 * they change that copy and must save it themselves. Reached milestones are queued by
 * GetPanelModel, listed by GetPendingMilestones and paid by ClaimPendingMilestone, while
 * ClaimReward pays one directly. The attempt being played is held apart from the record, in
 * MonthlyChallengeRuntimeContext.
 */
using Quorvanta.Game.Challenge.Rules.Saving;

namespace Quorvanta.Game.Challenge.Rules;

/// <inheritdoc cref="IMonthlyChallengeService"/>
public sealed partial class MonthlyChallengeService(MonthlyChallengeRewardService rewards, MonthlyChallengeChallengeLauncher launcher)
    : IMonthlyChallengeService
{
    private readonly RemoteConfigMonthlyChallengeConfigProvider _config = App.Shared<RemoteConfigMonthlyChallengeConfigProvider>();

    private static DateTime Now => TimeController.GetCurrentTime(DateTimeKind.Utc);

    public MonthlyChallengePanelModel GetPanelModel(int selectedDay)
    {
        (TrackToday today, MonthlyChallengeSaveData record, TrackMonth month) = OpenMonth();
        rewards.SettleUnclaimedMilestonesOfPastMonths(record, month);
        month.QueueReachedMilestones(today.DaysInMonth);
        // Saves without MarkUpdated: a new timestamp would make the text differ at each visit, and
        // the repository could no longer skip the write.
        PlayerPrefsMonthlyChallengeRepository.Save(record);
        return today.BuildPanelModel(month, selectedDay);
    }

    /// <summary>
    /// Queued ids whose milestone is no longer enabled, or doesn't pay coins, are left out but stay
    /// queued.
    /// </summary>
    public IReadOnlyList<MonthlyChallengeRewardMilestoneConfig> GetPendingMilestones()
    {
        TrackMonth month = OpenMonth().Month;
        return [.. month.EnabledMilestones.Where(milestone =>
            month.Saved.PendingCelebrationMilestoneIds.Contains(milestone.MilestoneId)
            && MonthlyChallengeRewardService.IsCoins(milestone))];
    }

    public bool ClaimPendingMilestone(string milestoneId)
    {
        (_, MonthlyChallengeSaveData record, TrackMonth month) = OpenMonth();
        // Leaving the queue comes before the payment, so a second claim of the same id finds
        // nothing and returns false.
        if (!month.Saved.PendingCelebrationMilestoneIds.Remove(milestoneId))
            return false;

        bool isPaid = rewards.PayMilestone(month, milestoneId, PayoutSource.MonthlyChallengeClaim);
        // Saved even if the payment failed. GetPanelModel queues the milestone again as long as it
        // is reached and unclaimed.
        SaveChanged(record, month.Saved);
        return isPaid;
    }

    public MonthlyChallengeRewardClaimResult ClaimReward(string milestoneId)
    {
        (TrackToday today, MonthlyChallengeSaveData record, TrackMonth month) = OpenMonth();
        MonthlyChallengeRewardPresentation? reward =
            month.BuildRewardPresentations(today.DaysInMonth).FirstOrDefault(reward => reward.MilestoneId == milestoneId);
        if (reward is null)
            return new(null, "Missing milestone");
        if (reward.IsClaimed || !reward.IsReached)
            return new(reward.Milestone, reward.IsClaimed ? "Already claimed" : "Milestone not reached");
        // A failed payment returns before the save, unlike in ClaimPendingMilestone.
        if (!rewards.PayMilestone(month, milestoneId, PayoutSource.MonthlyChallenge, today.Date.Day))
            return new(reward.Milestone, "Reward grant failed");

        SaveChanged(record, month.Saved);
        return new(reward.Milestone);
    }

    public bool HasPlayedToday()
    {
        var today = new TrackToday(_config.GetValidatedConfig());
        if (!today.Config.IsEnabled || !today.Track.IsEnabled)
            return false;

        // Takes the latest start in any stored month of the track. The cast to long? makes Max
        // return null for a track without days, where it would otherwise throw; null then becomes
        // 0, meaning never played.
        long lastStart = PlayerPrefsMonthlyChallengeRepository.Load().Tracks.Find(track => track.TrackId == today.Track.TrackId)?.Months
            .SelectMany(month => month.Days).Max(day => (long?)day.LastStartedTimestamp) ?? 0;
        try
        {
            // Both dates are on the track's calendar, so a start counts for the track's day and
            // not for the UTC day.
            return lastStart > 0 && today.Calendar.GetDate(new DateTime(lastStart, DateTimeKind.Utc), today.Track) == today.Date;
        }
        catch (ArgumentOutOfRangeException e)
        {
            MyDebug.LogWarning($"[MonthlyChallenge] Invalid LastStartedTimestamp ignored: {e.Message}");
            return false;
        }
    }

    public bool HasActiveAttempt() => MonthlyChallengeRuntimeContext.IsMonthlyAttemptActive;

    public MonthlyChallengeAttemptContext? GetActiveAttempt() => MonthlyChallengeRuntimeContext.ActiveAttempt;

    public void ClearRuntimeAttempt() => MonthlyChallengeRuntimeContext.Clear();

    /// <summary>
    /// The month must belong to the record, and is stamped first so that the new time is part of
    /// what is written.
    /// </summary>
    private static void SaveChanged(MonthlyChallengeSaveData record, MonthlyChallengeMonthSaveData month)
    {
        month.MarkUpdated();
        PlayerPrefsMonthlyChallengeRepository.Save(record);
    }

    private (TrackToday Today, MonthlyChallengeSaveData Record, TrackMonth Month) OpenMonth()
    {
        var today = new TrackToday(_config.GetValidatedConfig());
        MonthlyChallengeSaveData record = LoadAndRecover(today);
        return (today, record, today.MonthIn(record));
    }
}
