/*
 * Carries the identity, rules and starting stars of one challenge attempt as values that must be
 * given at creation and cannot be reassigned afterwards. MonthlyChallengeRuntimeContext holds it
 * while the attempt is active and then as the last finished one, and derives the progression level
 * from its track, calendar and date members.
 */
namespace Quorvanta.Core.Levels;

/// <summary>One timed play of one challenge day, with the rules as they stood when it began.</summary>
public sealed record MonthlyChallengeAttemptContext
{
    public required string TrackId { get; init; }
    public required string CalendarId { get; init; }
    public required int CalendarYear { get; init; }
    public required int CalendarMonth { get; init; }
    public required int Day { get; init; }
    public required string AttemptId { get; init; }
    public required string ChallengeContentId { get; init; }

    /// <summary>Picks the day's level.</summary>
    public required DateTime SelectedGregorianDate { get; init; }

    public required MonthlyChallengeEntryFlow EntryFlow { get; init; }
    public required int BaseGameplayDurationSeconds { get; init; }
    public required int ExtraTimeDurationSeconds { get; init; }
    public required bool ExtraTimeRewardedAdEnabled { get; init; }
    public required int ExtraTimeCoinCost { get; init; }
    public required int MaxContinuesPerAttempt { get; init; }
    public required int StarsBefore { get; init; }
    /// <summary>
    /// Both lists are held by reference: a change by their owner would show in a running attempt,
    /// and record equality compares the references, not the items.
    /// </summary>
    public required IReadOnlyList<double> StarProgressThresholds { get; init; }
    public required IReadOnlyList<int> StarCoinRewards { get; init; }
    public required bool RetryRequiresRewardedAd { get; init; }
}
