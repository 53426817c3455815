namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>A timed offer whose window opens when the player could first see it.</summary>
public class ShopRecurringItemModel : ShopBundleItemModel
{
    public double LastPurchaseLimitHour { get; set; }

    /// <summary>How long the window stays open.</summary>
    public double CooldownTimeHour { get; set; }
}
