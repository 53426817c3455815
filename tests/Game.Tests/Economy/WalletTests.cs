/*
 * Checks the coin balance from several sides: spending, the analytics report for a change, grants
 * still in flight, free bundles, spender segments and offer tracking. Each test starts its own
 * game, acts through CurrencyController or a service, and then reads the balance or the recorded
 * events. Expected sums build on the 290 coins that a new player has.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Headless;
using static Quorvanta.Game.Economy.CurrencyController;

namespace Quorvanta.Game.Tests.Economy;

public sealed class WalletTests
{
    /// <summary>
    /// A price of -5 counts as paid but must not add coins, so 290 stay. 290 empties the wallet,
    /// and 291 is refused without a partial charge.
    /// </summary>
    [Theory]
    [InlineData(-5, true, 290)]
    [InlineData(290, true, 0)]
    [InlineData(291, false, 290)]
    public void A_new_player_can_spend_what_they_have_and_no_more(int price, bool paid, int left)
    {
        using var game = HeadlessGame.StartEmpty();
        // This subscriber throws before the next one is reached; the balance change must still get
        // through to the second and must not fail the spending.
        OnBalanceChanged += _ => throw new InvalidOperationException();
        int shown = 290;
        OnBalanceChanged += _ => shown = GetDisplayBalance();

        Assert.Equal(paid, TrySpendCoin(price, "Boost", "MainLevelHint"));
        Assert.Equal((left, left), (GetBalance(), shown));
        // A sink event is expected just where coins really left: the negative price succeeds
        // without one.
        Assert.Equal(left < 290, game.Events.Any(sent => sent.Name == AnalyticsEventNames.EconomySink));
    }

    [Theory]
    [InlineData(10, "Reward", "Special Reward Video", "ad_reward gameplay_ad_reward ad_rewarded")]
    [InlineData(10, "Reward", "VideoContainDialog", "ad_reward videocontaindialog reward")]
    [InlineData(10, "Purchase", "Shop", "purchase purchase_coinpack purchase_completed")]
    [InlineData(-10, "Boost", "MainLevelHint", "hint hint_normal hint_used")]
    [InlineData(-10, "Penalty", "Server", "spend server penalty")]
    public void Every_change_is_reported_with_its_cause(int change, string reason, string source, string expected)
    {
        using var game = HeadlessGame.StartEmpty();
        // TrySpendCoin takes the amount as a positive number, so a loss of -10 is passed as 10.
        if (change > 0)
            GainCoin(change, reason, source);
        else
            TrySpendCoin(-change, reason, source);

        IReadOnlyDictionary<string, object> report = game.Events[^1].Properties;
        Assert.Equal(expected, $"{report["item_type"]} {report["item_id"]} {report["trigger_event"]}");
        // The amount is reported without its sign; the balance tells the direction, 300 after a
        // gain and 280 after a loss.
        Assert.Equal($"10 {290 + change}", $"{report["amount"]} {report["balance_after"]}");
    }

    [Fact]
    public void Coins_in_the_air_survive_a_killed_game()
    {
        using var game = HeadlessGame.Start();
        game.Get<ICoinGrantFlow>().Grant(50, origin: null, "Reward", "Spinner");
        game.Frame();
        // One frame after the grant the display still shows the old sum. After the kill it shows
        // 290 + 50, so the grant was stored before its coins landed.
        Assert.Equal(290, GetDisplayBalance());

        game.Restart(kill: true);

        Assert.Equal(340, GetDisplayBalance());
    }

    [Fact]
    public void A_free_bundle_pays_once_and_a_paid_one_never()
    {
        using var game = HeadlessGame.Start();
        var claims = game.Get<IFreeBundleClaimService>();
        var gift = new ShopBundleItemModel { Id = "gift", Uuid = "gift", IsEnabled = true, IsFree = true, Coin = 100 };
        var paid = new ShopBundleItemModel { Id = "paid", Uuid = "paid", IsEnabled = true, Price = 1, CurrencyCode = "USD", Coin = 100 };

        Assert.True(claims.TryClaim(gift).Succeeded);
        // The first claim is remembered under the Uuid, so the second finds the bundle unavailable
        // and the balance ends at 290 + 100.
        Assert.Equal("bundle_unavailable", claims.TryClaim(gift).FailureReason);
        Assert.Equal("bundle_is_not_free", claims.TryClaim(paid).FailureReason);
        Assert.Equal(390, GetBalance());
    }

    [Fact]
    public void Segments_follow_the_coins_bought()
    {
        using var game = HeadlessGame.Start();
        // The totals sit on both sides of the limits: 2999 is still a Spender and 3000 a
        // Medium_Spender; 59,999 is Loyal_Spender and 60,000 a Whale.
        int[] totals = [0, 1, 2999, 3000, 59_999, 60_000];

        Assert.Equal(["Not_Spender", "Spender", "Spender", "Medium_Spender", "Loyal_Spender", "Whale"], totals.Select(total =>
        {
            Prefs.PurchasedCoins = total;
            return game.Get<IPlayerMonetizationService>().PlayerSegment();
        }));
    }

    [Fact]
    public void Clicks_on_an_offer_are_attempts_under_one_impression()
    {
        using var game = HeadlessGame.Start();
        PurchaseAnalyticsContext offer = StoreEventHandler.TrackOfferShown("pack", "coinpack", "shop", price: 5, currency: " ");
        StoreEventHandler.Instance.TrackOfferClicked(offer);
        StoreEventHandler.Instance.TrackOfferClicked(offer);

        // The last three events are the showing and the two clicks. They share the impression and
        // replace the blank currency with UNKNOWN, while each click gets its own attempt id.
        IReadOnlyDictionary<string, object>[] reports = [.. game.Events.TakeLast(3).Select(sent => sent.Properties)];
        Assert.All(reports, report => Assert.Equal((offer.ImpressionId, "UNKNOWN"), (report["impression_id"], report["currency"])));
        Assert.NotEqual(reports[1]["purchase_attempt_id"], reports[2]["purchase_attempt_id"]);
    }
}
