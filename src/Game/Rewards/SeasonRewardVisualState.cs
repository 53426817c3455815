/*
 * Names the three looks of a season reward, between which SeasonRewardVisualStateResolver chooses.
 */
namespace Quorvanta.Game.Rewards;

public enum SeasonRewardVisualState { InProgress, RewardReady, RewardClaimed }
