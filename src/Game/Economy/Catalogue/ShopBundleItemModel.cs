namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>An offer that may be bound to a level, a span of time and a number of purchases.</summary>
public class ShopBundleItemModel : ShopItemModel
{
    public PurchaseLimitModel? PurchaseLimit { get; set; }

    /// <summary>The index of the level that must be unlocked.</summary>
    public int Level { get; set; }

    /// <summary>The zero date stands for "not set", here and in <see cref="StartAt"/>.</summary>
    public DateTime ExpireAt { get; set; }

    public DateTime StartAt { get; set; }
    public ShopBundleItemPopupModel? Popup { get; set; }

    public bool HasValidFreeBundleConfiguration() => !(IsFree && RemoveAds);
}
