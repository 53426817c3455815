/*
 * Gives derived configuration sections their list of bundle offers, which may be null.
 */
namespace Quorvanta.Game.Economy.Catalogue;

public abstract class ShopBundlesModel
{
    public List<ShopBundleItemModel>? Items { get; set; } = [];
}
