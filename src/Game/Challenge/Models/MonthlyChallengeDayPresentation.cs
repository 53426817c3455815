/*
 * A calendar cell ready for display, combining a day's stored progress with what the rules allow
 * on it. IsSuggested and IsLocked follow from State, while IsPlayable is set separately by the
 * code that builds the record.
 */
namespace Quorvanta.Game.Challenge;

public sealed record MonthlyChallengeDayPresentation
{
    public required int Day { get; init; }
    public required MonthlyChallengeDayState State { get; init; }
    public required int Stars { get; init; }
    public required bool IsToday { get; init; }
    public required bool IsPlayable { get; init; }
    public bool IsSelected { get; init; }
    public required int AttemptCount { get; init; }
    public required int MaxAttempts { get; init; }
    public required bool RequiresRewardedAd { get; init; }
    public required int CalendarRewardedAdEntryCount { get; init; }

    /// <summary>Null until the day is first started.</summary>
    public required string? ChallengeContentId { get; init; }

    public required string StartButtonText { get; init; }

    public bool IsSuggested => State == MonthlyChallengeDayState.SuggestedPreviousIncomplete;

    /// <summary>
    /// A lost day counts as locked, like a future one; a completed day does not.
    /// </summary>
    public bool IsLocked =>
        State is MonthlyChallengeDayState.FutureLocked or MonthlyChallengeDayState.Lost or MonthlyChallengeDayState.Unavailable;
}
