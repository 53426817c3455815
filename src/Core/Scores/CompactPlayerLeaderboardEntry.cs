namespace Quorvanta.Core.Scores;

/// <summary>One row of a board.</summary>
/// <param name="Position">Counted from 0, as the service does.</param>
public sealed record CompactPlayerLeaderboardEntry(LeaderboardPlayer PlayerData, int Position, int StatValue);
