/*
 * Groups the shop's general settings as plain data; a part may be null, so readers check first.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "ShopConfig".</summary>
public sealed class ShopDataModel
{
    public StoreInfoConfig? StoreInfo { get; set; }
    public List<CoinItemModel>? CoinItems { get; set; }
    public ShopRemoveAdsModel? ShopRemoveAds { get; set; }
    public StoreUrlsConfig? Urls { get; set; }
}
