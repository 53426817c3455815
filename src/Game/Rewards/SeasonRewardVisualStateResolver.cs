/*
 * Chooses a season reward's look by the first test that matches: outside the current season it is
 * RewardClaimed, and 5 of 10 is InProgress even with a reward pending.
 */
namespace Quorvanta.Game.Rewards;

public static class SeasonRewardVisualStateResolver
{
    public static SeasonRewardVisualState Resolve(bool isCurrentSeason, int currentProgress, int maxProgress, bool hasPendingReward) =>
        !isCurrentSeason ? SeasonRewardVisualState.RewardClaimed
        : currentProgress < maxProgress ? SeasonRewardVisualState.InProgress
        : hasPendingReward ? SeasonRewardVisualState.RewardReady
        : SeasonRewardVisualState.RewardClaimed;
}
