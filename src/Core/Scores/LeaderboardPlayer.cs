namespace Quorvanta.Core.Scores;

/// <summary>Who stands in one row of a board.</summary>
/// <param name="Rank">Counted from 1.</param>
/// <param name="Avatar">A key for the game's own pictures; never an address to load.</param>
public sealed record LeaderboardPlayer(int Rank, string Name, int Score, string Avatar, bool IsCurrentPlayer, string PlayFabID)
{
    private const int StandInLength = 6;

    /// <summary>What is shown for an account without a name.</summary>
    public static string StandInName(string playFabId) => playFabId[..Math.Min(StandInLength, playFabId.Length)];
}
