/*
 * Reasons for refusing to start a day. None comes first and is therefore the default, which a
 * successful result carries without setting it.
 */
namespace Quorvanta.Game.Challenge;

/// <summary>Analytics is sent these names.</summary>
public enum MonthlyChallengeStartFailureReason
{
    None,
    FeatureDisabled,
    InvalidConfig,
    TrackUnavailable,
    FutureDay,
    PreviousMonth,
    CompletedNotReplayable,
    LostNotRecoverable,
    MaxAttemptsReached,
    InsufficientCoins,
    SpendFailed,
    MissingChallengeContent,
    RewardedAdRequired,
    RewardedAdUnavailable,
    CalendarAdEntryLimitReached,
    FailedRetryUnavailable,
}
