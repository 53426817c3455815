namespace Quorvanta.Game.Leaderboard;

/// <summary>What the places of a week pay. The account service pays by a copy of this table.</summary>
public static class LeaderboardPrizes
{
    /// <summary>Each step covers the ranks after the previous step's, up to its own last rank.</summary>
    public static IReadOnlyList<(int LastRank, int Coins)> Steps { get; } = [(1, 1000), (2, 700), (3, 500), (10, 200)];

    public static int GetPrizeBaseOnRank(int rank) => Steps.FirstOrDefault(step => rank <= step.LastRank).Coins;

    /// <summary>The rank whose gift box suits an amount, which may be the sum of several weeks.</summary>
    public static int BoxRankOf(int coins) => 1 + Steps.Count(step => coins < step.Coins);
}
