/*
 * Selects the prize; Prizes.CoinsOf gives 0 for General and DailyLeaderboardReward.
 */
namespace Quorvanta.Game.Rewards;

public enum ClaimRewardType
{
    General,
    SeasonReward,
    StreakReward,
    DailyLeaderboardReward,
    WeeklyLeaderboardReward,
}
