namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "SpenderSegmentation": the segments, from the least bought coins to the most.</summary>
public sealed class SpenderSegmentation
{
    public List<SpenderPurchasedCoin>? SpendersPurchasedCoins { get; set; } = [];
}
