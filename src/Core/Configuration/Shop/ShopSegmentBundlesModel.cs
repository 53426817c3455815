namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "SegmentBundles".</summary>
public sealed class ShopSegmentBundlesModel
{
    public List<ShopSegmentItemModel>? Items { get; set; } = [];
}
