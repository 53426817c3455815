/*
 * Adds a list of gifts to the inherited bundles.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "StaticBundles".</summary>
public sealed class StaticBundlesModel : ShopBundlesModel
{
    public List<GiftModel>? Gifts { get; set; } = [];
}
