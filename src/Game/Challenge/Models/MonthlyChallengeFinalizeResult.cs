namespace Quorvanta.Game.Challenge;

/// <summary>Unless the attempt was processed, only the status means anything.</summary>
public sealed record MonthlyChallengeFinalizeResult(MonthlyChallengeFinalizeStatus Status)
{
    /// <summary>The attempt was reported as a success.</summary>
    public bool Completed { get; init; }

    public int CompletedDaysCount { get; init; }

    /// <summary>The day's best, of this attempt or an earlier one.</summary>
    public int Stars { get; init; }

    public int StarsBefore { get; init; }
    public int CoinsGranted { get; init; }
}
