/*
 * Holds an item's popup settings as plain data without logic; the texts may be null.
 */
namespace Quorvanta.Core.Configuration;

public sealed class ShopBundleItemPopupModel
{
    public string? AutoPopup { get; set; }
    public bool ShowInHome { get; set; }
    public string? Title { get; set; }
    public string? Icon { get; set; }
    public string? Cover { get; set; }
    public string? Badge { get; set; }
}
