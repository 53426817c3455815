namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>An offer for one spender segment. It is valid only inside a window, and windows come again.</summary>
public sealed class ShopSegmentItemModel : ShopBundleItemModel
{
    public string? SpenderType { get; set; }

    /// <summary>The quiet time after any purchase, and after a missed window.</summary>
    public double LastPurchaseLimitHour { get; set; }

    /// <summary>How long a window stays open.</summary>
    public double CooldownTimeHour { get; set; }
}
