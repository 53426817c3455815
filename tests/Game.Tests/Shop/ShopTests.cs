/*
 * Follows the shop's list and the offers around it: which bundles are shown to whom, what each
 * entry pays, how timers and ads change them, and what a hint without coins leads to. Tests start
 * from AtHome, or from OutOfCoins when the offer inside a level is concerned, and set Config and
 * Prefs before opening the shop. Time is moved through the machine's clock, ads are finished by
 * hand, and results are read from the wallet, the screen and the events sent.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Shop;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;
using static Quorvanta.Game.Tests.Shop.ShopRig;

namespace Quorvanta.Game.Tests.Shop;

public sealed class ShopTests
{
    [Fact]
    public void Every_entry_of_the_sample_can_be_bought_or_claimed()
    {
        using HeadlessGame game = AtHome(levelNumber: 31);
        // With this count the welcome pack can become valid, as a later assertion in this test
        // requires.
        Prefs.InterstitialAdShownCount = 2;
        Prefs.FreeRewardHint = 0;
        game.OpenShop();
        Assert.Equal("bundle_free bundle_garden", game.Bundles);
        game.TapPrice("bundle_free");
        game.Advance(0.2);
        // The claimed bundle has already made room for the next one, so the rest of a double click
        // lands on a price that costs money. No till may open.
        game.TapAt(game.Find("bundle_season/Price").WorldCentre);
        game.Advance(0.5);
        Assert.False(game.Shows("TestPurchase"));
        Assert.Equal(("bundle_season bundle_garden", 390), (game.Bundles, Prefs.Coins));
        game.CloseShop();

        // With the welcome pack and the segment's bundle both available, the reopened list leads
        // with the welcome pack, where bundle_season stood before.
        Assert.True(Config.OccasionalBundles.WelcomePack!.IsValid() && Config.SegmentBundles.Items![0].CheckAndActiveBundle(out _));
        game.OpenShop();
        Assert.Equal("welcome_pack bundle_garden", game.Bundles);
        Assert.Equal("1d 23h", game.TextIn("welcome_pack/Timer"));
        game.SavePicture("shop/level-31");

        // The first purchase makes a spender, for whom the sample has no bundle.
        foreach (string bundle in (string[])["welcome_pack", "bundle_season", "bundle_garden"])
            game.Buy(bundle);
        // 390 coins plus 8,500 from the three bundles.
        Assert.Equal((8890, true, false), (Prefs.Coins, game.Get<AdManager>().IsRemovedAds, game.Shows("Shop/Bundles")));

        for (int pack = 1; pack <= 6; pack++)
        {
            game.Buy($"1405.05.android.coinPack{pack}");
            // The list stands at its top after each purchase, even when TapPrice had to scroll
            // down to the pack.
            Assert.Equal(0, game.Find("Shop/List").Get<ScrollView>().Offset);
        }
        game.TapPrice(FreePack);
        game.AdvanceUntil(() => game.TextIn("Shop/Coins") == "58,915");
        // The purchases bring 58,500. The other 415 are the 290 at the start, 100 from the free
        // bundle and 25 from the free pack, which do not count as purchased.
        Assert.Equal((58_915, 58_500), (Prefs.Coins, Prefs.PurchasedCoins));
    }

    [Fact]
    public void The_free_pack_pays_at_once_then_twice_for_an_ad_and_comes_back_a_day_after_the_first_claim()
    {
        using HeadlessGame game = AtHome(levelNumber: 30);
        Assert.True(game.Shows("Home/Coins/gift"));
        game.OpenShop();
        game.TapPrice(FreePack);
        // A second tap right after the claim must neither pay again nor start an ad.
        game.TapPrice(FreePack);
        Assert.Equal((315, 0), (Prefs.Coins, game.ScriptedAds.Ads.Count));
        Assert.False(game.Shows("Home/Coins/gift"));
        game.WaitFor("Coin Toast");
        Assert.True(Vector2.Distance(game.Find("Coin Toast").WorldCentre, game.Find(FreePack).WorldCentre) < 50);

        game.Machine.Clock.Advance(TimeSpan.FromHours(2));
        game.Advance(3);
        game.SavePicture("shop/free-pack-for-an-ad");
        game.TapPrice(FreePack);
        // An ad that is closed early pays nothing, and the claim stays open for the next tap.
        game.CloseAd();
        game.Advance(1);
        Assert.Equal(315, Prefs.Coins);

        // The ad pays though its entry is gone: with the shop closed, and with the list built anew.
        game.TapPrice(FreePack);
        game.Get<IUiManager>().HideAllViews();
        game.WatchAd();
        game.Advance(1);
        game.OpenShop();
        game.TapPrice(FreePack);
        // Claiming the free bundle while the ad runs changes the list, so the entry that started
        // the ad is replaced before the ad pays.
        game.Get<IFreeBundleClaimService>().TryClaim(FreeBundle);
        game.Advance(0.5);
        game.WatchAd();
        game.Advance(1);
        // 315 plus 25 for each of two ads and 100 for the free bundle.
        Assert.Equal(465, Prefs.Coins);
        // The day counts from the first claim, two hours and some seconds ago. Counted from the
        // last ad it would still be near 24 hours.
        Assert.StartsWith("21:59:", game.TextIn($"{FreePack}/Price"));
        game.SavePicture("shop/free-pack-used-up");
        Assert.Equal(["free", "rewarded_ad", "rewarded_ad"],
            game.Events.Where(sent => sent.Name == "dailyshop_reward_claimed").Select(sent => sent.Properties["claim_mode"]));

        game.CloseShop();
        game.OpenShop();
        game.TapPrice(FreePack);
        // A tap on the used-up pack must not stop its countdown, so the text has to differ a
        // second later.
        string before = game.TextIn($"{FreePack}/Price");
        game.Advance(1);
        Assert.NotEqual(before, game.TextIn($"{FreePack}/Price"));
        game.CloseShop();

        // The shop opens in the pack's last second, on a clock that moves between two readings.
        string uuid = Config.ShopConfig!.CoinItems![0].Uuid;
        game.Machine.Clock.Advance(TimeSpan.FromSeconds(ShopRemoteConfigUtils.RemainingTimeToActiveItem(uuid, 86_400) - 1));
        // Each reading of the clock moves it by one tick, so code that reads it twice and expects
        // equal times would be caught when the pack comes back.
        game.Machine.Clock.AutoAdvanceAmount = TimeSpan.FromTicks(1);
        game.OpenShop();
        game.WaitFor(Say("COMMON/BUTTON/FREE"), mostSeconds: 1);
        game.TapPrice(FreePack);
        Assert.Equal(490, Prefs.Coins);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_an_ad_or_when_it_fails_the_free_pack_says_so_and_pays_nothing(bool hasAd)
    {
        using HeadlessGame game = AtHome();
        game.OpenShop();
        // This first tap takes the free claim, 290 + 25 = 315, so that the next one needs an ad.
        game.TapPrice(FreePack);
        game.ScriptedAds.HasAds = hasAd;
        game.Advance(1);
        game.TapPrice(FreePack);
        if (hasAd)
            game.ScriptedAds.Ads[^1].Fail();

        game.WaitFor(Say("ALERT/VIDEO/UNAVAILABLE"));
        Assert.Equal(315, Prefs.Coins);
    }

    [Fact]
    public void The_shop_opens_before_it_is_known_whether_there_is_a_network()
    {
        using HeadlessGame game = AtHome();
        // The probe is still unanswered when the shop is opened; the assertion on FirstChecked
        // makes sure of that.
        game.Machine.Network.Delay(".probe.", seconds: 2.9);
        game.Restart();
        game.Advance(1);
        Assert.False(game.Get<IInternetConnectivityService>().FirstChecked);
        game.OpenShop();
        game.WaitFor("Shop/List", mostSeconds: 1);
    }

    /// <summary>
    /// At 3 seconds the bundle ends while the list is on the screen, at 0.2 while the shop is still
    /// opening.
    /// </summary>
    [Theory]
    [InlineData(3)]
    [InlineData(0.2)]
    public void A_special_bundle_that_runs_out_rebuilds_the_list_once(double secondsLeft)
    {
        using HeadlessGame game = AtHome(levelNumber: 30);
        int withdrawals = 0;
        game.Get<IPlayerMonetizationService>().OnUnavailableSegmentationOffer += () => withdrawals++;
        // Clears the way for bundle_season, which would otherwise stand behind the free bundle.
        FreeBundle.IsEnabled = false;
        SeasonBundle.ExpireAt = Now.AddSeconds(secondsLeft);
        game.Machine.Clock.AutoAdvanceAmount = TimeSpan.FromTicks(1);
        game.OpenShop();
        game.Advance(5);

        Assert.Equal(("bundle_garden", 1), (game.Bundles, withdrawals));
        // The garden bundle is offered once by each build, so 2 means exactly one rebuild, from
        // which bundle_season is missing.
        Assert.Equal((1, 2), (TimesOffered(game, "bundle_season"), TimesOffered(game, "bundle_garden")));
    }

    [Fact]
    public void The_list_appears_whole_and_a_build_that_was_left_behind_shows_nothing()
    {
        using HeadlessGame game = AtHome();
        var late = new TaskCompletionSource();
        // Holds back one picture, so that both builds of the list are still waiting when the shop
        // has been opened twice.
        game.App.Assets.BeforeLoad = key => key == "coins-6" ? late.Task : Task.CompletedTask;
        CoinItemModel odd = Config.ShopConfig!.CoinItems![2];
        (odd.Icon, odd.Badge, odd.CurrencyCode) = ("MENU_ASSETS/NONE", "MENU/NONE", "TRY");
        game.OpenShop();
        game.CloseShop();
        game.OpenShop();
        Assert.Equal((true, false), (game.Shows("Shop/Coins"), game.Shows("Shop/Price")));

        late.SetResult();
        game.WaitFor("Shop/List");
        // One free pack and six for sale make seven prices. If the abandoned build appeared as
        // well, there would be more.
        Assert.Equal((7, false), (game.FindAll("Shop/Price").Count(), game.Shows("Shop/Bundles")));
        Assert.Equal("27,500 TRY", game.TextIn($"{odd.Id}/Price"));
    }

    [Fact]
    public void A_hint_without_coins_leads_to_the_segments_bundle_then_to_the_lesson_then_to_the_shop()
    {
        using HeadlessGame game = OutOfCoins();
        Assert.True(game.ScriptedAds.ShowsBanner);
        game.Tap("Button-Hint");
        game.Advance(1);
        // The last digit is left off, because the offer's 24 hours have already run for a second
        // or so.
        Assert.Contains($"{Say("MENU/SHOP/BUNDLE/STARTER/TITLE")} +1,000 23:59:5", game.TextIn("GameplayBundleOffer"));
        Assert.False(game.ScriptedAds.ShowsBanner);
        game.Tap(Say("SHOP/OFFER/BACK"));
        game.Advance(0.5);
        // Going back closes the panel but not the offer, which the badge goes on showing.
        Assert.Equal((false, true), (game.Get<IUiManager>().IsPanelShowing, game.Shows("Main/Coins/Badge")));

        // A restart neither ends the offer nor makes it a second time.
        game.Restart();
        game.EnterLevel();
        game.Tap("Button-Hint");
        game.Advance(1);
        Assert.Equal((true, false), (game.Shows("TutorialPanel"), game.Shows("Shop")));
        game.DismissTutorial();

        game.Tap("Button-Hint");
        game.Advance(1);
        Assert.Equal("bundle_first_purchase bundle_free bundle_garden", game.Bundles);
        // Empties the occasional bundles, so that none of them takes the place of the segment's
        // bundle once it is bought.
        Config.OccasionalBundles.Items!.Clear();
        int withdrawals = 0;
        game.Get<IPlayerMonetizationService>().OnUnavailableSegmentationOffer += () => withdrawals++;
        game.Buy("bundle_first_purchase");
        game.Buy(SmallPack);
        // From zero, 1,000 for the bundle and 500 for the pack. The offer is withdrawn by the
        // first purchase and not once more by the second.
        Assert.Equal((1500, 1, false), (Prefs.Coins, withdrawals, game.Shows("Main/Coins/Badge")));
    }

    [Fact]
    public void A_hint_without_coins_and_without_a_network_says_why_there_is_none()
    {
        using HeadlessGame game = OutOfCoins();
        game.Machine.IsNetworkReachable = false;
        game.AdvanceUntil(() => game.Get<IInternetConnectivityService>().IsOffline);
        game.Tap("Button-Hint");
        game.WaitFor(Say("ALERT/NETWORK/UNAVAILABLE"), mostSeconds: 1);
    }

    [Fact]
    public void A_segment_bundle_that_would_end_at_once_does_not_stand_in_the_way_of_the_shop()
    {
        using HeadlessGame game = OutOfCoins();
        ShopSegmentItemModel starter = Config.SegmentBundles.Items![0];
        // With both spans at zero the offer would be over as it begins, so the hint has to go on
        // to the lesson and then to the shop.
        starter.CooldownTimeHour = starter.LastPurchaseLimitHour = 0;
        game.Tap("Button-Hint");
        game.Advance(1);
        Assert.True(game.Shows("TutorialPanel"));
        game.DismissTutorial();
        game.Tap("Button-Hint");
        game.WaitFor("Shop/List");
    }

    [Fact]
    public void While_the_welcome_pack_runs_no_offer_interrupts_a_level()
    {
        using HeadlessGame game = OutOfCoins();
        Prefs.InterstitialAdShownCount = 2;
        Assert.True(Config.OccasionalBundles.WelcomePack!.IsValid());
        game.Tap("Button-Hint");
        game.Advance(1);

        // The tap must not even start the segment's offer, or its time would run unseen behind the
        // lesson.
        Assert.Equal((true, false), (game.Shows("TutorialPanel"), Config.SegmentBundles.Items![0].IsValid()));
    }

    /// <summary>
    /// Buying pays 1000 and withdraws the offer, going to the shop leaves it running, and with no
    /// button the clock moves on by its whole 24 hours.
    /// </summary>
    [Theory]
    [InlineData("Price", 1000, 1)]
    [InlineData("OpenShop", 0, 0)]
    [InlineData(null, 0, 1)]
    public void The_offer_in_a_level_closes_when_it_is_bought_gives_way_to_the_shop_or_runs_out(string? button, int coins, int withdrawn)
    {
        using HeadlessGame game = OutOfCoins();
        int withdrawals = 0;
        game.Get<IPlayerMonetizationService>().OnUnavailableSegmentationOffer += () => withdrawals++;
        game.Tap("Button-Hint");
        game.Advance(1);

        if (button is null)
            game.Machine.Clock.Advance(TimeSpan.FromHours(24));
        else
            game.Tap($"GameplayBundleOffer/{button}");
        if (button == "Price")
            game.ConfirmPurchase();
        game.Advance(1);

        Assert.Equal(button == "OpenShop" ? "Shop" : null, game.Get<IUiManager>().CurrentPanelView?.ViewName);
        Assert.Equal((coins, withdrawn, false), (Prefs.Coins, withdrawals, game.Shows("GameplayBundleOffer")));
    }

    [Fact]
    public void The_entry_for_removing_ads_sells_just_that()
    {
        using HeadlessGame game = AtHome(levelNumber: 30);
        // The entry is put straight on the stage, outside the shop. Its object's name lets Buy
        // find it as remove_ads/Price.
        SceneObject row = game.App.Stage.Root.AddChild("remove_ads");
        row.Sorting = new Sorting(SortingLayers.Content);
        row.Add<ShopRemoveAdItem>().Initialize(Config.ShopConfig!.ShopRemoveAds!);
        game.Advance(0.5);
        Assert.Equal($"{Say("MENU/SHOP/BUNDLE/NO_ADS/TITLE")} 49,000 Toman", game.TextIn("remove_ads"));

        game.Buy("remove_ads");

        Assert.Equal((290, true), (Prefs.Coins, game.Get<AdManager>().IsRemovedAds));
    }

    /// <summary>
    /// Counts the offers reported for an entry, which tells how often the list was built with it.
    /// </summary>
    private static int TimesOffered(HeadlessGame game, string itemId) =>
        game.Events.Count(sent => sent.Name == "offer_shown" && Equals(sent.Properties["item_id"], itemId));

    private static HeadlessGame OutOfCoins() => PlayScreen.Open(31, scriptsAds: true, prepare: () =>
    {
        (Prefs.Coins, Prefs.FreeRewardHint) = (0, 0);
        // Forgets that the shop's lesson was seen, so the tests can meet it.
        App.Current.Store.Encrypted.DeleteKey("SeenTutorial_Shop");
    });
}
