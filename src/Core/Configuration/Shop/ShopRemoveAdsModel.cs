namespace Quorvanta.Core.Configuration;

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
        set => Refuse("Coin", value, Coin);
    }

    public override bool RemoveAds
    {
        get => true;
        set => Refuse("Remove Ads", value, RemoveAds);
    }

    public bool IsAdsActive() => Prefs.MaxUnlockedLevel >= Level;

    public override bool IsValid() => IsOnSale && !string.IsNullOrEmpty(Uuid) && !WasPurchased && IsAdsActive();

    private static void Refuse<T>(string member, T value, T fixedValue) where T : IEquatable<T>
    {
        // The cached configuration holds the fixed values themselves; reading those back is no mistake.
        if (!value.Equals(fixedValue))
            MyDebug.Info($"{member} is not allow to set {value}!");
    }
}
