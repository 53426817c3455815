/*
 * Checks the prompts, gifts and offers of the home screen: when they open by themselves, how they
 * look, what they pay or sell, and when they go away. A test calls Start, which prepares a player
 * at a given level, may change the configuration and leaves the game on the home screen. It then
 * taps through the game or restarts it and compares the prompt, the coins and the offer buttons.
 * Restart begins a new run on the same machine, and with kill it stands for a game that was cut
 * off. A player starts with 290 coins, on which the expected sums build.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.LiveOps;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Store;

namespace Quorvanta.Game.Tests.LiveOps;

public sealed class LiveOffersTests : IDisposable
{
    private TestMachine _machine = null!;
    private HeadlessGame _game = null!;

    /// <summary>
    /// The names come in the order of the scene tree, so comparing this list checks the order of
    /// the offers as well as their presence.
    /// </summary>
    private string[] Buttons => [.. _game.Find("Home/LiveOps").FindInChildren<LiveOpsButton>().Select(button => button.Object.Name)];

    /// <summary>
    /// Both fields are set only by Start, so a test has to call it. The game goes first because it
    /// runs on the machine.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void A_run_brings_the_wheel_and_the_gift_and_leaves_the_offers_for_the_next_runs()
    {
        Start(level: 16, prompts: true);
        Assert.Equal("Spinner", _game.Prompt());
        Assert.Equal("GiftPopup", _game.VisitHome());
        string[] opened = [.. _game.Events.Select(sent => sent.Name).Where(name => name.Contains("_opened"))];
        // The last two events show that the home screen reports itself before the popup it opens.
        Assert.Equal(["screen_opened", "popup_opened"], opened[^2..]);
        _game.Tap("Claim");
        // The wheel and the gift were the two prompts of this run, so a third visit brings none.
        Assert.Equal("", _game.VisitHome());

        _game.Restart();
        Assert.Equal(["RemoveAdsPopup", ""], [_game.Prompt(), _game.VisitHome()]);

        _game.Restart();
        Assert.Equal("", _game.Prompt());
        // The ads of a day decide about this offer: nothing came in this run until the count was
        // raised to 3.
        Prefs.InterstitialAdShownAtDay = 3;
        Assert.Equal("RemoveAdsOffer", _game.VisitHome());
        _game.Tap("RemoveAdsOffer/Shop");
        // Going to the shop has to close the offer, or it would still lie there when the shop is
        // left.
        Assert.Equal(("Shop", false), (_game.Prompt(), _game.Shows("RemoveAdsOffer")));
    }

    [Fact]
    public void A_gift_that_waits_through_a_change_of_language_pays_once()
    {
        // Two prompts are all that a run has, so the gift has to wait unseen.
        Start(level: 3, prompts: true, prepare: () => Prefs.GameUpdateReward = 10);
        Assert.Equal("Message", _game.Prompt());
        _game.Tap("Message/Action");
        _game.SwitchLanguage("Turkish");

        Assert.Equal("GiftPopup", _game.Prompt());
        // The place is kept because the button may be gone after the first tap, and the second has
        // to land on the same spot.
        Vector2 claim = _game.Find("Claim").WorldCentre;
        _game.TapAt(claim);
        _game.TapAt(claim);
        // The start of 290, the update reward of 10 and a single gift of 100 make 400.
        Assert.Equal(("", 400), (_game.VisitHome(), Prefs.Coins));
        // A kill leaves no time for a late save, so the same result shows that the claim was
        // already stored.
        _game.Restart(kill: true);
        Assert.Equal(("", 400), (_game.Prompt(), Prefs.Coins));
    }

    [Fact]
    public void The_gift_has_its_firework_then_its_fanfare_and_closed_unclaimed_it_gives_the_music_back_and_comes_again()
    {
        Start(level: 3, prompts: true);
        // Two seconds are long enough for both sounds to have begun, and the list keeps the order
        // in which they played.
        _game.Advance(2);
        Assert.Equal(["Firework", "Gift"], _game.App.Audio.Played.Select(sound => sound.Name).Where(name => name is "Firework" or "Gift"));
        Assert.False(Music.Instance.IsPlaying);

        _game.Press(Key.Escape);
        // Still 290 coins, so closing is not claiming, and that is why the next visit offers the
        // gift again.
        Assert.Equal(("", true, 290), (_game.Prompt(), Music.Instance.IsPlaying, Prefs.Coins));
        Assert.Equal("GiftPopup", _game.VisitHome());
    }

    /// <summary>
    /// The two times leave the ending at an early and at a later moment, so that coins could be in
    /// different stages of their flight.
    /// </summary>
    [Theory]
    [InlineData(0.1)]
    [InlineData(1.3)]
    public void No_coin_of_the_level_crosses_the_gift_of_a_player_who_goes_on_at_once(double secondsAtEnding)
    {
        Start(level: 3, prompts: true);
        _game.Advance(1);
        // The gift opens on arrival and is closed unclaimed, so that it is due again after the
        // level.
        _game.Press(Key.Escape);
        _game.TapWhenReady("Home/Play");
        _game.FinishLevel(secondsAtEnding);
        _game.TapWhenReady("Win/Next");
        _game.WaitFor("GiftPopup/Claim");
        for (int frame = 0; frame < 60; frame++)
        {
            Assert.False(_game.Shows("Coin Toast") || _game.Shows("Flying Coin"));
            _game.Frame();
        }

        // The balance on display has caught up with the saved one, so dropping the flying coins
        // has lost none from the counter.
        Assert.Equal(Prefs.Coins, CurrencyController.GetDisplayBalance());
    }

    [Fact]
    public void The_tester_opens_its_popups_and_its_gift_pays_every_time()
    {
        Start(level: 3);
        for (int gifts = 1; gifts <= 2; gifts++)
        {
            _game.Open(tester => tester.GiftPopup());
            _game.Tap("Claim");
            // The gift of the game itself pays once, but the tester's pays 100 each time: 390,
            // then 490.
            Assert.Equal(("", 290 + 100 * gifts), (_game.Prompt(), Prefs.Coins));
        }

        _game.Open(tester => tester.ShowClaimReward());
        _game.ClaimPrize();
        _game.Open(tester => tester.ShowHomeTutorial());
        Assert.Equal("HomeTutorial", _game.Prompt());
    }

    /// <summary>
    /// None, a missing rule and an unknown spelling such as "Onetime" never open. OneTime opens
    /// while unseen. AppStartup opens while unseen and later on the first opening of a run. TwoTime
    /// opens a second time only near the end of the offer: 23 hours left is near enough, 25 is not,
    /// and an offer that has run out stays shut. Without an end the second opening is free.
    /// </summary>
    [Fact]
    public void A_popup_opens_by_itself_as_often_as_its_rule_says()
    {
        Start(level: 1);
        (string? Rule, int Seen, double? HoursLeft, bool IsFirstOpen, bool PopsUp)[] cases =
        [
            ("None", 0, null, true, false),
            ("OneTime", 0, null, false, true), ("OneTime", 1, null, true, false),
            ("AppStartup", 0, null, false, true), ("AppStartup", 3, null, true, true), ("AppStartup", 3, null, false, false),
            ("TwoTime", 1, 23, false, true), ("TwoTime", 1, 25, false, false), ("TwoTime", 1, -1, false, false),
            ("TwoTime", 2, 23, false, false), ("TwoTime", 1, null, false, true),
            (null, 0, null, true, false), ("Onetime", 0, null, true, false),
        ];
        Assert.All(cases, row =>
        {
            DateTime now = TimeController.GetCurrentTime(DateTimeKind.Local);
            // Only a bundle carries an end, so a row without hours uses the plain model.
            LiveOpsModel offer = row.HoursLeft is { } hours
                ? new BundleLiveOpsModel(new ShopBundleItemModel { Uuid = $"{row}", ExpireAt = now.AddHours(hours) })
                : new LiveOpsModel($"{row}", "", LiveOpsType.Basic);
            // The text of the row serves as its id, so the counts of seen popups do not mix
            // between rows.
            for (int i = 0; i < row.Seen; i++)
                Prefs.SetSeenLiveOpsPopup(offer.Uuid);
            Assert.Equal(row.PopsUp, LiveOpsRules.PopsUp(offer with { AutoPopup = row.Rule }, row.IsFirstOpen));
        });
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_offer_whose_cover_loads_slowly_does_not_follow_the_player_into_a_level(bool opensByItself)
    {
        Start(level: 25, prepare: SkipPromptsBeforeOffers);
        // The popup for ending the ads would otherwise come first and take the place of the
        // bundle.
        Prefs.SetSeenLiveOpsPopup(RemoteConfigController.Instance.ShopConfig!.ShopRemoveAds!.Uuid);
        _machine.ShowsOptionalPrompts = opensByItself;
        // Set before the restart, so that the new run has the delay from its first load on.
        _machine.Prepare = app => app.Assets.BeforeLoad = key => key == "chest-open" ? Wait.Seconds(5) : Task.CompletedTask;
        _game.Restart();
        _game.Advance(0.7);
        if (!opensByItself)
            _game.Tap("bundle_season/Open");
        _game.EnterLevel();
        // The cover has arrived by now, so a popup still waiting for it would open over the level.
        _game.Advance(5);
        string offer = RemoteConfigController.Instance.OccasionalBundles!.Items![1].Uuid;
        // The seen count has to stay 0, or an offer that the player never saw would use up one of
        // its openings.
        Assert.Equal((true, "", 0), (_game.Shows("Main"), _game.Prompt(), Prefs.GetCountOfSeenLiveOpsPopup(offer)));
    }

    [Fact]
    public void The_welcome_pack_begins_after_a_level_goes_first_and_ends_with_its_countdown()
    {
        Start(level: 25, prepare: () => (Prefs.InterstitialAdShownCount, Prefs.FreeRewardHint) = (2, 0));
        Assert.Equal(["free_coin", "remove_ads", "bundle_season"], Buttons);

        // The welcome pack waits for a finished level. The visit home uses up this flag and puts
        // the pack in the place of the seasonal bundle.
        Prefs.CompletedLevel = true;
        _game.VisitHome();
        Assert.Equal(["free_coin", "remove_ads", "welcome_pack"], Buttons);
        Assert.False(Prefs.CompletedLevel);
        SkipPromptsBeforeOffers();
        _machine.ShowsOptionalPrompts = true;
        _game.Restart();
        Assert.Equal(("BundlePopup", Say("MENU/SHOP/BUNDLE/WELCOME/TITLE")), (_game.Prompt(), _game.TextIn("BundlePopup/Title")));
        // The banner is hidden while the popup is open and has to come back when the countdown
        // closes it.
        Assert.False(_game.ScriptedAds.ShowsBanner);

        // The popup is left open while the time runs out, so it has to close without a tap. The
        // seasonal bundle does not return either.
        _machine.Clock.Advance(TimeSpan.FromHours(48));
        _game.Advance(2);
        Assert.Equal(("", true), (_game.Prompt(), _game.ScriptedAds.ShowsBanner));
        Assert.Equal(["free_coin", "remove_ads"], Buttons);
    }

    /// <summary>
    /// The languages differ in their digits, in the decimal sign and in the side on which the
    /// percent sign stands, so 12.5 has three correct forms.
    /// </summary>
    [Theory]
    [InlineData("Persian", "۱۲.۵٪ تخفیف")]
    [InlineData("Arabic", "خصم ١٢٫٥٪")]
    [InlineData("Turkish", "%12,5 indirim")]
    public void A_discount_with_a_fraction_reads_right(string language, string badge)
    {
        Start(level: 25, language: language, configure: bundle => bundle["Discount"] = 12.5);
        _game.Tap("bundle_season/Open");
        _game.Advance(1);
        _game.SavePicture($"liveops/discount-{language}");

        Assert.Equal(badge, _game.TextIn("BundlePopup/Badge"));
    }

    [Fact]
    public void Titles_that_a_newer_configuration_names_give_way_to_the_general_ones_and_such_a_badge_hides()
    {
        // A key for which the game has no text, as a configuration newer than the game may
        // contain.
        const string newText = "MENU/SHOP/BUNDLE/AUTUMN/TITLE";
        Start(level: 25, prompts: true, configure: bundle =>
        {
            (bundle["Title"], bundle["Badge"]) = (newText, newText);
            (bundle["Popup"]!["Title"], bundle["Popup"]!["Badge"]) = (newText, newText);
            // With the first bundle switched off, the seasonal one is the bundle on the home
            // screen.
            bundle.Root["OccasionalBundles"]!["Items"]![0]!["IsEnabled"] = false;
            bundle.Root["ShopConfig"]!["ShopRemoveAds"]!["Title"] = newText;
            bundle.Root["StaticBundles"]!["Gifts"]![0]!["TitleKey"] = newText;
        });
        _game.VisitHome();
        Assert.Equal(Say("LIVEOPS/GIFT/TITLE"), _game.TextIn("GiftPopup/Title"));
        _game.Tap("Claim");
        _game.Advance(1);
        string offer = Say("LIVEOPS/OFFER/TITLE");
        // An unknown title falls back to a text of its own kind, so ending the ads keeps a more
        // exact title than the bundle gets. A badge has no such fallback and is hidden.
        Assert.Equal([Say("MENU/SHOP/BUNDLE/NO_ADS/TITLE"), offer], [_game.TextIn("remove_ads"), _game.TextIn("bundle_season")]);

        _game.Tap("bundle_season/Open");
        _game.Advance(1);
        Assert.Equal((offer, false), (_game.TextIn("BundlePopup/Title"), _game.Shows("BundlePopup/Badge")));
        _game.SavePicture("liveops/newer-configuration");
        _game.Tap("BundlePopup/Close");
        _game.Advance(1);
        _game.OpenShop();
        Assert.Equal((offer, false), (_game.TextIn("Shop/bundle_season/Title"), _game.Shows("Shop/bundle_season/Badge")));
    }

    /// <summary>
    /// A bundle that also ends the ads takes the button for ending them away with its own, so the
    /// last row leaves only the free coins.
    /// </summary>
    [Theory]
    [InlineData("remove_ads", "no_ads", 0, true, "free_coin bundle_season")]
    [InlineData("bundle_season", "bundle", 4000, false, "free_coin remove_ads")]
    [InlineData("bundle_season", "bundle", 4000, true, "free_coin")]
    public void What_was_bought_leaves_the_home_screen(string id, string type, int coins, bool removesAds, string buttonsLeft)
    {
        // In the first row, which adds no coins, the bundle must not end the ads itself, or it
        // would be doubtful whether it stays on the home screen for the right reason.
        Start(level: 25, configure: bundle => bundle["RemoveAds"] = removesAds && coins > 0);
        _game.Tap($"{id}/Open");
        _game.TapWhenReady("Price");
        _game.ConfirmPurchase();

        Assert.Equal(("", 290 + coins, removesAds), (_game.Prompt(), Prefs.Coins, _game.Get<AdManager>().IsRemovedAds));
        Assert.Equal(buttonsLeft, string.Join(' ', Buttons));
        // Exactly one entry for each event, so neither redrawing the buttons nor the purchase
        // reports the offer again.
        Assert.All([AnalyticsEventNames.LiveOpsShown, AnalyticsEventNames.LiveOpsClicked],
            name => Assert.Equal([$"{type} {id}"], _game.Reported(name, "liveops_type", "promotion_id")));
        // The same id on both sides lets a click be matched with the showing it belongs to.
        Assert.Equal(_game.Reported("offer_shown", "impression_id"), _game.Reported("offer_clicked", "impression_id"));
        // The two click events come in opposite orders for a bundle and for the end of the ads,
        // and both orders are pinned here.
        Assert.Equal(
            type == "bundle" ? ["liveops_clicked", "offer_clicked"] : ["offer_clicked", "liveops_clicked"],
            _game.Events.Select(sent => sent.Name).Where(name => name.Contains("_clicked")));
    }

    [Fact]
    public void The_till_asks_the_price_that_was_tapped_though_another_bundle_has_the_same_id()
    {
        Start(level: 25, configure: bundle =>
        {
            // A node can have only one parent, so it has to be cloned before it can be inserted a
            // second time.
            JsonNode copy = bundle.DeepClone();
            (copy["Uuid"], copy["Price"], copy["Popup"]!["ShowInHome"]) = ("copy", 1, false);
            // The copy stands before the bundle itself, so a search by id alone would find the
            // copy and ask its price of 1.
            bundle.Parent!.AsArray().Insert(1, copy);
        });
        _game.Tap("bundle_season/Open");
        _game.Advance(1);
        string price = _game.TextIn("BundlePopup/Price");
        _game.Tap("Price");
        _game.WaitFor("TestPurchase/Amount");
        Assert.Equal(price, _game.TextIn("TestPurchase/Amount"));
    }

    [Fact]
    public void A_badge_without_its_discount_hides_and_an_end_of_the_ads_is_sold_or_not_offered()
    {
        Start(level: 25, configure: bundle =>
        {
            bundle["Discount"] = 0;
            // Parent is the list of bundles, and its first entry is switched off to leave the
            // seasonal bundle on show.
            bundle.Parent![0]!["IsEnabled"] = false;
            // Marked free and without a price, the end of the ads has nothing to sell, so its
            // button is expected to be missing.
            JsonNode removeAds = bundle.Root["ShopConfig"]!["ShopRemoveAds"]!;
            (removeAds["IsFree"], removeAds["Price"]) = (true, 0);
        });
        Assert.Equal(["free_coin", "bundle_season"], Buttons);
        _game.Tap("bundle_season/Open");
        _game.Advance(1);
        Assert.Equal((true, false), (_game.Shows("BundlePopup/Price"), _game.Shows("BundlePopup/Badge")));
        _game.Tap("BundlePopup/Close");
        _game.Advance(1);
        _game.OpenShop();
        Assert.Equal((true, false), (_game.Shows("Shop/bundle_season/Price"), _game.Shows("Shop/bundle_season/Badge")));
    }

    [Theory]
    [InlineData("remove_ads", 0, 290)]
    [InlineData("remove_ads", 3, 290)]
    [InlineData("bundle_season", 0, 4290)]
    [InlineData("bundle_season", 3, 4290)]
    public void What_was_paid_for_before_a_kill_is_delivered_and_not_sold_again(string id, double storeSeconds, int coins)
    {
        Start(level: 25, prepare: SkipPromptsBeforeOffers);
        if (id != "remove_ads")
            Prefs.SetSeenLiveOpsPopup(RemoteConfigController.Instance.ShopConfig!.ShopRemoveAds!.Uuid);
        BuyAndDie(id);
        _machine.Network.Delay("/sandbox/", storeSeconds);
        _machine.ShowsOptionalPrompts = true;
        _game.Restart(kill: true);
        // A slow store leaves time for the offer to open before the purchase is known. With no
        // delay the delivery comes first and nothing opens.
        Assert.Equal(storeSeconds > 0, _game.Prompt() != "");
        _game.Advance(storeSeconds);
        // Once the answer is in, the popup has closed by itself, the coins are there and the
        // button is gone.
        Assert.Equal(("", coins, false), (_game.Prompt(), Prefs.Coins, Buttons.Contains(id)));

        ShopItemModel owned = id == "remove_ads" ? ShopRig.Config.ShopConfig!.ShopRemoveAds! : ShopRig.SeasonBundle;
        StoreEventHandler.Instance.BuyItem(owned, onSuccess: null);
        // Buying it again ends in an error message, and the till is not opened.
        Assert.Equal(("ErrorToast", false), (_game.Prompt(), _game.Shows("TestPurchase")));
    }

    [Theory]
    [InlineData(ViewNames.RemoveAdsPopup)]
    [InlineData(ViewNames.RemoveAdsOffer)]
    public void The_end_of_the_ads_is_offered_no_longer_once_a_late_bundle_has_brought_it(string popup)
    {
        Start(level: 25, configure: bundle => bundle["RemoveAds"] = true);
        BuyAndDie("bundle_season");
        _machine.Network.Delay("/sandbox/", seconds: 5);
        _game.Restart(kill: true);
        // Opened by hand, because the test is about a popup already on the screen when the
        // delivery arrives.
        _game.Await(_game.Get<IUiManager>().ShowPanel(popup, ShowOrder.OVERRIDE_CURRENT));
        if (popup == ViewNames.RemoveAdsPopup)
        {
            // Here the player even goes as far as buying while the bundle's delivery is still on
            // its way.
            _game.TapWhenReady("Price");
            _game.TapBuy();
        }

        _game.Advance(12);
        // Twelve seconds outlast the store's delay of five. A count of 1 means that the store
        // holds the bundle and no second purchase.
        Assert.Equal(("", 1), (_game.Prompt(), _machine.Services.Endpoint<StoreEndpoint>().Purchases.Count));
    }

    [Fact]
    public void A_bundle_that_only_ends_the_ads_is_offered_no_longer_once_they_have_ended()
    {
        // With no coins, ending the ads is the reason to buy this bundle, so it has nothing left
        // to offer once they have ended.
        Start(level: 25, configure: bundle => (bundle["Coin"], bundle["RemoveAds"]) = (0, true));
        BuyAndDie("remove_ads");
        _machine.Network.Delay("/sandbox/", seconds: 5);
        _game.Restart(kill: true);
        _game.Advance(1);
        // Opened before the late purchase is delivered, so that the delivery has to close it.
        _game.Tap("bundle_season/Open");
        Assert.Equal("BundlePopup", _game.Prompt());
        _game.Advance(5);
        Assert.Equal(("", "free_coin"), (_game.Prompt(), string.Join(' ', Buttons)));
    }

    [Theory]
    [InlineData(15, true)]
    [InlineData(40, true)]
    [InlineData(15, false)]
    public void The_offer_to_end_the_ads_leads_only_to_a_shop_that_ends_them_and_has_the_free_bundle_too(int level, bool endsAds)
    {
        Start(level, prompts: true, prepare: SkipPromptsBeforeOffers, configure: bundle =>
            bundle.Root["StaticBundles"]!["Items"]![0]!["RemoveAds"] = endsAds);
        // These runs use up the prompts that go before the offer, as in the first test, so that
        // only the count of ads is still missing.
        _game.Restart();
        _game.Prompt();
        _game.Restart();
        _game.Prompt();
        Prefs.InterstitialAdShownAtDay = 3;
        // If no bundle in the shop ended the ads, the offer would lead nowhere, so it must not
        // come.
        Assert.Equal(endsAds ? "RemoveAdsOffer" : "", _game.VisitHome());
        if (!endsAds)
            return;
        _game.Tap("RemoveAdsOffer/Shop");
        _game.Advance(1);
        // The shop shows the free bundle beside the one that ends the ads, and no others.
        Assert.Equal("bundle_free bundle_garden", _game.Bundles);

        _game.Buy("bundle_garden");
        Assert.True(_game.Get<AdManager>().IsRemovedAds);
    }

    [Fact]
    public void A_free_bundle_is_claimed_without_the_store_and_once_and_is_pointed_out_no_longer()
    {
        Start(level: 25, configure: bundle =>
            (bundle["IsFree"], bundle["Price"], bundle.Parent![0]!["IsEnabled"]) = (true, 0, false));
        // The badge on the coins points to something free, so it has to go out once the bundle is
        // claimed.
        Assert.True(_game.Shows("Home/Coins/Badge"));
        _game.Tap("bundle_season/Open");
        _game.Advance(1);
        Assert.False(_game.Shows("BundlePopup/Timer"));
        // Two taps on the same spot, the second after the claim: 290 and 4000 make 4290, so the
        // bundle was paid out once.
        Vector2 free = _game.Find("Price").WorldCentre;
        _game.TapAt(free);
        _game.TapAt(free);

        Assert.Equal(("", 4290, false), (_game.Prompt(), Prefs.Coins, _game.Shows("Home/Coins/Badge")));
        Assert.Equal(["free_coin", "remove_ads"], Buttons);
    }

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    [InlineData("Arabic")]
    [InlineData("Turkish")]
    public void The_fullest_home_screen_keeps_its_buttons_apart_in_every_window(string language)
    {
        Start(level: 40, language: language, configure: bundle => bundle["ExpireAt"] = "2026-07-17T11:00:00");
        // A usual upright window, a very small one, a tall narrow one and a wide one.
        foreach ((int width, int height) in ((int, int)[])[(540, 960), (240, 320), (450, 1000), (1138, 640)])
        {
            _game.Resize(width, height);
            _game.Advance(1);
            _game.SavePicture($"liveops/home-{language}-{width}");

            // The name in the logo is no button, but an offer must not cover it either.
            SceneObject[] controls = [.. _game.Find("Home").FindInChildren<Button>().Where(button => button.CanBeUsed)
                .Select(button => button.Object), _game.Find("Logo/Name")];
            // The offers are buttons too and so occur in both lists, which is why a control is not
            // compared with itself. A failure lists the pairs that meet.
            Assert.Empty(
                from offer in _game.FindAll("LiveOps/Open")
                from other in controls
                where other != offer && other.WorldRect.IntersectsWith(offer.WorldRect)
                select $"{offer} meets {other}");
            Assert.DoesNotContain(_game.Find("LiveOps").FindInChildren<Text>(), text => text.Overflows);
        }

        // The layout is mirrored for languages written from right to left: there the end of the
        // ads lies left of the free coins, and otherwise right of them.
        Assert.Equal(LanguageHandler.IsCurrentLanguageRtl, _game.Find("remove_ads").WorldCentre.X < _game.Find("free_coin").WorldCentre.X);
        _game.Tap("free_coin/Open");
        Assert.Equal("FreeCoin", _game.Prompt());
    }

    /// <summary>
    /// Takes the gift, the wheel and the login out of the queue, so that the offers are next. The
    /// gift counts as claimed, and the other two are dated on the last possible day, so they do not
    /// come due.
    /// </summary>
    private static void SkipPromptsBeforeOffers()
    {
        Prefs.ClaimedGift("garden_gift_1");
        Array.ForEach(["wheel_of_fortune", "settings_login"], flow => PlayerPrefsUtility.SetDate(flow, DateTime.MaxValue.Date));
    }

    /// <summary>Stops in the frame in which the store has said yes, and the game has not heard it.</summary>
    private void BuyAndDie(string id)
    {
        _game.Tap($"{id}/Open");
        _game.TapWhenReady("Price");
        _game.TapBuy();
        // Looks after each frame and stops at the first in which the store has the purchase. The
        // caller then has to restart with kill, or the game would go on and hear of it.
        _game.AdvanceUntil(() => _machine.Services.Endpoint<StoreEndpoint>().Purchases.Count > 0);
        // The purchase has to be noted before the store answers, since after a kill this note is
        // what tells the next run that something is still to be delivered.
        Assert.NotEqual("", Prefs.PendingPurchase);
    }

    /// <param name="configure">Changes the sample's seasonal bundle.</param>
    private void Start(
        int level, bool prompts = false, string language = "English", Action? prepare = null,
        Action<JsonNode>? configure = null)
    {
        _machine = HomeRig.AtLevel(level, prompts, language);
        _machine.ScriptAds();
        // Added to the rig's own preparation, so it runs after it and can override the values set
        // there.
        _machine.Prepare += _ => prepare?.Invoke();
        // The change is made before the game starts, so that its first load reads it. From this
        // node a test reaches the rest of the document through Parent and Root.
        _machine.Configure(document => configure?.Invoke(document["OccasionalBundles"]!["Items"]![1]!));
        _game = HeadlessGame.Start(_machine);
        _game.Advance(0.7);
    }
}
