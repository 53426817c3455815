/*
 * Checks sections of the shop configuration and answers only true or false, without saying which
 * entry failed. A missing section fails, whereas a bundle section with a null or empty list
 * passes. The three bundle checks share one rule per item, and the segmentation check walks its
 * bounds in order.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>
/// What a shop section must satisfy before the configuration accepts it. The document comes from outside, so a list may hold nulls here.
/// </summary>
public static class ShopConfigValidator
{
    public static bool IsValidBundles(ShopBundlesModel? config) => config is not null && AreValidItems(config.Items);

    public static bool IsValidOccasionalBundles(ShopOccasionalBundlesModel? config) =>
        config is not null && AreValidItems(config.Items) && (config.WelcomePack is null || IsStructurallyValidItem(config.WelcomePack));

    public static bool IsValidSegmentBundles(ShopSegmentBundlesModel? config) =>
        config is not null
        && AreValidItems(config.Items)
        && (config.Items ?? []).All(item => !string.IsNullOrWhiteSpace(item.SpenderType));

    public static bool IsValidSpenderSegmentation(SpenderSegmentation? config)
    {
        if (config?.SpendersPurchasedCoins is not { } segments)
            return false;

        // Starting below zero lets the first bound be 0. Bounds 0, 100, -1 pass, because -1 is
        // exempt in last place; 100, 100 fails, as does -1 before the last.
        int previous = -1;
        for (int i = 0; i < segments.Count; i++)
        {
            if (segments[i] is not { } segment || string.IsNullOrWhiteSpace(segment.SpenderType))
                return false;
            bool isOpenEnded = i == segments.Count - 1 && segment.PurchasedCoins == SpenderPurchasedCoin.OpenEnded;
            if (!isOpenEnded && segment.PurchasedCoins <= previous)
                return false;
            previous = segment.PurchasedCoins;
        }

        return true;
    }

    private static bool AreValidItems(IEnumerable<ShopBundleItemModel?>? items) => items is null || items.All(IsStructurallyValidItem);

    /// <summary>
    /// A disabled item may lack a valid price, but its identities and free-bundle settings must
    /// still hold.
    /// </summary>
    private static bool IsStructurallyValidItem(ShopBundleItemModel? item) =>
        item is not null
        && !string.IsNullOrWhiteSpace(item.Id)
        && !string.IsNullOrWhiteSpace(item.Uuid)
        && item.HasValidFreeBundleConfiguration()
        && (!item.IsEnabled || item.HasValidPaymentConfiguration());
}
