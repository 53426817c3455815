namespace Quorvanta.Core.Configuration;

public abstract class ShopBundlesModel
{
    public List<ShopBundleItemModel>? Items { get; set; } = [];

    /// <summary>The one that the shop lists.</summary>
    public virtual ShopBundleItemModel? FindForShop() => Items?.Find(bundle => bundle.IsValid());
}
