/*
 * Turns stars and milestones into coins. Both kinds of payment go through GrantReward, which hands
 * the coins to the grant flow and reports them to analytics. StarsRewarded and ClaimedMilestoneIds
 * are what stop a second payment, and they change only in memory here, so a payment whose record
 * is not saved afterwards could be made again.
 */
using Quorvanta.Game.Challenge.Rules.Saving;
using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Challenge.Rules;

/// <summary>Pays stars and milestones, each once, and marks them as paid in the record that the caller then saves.</summary>
public sealed class MonthlyChallengeRewardService(ICoinGrantFlow coinGrantFlow)
{
    /// <summary>
    /// GrantReward recognises star payments by this prefix, so a milestone id that began with it
    /// would be reported as one.
    /// </summary>
    private const string StarRewardPrefix = "stars_";

    public static bool IsCoins(MonthlyChallengeRewardMilestoneConfig reward) => reward.RewardType.ToUpperInvariant() is "COIN" or "COINS";

    /// <summary>Answers the coins paid.</summary>
    public int PayNewStars(TrackMonth month, MonthlyChallengeDaySaveData day, PayoutSource source)
    {
        // Also ends here when a replay did not beat the day's earlier best.
        if (day.StarsRewarded >= day.Stars)
            return 0;

        // Pays only the stars not yet paid: with rewards [10, 20, 30], rising from 1 star to 3
        // pays 20 + 30 = 50.
        int coins = month.Track.StarCoinRewards.Take(day.Stars).Skip(day.StarsRewarded).Sum();
        // The star count at the end gives a later payment for the same day its own id, such as
        // stars_1403_7_5_2 and then stars_1403_7_5_3.
        string id = $"{StarRewardPrefix}{month.Saved.CalendarYear}_{month.Saved.CalendarMonth}_{day.Day}_{day.Stars}";
        GrantReward(new() { MilestoneId = id, RewardAmount = coins }, source, month, day.Day);
        day.StarsRewarded = day.Stars;
        day.CompletionRewardGranted |= day.Stars >= MonthlyChallengeStars.PerDay;
        return coins;
    }

    /// <param name="day">For analytics.</param>
    public bool PayMilestone(TrackMonth month, string milestoneId, PayoutSource source, int day = 0)
    {
        // Payment is the last condition, so an unknown or already claimed milestone does not reach
        // it. The id is recorded only after the payment succeeds.
        if (month.FindMilestone(milestoneId) is not { } milestone || month.Saved.ClaimedMilestoneIds.Contains(milestoneId)
            || !GrantReward(milestone, source, month, day))
            return false;

        month.Saved.ClaimedMilestoneIds.Add(milestoneId);
        return true;
    }

    public void SettleUnclaimedMilestonesOfPastMonths(MonthlyChallengeSaveData record, TrackMonth current)
    {
        // Each calendar that the track has had is an entry of its own.
        IEnumerable<MonthlyChallengeMonthSaveData> months =
            record.Tracks.Where(track => track.TrackId == current.Track.TrackId).SelectMany(track => track.Months);
        // The current month is left out, as its waiting milestones are still the player's to
        // claim.
        foreach (MonthlyChallengeMonthSaveData past in months.Where(month => month != current.Saved))
        {
            // The copy keeps the current track's rules and swaps in the past month's record, which
            // receives the claimed ids.
            foreach (string id in past.PendingCelebrationMilestoneIds)
                PayMilestone(current with { Saved = past }, id, PayoutSource.MonthlyChallengeAuto);
            // Emptied whatever PayMilestone answered, so an id that could not be paid is not tried
            // again.
            past.PendingCelebrationMilestoneIds.Clear();
        }
    }

    private bool GrantReward(MonthlyChallengeRewardMilestoneConfig reward, PayoutSource source, TrackMonth month, int day)
    {
        // Counts as granted, so that PayMilestone can mark it as claimed; no coins move and no
        // event is sent.
        if (reward.RewardAmount <= 0)
            return true;
        if (!IsCoins(reward))
        {
            MyDebug.LogWarning($"[MonthlyChallenge] Unsupported reward type '{reward.RewardType}' for milestone '{reward.MilestoneId}'.");
            // The refusal keeps PayMilestone from marking the milestone as claimed.
            return false;
        }

        bool isForStars = reward.MilestoneId.StartsWith(StarRewardPrefix, StringComparison.Ordinal);
        // One id links the coin grant to the analytics event below.
        string transactionId = RevenueAnalytics.NewAttemptId();
        // Star payments share one item id, while milestones are told apart by theirs. A configured
        // item id replaces either.
        string itemId = !string.IsNullOrWhiteSpace(reward.RewardItemId) ? reward.RewardItemId
            : $"monthly_challenge_{(isForStars ? "completion_reward" : reward.MilestoneId)}";
        // For completions and claims the visible balance waits, because the caller presents the
        // coins. Automatic payments are neither animated nor deferred.
        coinGrantFlow.Grant(
            reward.RewardAmount, origin: null, "Reward", source.ToString(), animate: source == PayoutSource.MonthlyChallenge,
            economyAnalyticsContext: EconomyAnalyticsContext.MonthlyChallengeReward(itemId, transactionId),
            deferVisualUpdate: source is PayoutSource.MonthlyChallengeCompletion or PayoutSource.MonthlyChallengeClaim);

        // Stars are tested first, so those paid automatically are also reported as a completion.
        string claimMode = isForStars ? "completion" : source == PayoutSource.MonthlyChallengeAuto ? "milestone_auto" : "milestone_manual";
        ProductAnalytics.TrackMonthlyChallengeRewardGranted(
            month.Track.TrackId, month.Track.CalendarId, month.Saved.CalendarYear, month.Saved.CalendarMonth, day,
            reward.MilestoneId, reward.RewardType, reward.RewardAmount, claimMode, transactionId, month.Saved.CompletedDaysCount);
        return true;
    }
}
