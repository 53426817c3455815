/*
 * Buys a bundle through StoreEventHandler, which completes after ConfirmPurchase, and checks the
 * coins, the announcement and the ad removal that follow.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Headless;
using static Quorvanta.Game.Economy.CurrencyController;

namespace Quorvanta.Game.Tests.Economy;

public sealed class PurchaseTests
{
    [Fact]
    public void A_bought_bundle_pays_removes_ads_and_counts_as_a_purchase()
    {
        using var game = HeadlessGame.Start();
        string? announced = null;
        StoreEventHandler.OnPurchased += id => announced = id;

        StoreEventHandler.Instance.BuyItem("bundle_garden", null);
        game.ConfirmPurchase();

        // A new player's 290 coins plus 3000 from the bundle.
        Assert.Equal((3290, "bundle_garden"), (GetBalance(), announced));
        Assert.True(game.Get<AdManager>().IsRemovedAds);
    }
}
