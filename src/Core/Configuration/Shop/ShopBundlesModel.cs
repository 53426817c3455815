namespace Quorvanta.Core.Configuration;

public abstract class ShopBundlesModel
{
    public List<ShopBundleItemModel>? Items { get; set; } = [];
}
