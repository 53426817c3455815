using Quorvanta.Game.PlayerData;

namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>The item that turns advertising off. It never gives coins, whatever the configuration says.</summary>
public sealed class ShopRemoveAdsModel : ShopItemModel
{
    public string? Description { get; set; }

    /// <summary>The index of the level that must be unlocked.</summary>
    public int Level { get; set; }

    public ShopBundleItemPopupModel? Popup { get; set; }

    public override int Coin
    {
        get => 0;
        set { }
    }

    public override bool RemoveAds
    {
        get => true;
        set { }
    }

    public bool IsAdsActive() => Prefs.MaxUnlockedLevel >= Level;

    public override bool IsValid() => IsOnSale && !string.IsNullOrEmpty(Uuid) && !WasPurchased && IsAdsActive();
}
