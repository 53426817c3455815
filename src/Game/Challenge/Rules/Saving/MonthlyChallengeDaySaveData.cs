/*
 * What is stored about one day of a month: its attempts, its last result, its stars and what was
 * paid for them. Start fills in a new attempt, and TrackToday reads the state of the day from it.
 * Setters marked AllowNull turn a null from the JSON into an empty value, so readers need no null
 * checks.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge.Rules.Saving;

/// <summary>Timestamps are UTC ticks, and 0 until they are set.</summary>
public sealed class MonthlyChallengeDaySaveData
{
    /// <summary>
    /// Counted from 1, and the key by which FindDay looks up the entry.
    /// </summary>
    public int Day { get; set; }
    public int AttemptCount { get; set; }
    public MonthlyChallengeStoredDayStatus Status { get; set; }

    [AllowNull]
    public string ChallengeContentId { get; set => field = value ?? ""; } = "";

    [AllowNull]
    public string CurrentAttemptId { get; set => field = value ?? ""; } = "";

    [AllowNull]
    public List<string> ProcessedAttemptIds { get; set => field = value ?? []; } = [];

    [AllowNull]
    public List<string> ProcessedResultIds { get; set => field = value ?? []; } = [];

    public long LastStartedTimestamp { get; set; }
    public long CompletionTimestamp { get; set; }
    public MonthlyChallengeAttemptResultStatus LastResult { get; set; }
    public string? LastResultId { get; set; } = "";
    public bool CurrentDayFreeEntryConsumed { get; set; }
    public int CalendarRewardedAdEntryCount { get; set; }
    public bool CompletionRewardGranted { get; set; }

    /// <summary>The best of all attempts.</summary>
    public int Stars { get; set; }

    /// <summary>How many of the stars have been paid.</summary>
    public int StarsRewarded { get; set; }
}
