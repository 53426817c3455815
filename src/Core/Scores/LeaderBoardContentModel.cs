namespace Quorvanta.Core.Scores;

/// <summary>A board as a page shows it.</summary>
/// <param name="AllPlayers">First place first.</param>
/// <param name="CurrentPlayer">Also when outside the rows; null when the service did not tell.</param>
public sealed record LeaderBoardContentModel(
    IReadOnlyList<CompactPlayerLeaderboardEntry> AllPlayers,
    CompactPlayerLeaderboardEntry? CurrentPlayer,
    LeaderboardPageType PageType,
    bool IsFromCache = false);
