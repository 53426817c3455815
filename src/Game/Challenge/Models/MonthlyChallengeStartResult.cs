/*
 * Answers a request to start a day with either the new attempt's context or the reason for a
 * refusal. Success is derived from the context alone, so the two cannot disagree.
 */
using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Challenge;

public sealed record MonthlyChallengeStartResult(
    MonthlyChallengeAttemptContext? AttemptContext, MonthlyChallengeStartFailureReason FailureReason = default, string? Message = null)
{
    [MemberNotNullWhen(true, nameof(AttemptContext))]
    public bool Success => AttemptContext is not null;

    public string? AttemptId => AttemptContext?.AttemptId;

    public static MonthlyChallengeStartResult Failed(MonthlyChallengeStartFailureReason reason, string? message = null) =>
        new(null, reason, message);
}
