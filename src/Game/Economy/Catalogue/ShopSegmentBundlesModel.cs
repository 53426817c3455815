/*
 * Holds the offers made to spender segments; the list may be null.
 */
namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>The configuration section "SegmentBundles".</summary>
public sealed class ShopSegmentBundlesModel
{
    public List<ShopSegmentItemModel>? Items { get; set; } = [];
}
