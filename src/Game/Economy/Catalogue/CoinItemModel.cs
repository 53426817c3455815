namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>A pack of coins.</summary>
public sealed class CoinItemModel : ShopItemModel
{
    public PurchaseLimitModel? PurchaseLimit { get; set; }
}
