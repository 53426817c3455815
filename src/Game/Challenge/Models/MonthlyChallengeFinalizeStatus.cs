/*
 * Outcome of ending an attempt; Duplicate means its result id was already processed.
 */
namespace Quorvanta.Game.Challenge;

public enum MonthlyChallengeFinalizeStatus { Processed, Duplicate, NoActiveAttempt, StaleAttempt, InvalidConfig }
