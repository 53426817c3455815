namespace Quorvanta.Core.Configuration;

/// <summary>Anything the shop sells or gives away. Titles, icons and badges are references of the form "TABLE/KEY".</summary>
public class ShopItemModel
{
    /// <summary>The lasting identity, from which the keys of the records on this device are built.</summary>
    public string Uuid { get; set; } = "";

    /// <summary>The name that the store and analytics know the item by.</summary>
    public string Id { get; set; } = "";

    public string? Title { get; set; }
    public string? Icon { get; set; }
    public double Price { get; set; }
    public double Discount { get; set; }
    public string? CurrencyCode { get; set; }
    public bool IsFree { get; set; }
    public virtual int Coin { get; set; }
    public virtual bool RemoveAds { get; set; }
    public bool IsEnabled { get; set; }
    public string? Badge { get; set; }

    public bool HasValidPaymentConfiguration() =>
        double.IsFinite(Price) && (IsFree ? Price == 0 : Price > 0 && !string.IsNullOrWhiteSpace(CurrencyCode));

    /// <summary>Whether the item is on offer right now.</summary>
    public virtual bool IsValid() => IsOnSale;

    /// <summary>Never empty: a currency that the game cannot name is shown by its code.</summary>
    public string PriceWithCurrencySymbol() =>
        IsFree ? LocalizationUtils.GetLocalizedString(LocalizeStringKey.Common.Free)
        : LocalizationUtils.FormatPriceWithCurrency(Price, CurrencyCode) is { Length: > 0 } named ? named
        : $"{LocalizationUtils.AddDividerToNumber(Price)} {CurrencyCode}";

    /// <summary>Without coins, an item sells the end of the ads: never for nothing, and not to a player whose ads have ended.</summary>
    private protected bool IsOnSale =>
        IsEnabled && HasValidPaymentConfiguration() && (Coin > 0 || (Coin == 0 && RemoveAds && !IsFree && !Prefs.AreAdsRemoved));

    private protected bool WasPurchased => ShopRemoteConfigUtils.IsItemPurchasedBefore(Uuid);

    private protected bool HasReached(PurchaseLimitModel? limit) =>
        limit is { ActiveLimit: true, LimitCount: >= 0 }
        && ShopRemoteConfigUtils.CountOfItemPurchased(Uuid, limit.ResetInterval) >= limit.LimitCount;
}
