/*
 * Lists the three states in which a season's reward can appear.
 */
namespace Quorvanta.Game.Play.Ending;

public enum SeasonRewardVisualState { InProgress, RewardReady, RewardClaimed }
