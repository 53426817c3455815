using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>An account's coins, as one answer of the service told them.</summary>
/// <param name="Shares">Entries of <paramref name="Coins"/>: those asked about, and the latest. Null where the service keeps none.</param>
public sealed record AccountBalance(int Coins, CoinShares? Shares = null)
{
    /// <summary>From the result of a server function; null when that names no balance.</summary>
    public static AccountBalance? Read(JsonNode? result) =>
        result.Number("serverCoins") is >= 0 and int coins ? new(coins, CoinShares.Read(result.Member("coinShares"))) : null;
}
