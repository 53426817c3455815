namespace Quorvanta.Core.Configuration;

public sealed class SpenderPurchasedCoin
{
    /// <summary>The bound of a last segment that has none.</summary>
    public const int OpenEnded = -1;

    public string SpenderType { get; set; } = "";

    /// <summary>The segment's upper bound: inclusive for the first segment, exclusive for the others.</summary>
    public int PurchasedCoins { get; set; }
}
