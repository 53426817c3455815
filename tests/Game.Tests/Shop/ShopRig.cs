namespace Quorvanta.Game.Tests.Shop;

internal static class ShopRig
{
    private static RemoteConfigController Config => RemoteConfigController.Instance;

    /// <summary>Both kinds of bundle, whatever the player's level.</summary>
    public static void OfferEverything()
    {
        ShopBundleItemModel season = Config.OccasionalBundles.Items![0];
        (season.Level, season.ExpireAt) = (0, TimeController.GetCurrentTime(DateTimeKind.Local).AddHours(18.4));
        Config.StaticBundles.Items![1].Level = 0;
    }

    public static ShopSegmentItemModel StarterPack()
    {
        ShopSegmentItemModel starter = Config.SegmentBundles.Items![0];
        starter.ExpireAt = TimeController.GetCurrentTime(DateTimeKind.Local).AddHours(24);
        return starter;
    }
}
