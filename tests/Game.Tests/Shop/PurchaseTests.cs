/*
 * Checks that a pack's coins reach the wallet once or not at all, whatever happens to the network,
 * the disk, the panels or the process. The constructor opens the shop, and most tests go on
 * through a price, the test till and its Buy button. Three records have to agree: Prefs.Coins, the
 * store's own list of purchases, and Prefs.PendingPurchase, the note by which an unanswered
 * purchase can be settled later. Ask talks to the store directly, AnswerLate slows the network,
 * and SlowDisk holds back the end of durable writes.
 */
using System.Text;
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Store;
using static Quorvanta.Game.Tests.Shop.ShopRig;

namespace Quorvanta.Game.Tests.Shop;

public sealed class PurchaseTests : IDisposable
{
    /// <summary>
    /// Said when the outcome is unknown; the note is kept.
    /// </summary>
    private const string Slow = "ALERT/NETWORK/SLOW";
    /// <summary>
    /// Said when the purchase is over without a sale: the store said no, or the note could not be
    /// saved.
    /// </summary>
    private const string Problem = "ALERT/GENERAL/PROBLEM";

    private readonly HeadlessGame _game = AtHome();

    public PurchaseTests() => _game.OpenShop();

    /// <summary>
    /// The services belong to the machine, so the store's purchases are still there after the game
    /// restarts.
    /// </summary>
    private StoreEndpoint Store => _game.Machine.Services.Endpoint<StoreEndpoint>();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_double_click_on_a_price_buys_nothing_a_cancel_leaves_nothing_and_a_double_click_on_buy_buys_once()
    {
        _game.TapPrice(SmallPack);
        _game.WaitFor("TestPurchase/Cancel");
        // The second half of a double click on the price lands on the till while it is still
        // opening, here on Cancel, and must not close it.
        _game.TapAt(_game.Find("TestPurchase/Cancel").WorldCentre);
        _game.AdvanceUntil(() => _game.Get<IUiManager>().CurrentPanelView!.State == DisplayableLayoutStateEnum.Shown);
        _game.Advance(0.4);
        // Even 0.4 seconds after the till is shown, this tap on Buy is too early to count; the
        // zero purchases checked after the cancel depend on that.
        _game.Tap("TestPurchase/Buy");
        Assert.Contains(Say("SHOP/TEST_PURCHASE/TITLE"), _game.TextIn("TestPurchase"));
        Assert.Contains($"+500 16,500 Toman {Say("SHOP/TEST_PURCHASE/NOTICE")}", _game.TextIn("TestPurchase"));
        _game.Tap("TestPurchase/Cancel");
        _game.Advance(1);
        Assert.Equal((290, 0, ""), (Prefs.Coins, Store.Purchases.Count, Prefs.PendingPurchase));
        Assert.False(ShopRemoteConfigUtils.IsItemPurchasedBefore(Config.ShopConfig!.CoinItems![1].Uuid));

        _game.TapPrice(SmallPack);
        _game.TapBuy();
        // Taps the same spot again while the first payment is under way.
        _game.TapAt(_game.Find("TestPurchase/Buy").WorldCentre);
        _game.Advance(4);

        Assert.Equal("790", _game.TextIn("Shop/Coins"));
        Assert.Equal("Spender", _game.Get<IPlayerMonetizationService>().PlayerSegment());
        // The clock has moved on since the purchase, by most of the 4 seconds above, so the times
        // are compared with some room.
        Assert.Equal(Now, new DateTime(Prefs.LastPurchaseTime), TimeSpan.FromSeconds(5));
        var click = _game.Events.Last(sent => sent.Name == "offer_clicked").Properties;
        // Single proves that there was one sale, and its attempt id must be the one reported with
        // the click on the offer.
        Assert.Equal(("sandbox", (string?)Assert.Single(Store.Purchases)["attempt_id"]), (click["gateway"], click["purchase_attempt_id"]));
    }

    /// <summary>
    /// Just the first row is a clear no for this attempt. A yes without a transaction, for another
    /// attempt or with status 500 is as inconclusive as an answer without "bought" or one that is
    /// no JSON object.
    /// </summary>
    [Theory]
    [InlineData(200, """{"attempt_id":"ID","bought":false}""", Problem)]
    [InlineData(200, """{"attempt_id":"ID","bought":true}""", Slow)]
    [InlineData(200, """{"attempt_id":"another","bought":true,"transaction_id":"t"}""", Slow)]
    [InlineData(500, """{"attempt_id":"ID","bought":true,"transaction_id":"t"}""", Slow)]
    [InlineData(200, """{"attempt_id":"ID"}""", Slow)]
    [InlineData(200, "<html>Back soon</html>", Slow)]
    [InlineData(200, "null", Slow)]
    public void Nothing_is_granted_without_the_stores_yes_and_only_its_no_drops_the_note(int status, string answer, string toast)
    {
        _game.TapPrice(SmallPack);
        // The attempt has its id as soon as the till opens, so the scripted answer can name it
        // before the purchase is confirmed.
        string attempt = StoreEventHandler.Instance.CurrentOffer!.PurchaseAttemptId;
        _game.Machine.Network.Answer("/purchases", status, answer.Replace("ID", attempt));
        _game.ConfirmPurchase();
        _game.WaitFor(Say(toast));
        Assert.Equal((290, toast == Slow), (Prefs.Coins, Prefs.PendingPurchase != ""));

        _game.Machine.Network.ClearScripts();
        // With the scripts gone the same pack is bought for real. Whether or not a note was left
        // over, the result is one sale and 290 + 500 = 790.
        _game.Buy(SmallPack);
        Assert.Equal((790, 1, ""), (Prefs.Coins, Store.Purchases.Count, Prefs.PendingPurchase));
    }

    [Fact]
    public void After_ten_silent_seconds_the_purchase_stays_open_and_once_it_is_dropped_its_late_request_buys_nothing()
    {
        _game.Machine.Network.StaySilent("/sandbox/");
        _game.TapPrice(SmallPack);
        _game.TapBuy();
        string attempt = StoreEventHandler.Instance.CurrentOffer!.PurchaseAttemptId;
        // Half a second short of the limit the till still waits, and Escape must not close it. The
        // toast then has to come within one more second.
        _game.Advance(9.5);
        _game.Press(Key.Escape);
        Assert.True(_game.Shows("TestPurchase/Waiting"));
        _game.WaitFor(Say(Slow), mostSeconds: 1);
        _game.Advance(1);

        // While the first is open, no second one is begun.
        _game.Buy("1405.05.android.coinPack2");
        Assert.Single(_game.Machine.Network.Requests, request => request.Segments[^1] == "purchases");

        _game.Machine.Network.ClearScripts();
        // Opening the shop again makes the game settle its note. The store knows of no sale, so
        // the note is dropped, and Ask then plays the delayed request: an attempt once given up
        // must stay unsold.
        _game.CloseShop();
        _game.OpenShop();
        Assert.Equal((290, "", false), (Prefs.Coins, Prefs.PendingPurchase, (bool)Ask(attempt)["bought"]!));
    }

    [Fact]
    public void A_purchase_that_is_answered_too_late_is_asked_about_again_until_its_coins_are_there()
    {
        // Eleven seconds is just beyond the ten that the game waits, so the store sells but its
        // yes comes too late.
        AnswerLate(seconds: 11);
        _game.TapPrice(SmallPack);
        _game.ConfirmPurchase();
        _game.WaitFor(Say(Slow), mostSeconds: 11);
        _game.CloseShop();
        // Five seconds until the game asks again, and ten until it gives up on that inquiry, whose
        // answer also takes eleven.
        _game.Advance(5 + 10);
        Assert.Equal((290, 1), (Prefs.Coins, Inquiries()));

        AnswerLate(seconds: 8);
        // Ten seconds until the second inquiry, and eight for an answer that now comes in time.
        // The coins arrive without another sale.
        _game.Advance(10 + 8);
        Assert.Equal((790, "", 1, 2), (Prefs.Coins, Prefs.PendingPurchase, Store.Purchases.Count, Inquiries()));
        // A settled purchase is not asked about again, so a further minute leaves the count at 2.
        _game.Advance(60);
        Assert.Equal((790, 2), (Prefs.Coins, Inquiries()));

        int Inquiries() => _game.Machine.Network.Requests.Count(request => request.Segments[^1] == "inquiries");
    }

    [Fact]
    public void Without_a_network_the_till_says_so()
    {
        _game.TapPrice(SmallPack);
        _game.Machine.Network.Refuse();
        // The till was opened while the network was up; the test waits until the game has noticed
        // the loss before it confirms.
        _game.AdvanceUntil(() => _game.Get<IInternetConnectivityService>().IsOffline);
        _game.ConfirmPurchase();
        _game.WaitFor(Say("ALERT/NETWORK/UNAVAILABLE"));
    }

    /// <summary>
    /// The lost sale is worth 500 and coinPack2 another 1000, so 290 becomes 790 or 1790. Buying
    /// the small pack again yields 790, because the lost sale is granted in place of a new one. The
    /// last row blanks the packs' Uuids, on which the grant must not depend.
    /// </summary>
    [Theory]
    [InlineData("restart", 790)]
    [InlineData("shop", 790)]
    [InlineData(SmallPack, 790)]
    [InlineData("1405.05.android.coinPack2", 1790)]
    [InlineData("1405.05.android.coinPack2", 1790, false)]
    public void A_yes_that_got_lost_is_granted_once_at_the_next_chance(string chance, int coins, bool havePacksUuids = true)
    {
        if (!havePacksUuids)
            Config.ShopConfig!.CoinItems!.ForEach(pack => pack.Uuid = "");
        // The game's own request is refused, and Ask then makes the sale in its place.
        _game.Machine.Network.Refuse("/purchases");
        _game.Buy(SmallPack);
        string attempt = StoreEventHandler.Instance.CurrentOffer!.PurchaseAttemptId;
        // Asked twice with one attempt id, the store must repeat its answer and not sell again.
        Assert.Equal(Ask(attempt).ToJsonString(), Ask(attempt).ToJsonString());
        Assert.Equal(290, Prefs.Coins);
        _game.Machine.Network.ClearScripts();

        if (chance == "restart")
        {
            _game.Restart(kill: true);
            _game.Advance(1);
        }
        else if (chance == "shop")
        {
            _game.CloseShop();
            _game.OpenShop();
        }
        else
        {
            _game.Buy(chance);
        }

        Assert.Equal(coins, Prefs.Coins);
        // Another kill and start shows that the grant was saved and is not made a second time.
        _game.Restart(kill: true);
        _game.Advance(2);
        Assert.Equal((coins, coins == 790 ? 1 : 2), (Prefs.Coins, Store.Purchases.Count));
    }

    [Fact]
    public void A_kill_in_any_frame_of_a_purchase_leaves_the_coins_once_or_no_purchase()
    {
        const int Kills = 8;
        for (int frames = 0; frames < Kills; frames++)
        {
            _game.TapPrice(SmallPack);
            _game.TapBuy();
            // The kill comes 0 to 7 frames after Buy, to hit the steps between the note, the
            // request and the grant.
            _game.Frame(frames);
            _game.Restart(kill: true);
            _game.Advance(1);
            // The game and its store go on through the rounds, so the sum covers the sales so far:
            // after three of them the wallet must hold 1790.
            int bought = 500 * Store.Purchases.Count;
            Assert.Equal((290 + bought, bought, ""), (Prefs.Coins, Prefs.PurchasedCoins, Prefs.PendingPurchase));
            _game.OpenShop();
        }

        // Without a single sale the loop would have proved just the harmless half of the rule.
        Assert.NotEmpty(Store.Purchases);
    }

    [Fact]
    public void The_store_is_asked_only_once_the_note_is_on_the_disk_and_success_is_told_only_once_the_coins_are()
    {
        var disk = new SlowDisk(_game.Machine.Medium);
        _game.Machine.Medium = disk;
        // The restart makes the game open its storage through the slow disk.
        _game.Restart();
        _game.Advance(2);
        List<string> told = [];
        StoreEventHandler.OnPurchased += told.Add;
        StoreEventHandler.Instance.BuyItem(Config.ShopConfig!.CoinItems![1], () => told.Add("success"));

        // From here on durable writes do not end. The note cannot be confirmed, so no request may
        // reach the store.
        disk.Hold();
        _game.TapBuy();
        _game.Advance(1);
        Assert.Empty(Store.Purchases);

        // Lets the note's write end and holds the next one, that of the coins. The wallet already
        // shows 790, yet nobody is told and the till stays open.
        disk.Hold();
        _game.AdvanceUntil(() => Prefs.Coins == 790, realTime: true);
        _game.Advance(1);
        Assert.Equal((0, true), (told.Count, _game.Shows("TestPurchase")));

        disk.Release();
        _game.AdvanceUntil(() => !_game.Shows("TestPurchase"), realTime: true);
        // The buyer's callback comes before the general event.
        Assert.Equal(["success", SmallPack], told);
    }

    [Fact]
    public void A_payment_goes_on_when_its_panel_and_the_shop_are_gone()
    {
        _game.Machine.Network.Delay("/purchases", seconds: 3);
        _game.TapPrice(SmallPack);
        _game.TapBuy();
        // Takes away the till and the shop during the three seconds that the answer needs; the
        // grant must not depend on either.
        _game.Get<IUiManager>().RestartUI(ViewNames.Home);
        _game.Advance(5);

        Assert.Equal((790, 1), (Prefs.Coins, Store.Purchases.Count));
    }

    [Fact]
    public void With_a_full_disk_the_store_is_never_asked_and_the_toast_about_the_disk_leaves_the_next_sale_open()
    {
        var disk = (MemoryMedium)_game.Machine.Medium;
        // A note that cannot be saved ends the purchase before the store is asked.
        disk.RefusesWrites = true;
        _game.Buy(SmallPack);
        Assert.Equal((true, 290, 0), (_game.Shows(Say(Problem)), Prefs.Coins, Store.Purchases.Count));

        _game.TapPrice(SmallPack);
        _game.WaitFor(LocalizationUtils.GetLocalizedString("STORAGE/CANNOT_SAVE"));
        // Gives the storage toast time to pass over the open till, which must still hold its sale
        // when the disk works again.
        _game.Advance(4);
        disk.RefusesWrites = false;
        _game.ConfirmPurchase();
        Assert.Equal(790, Prefs.Coins);
    }

    [Theory]
    [InlineData(false, 290)]
    [InlineData(true, 790)]
    public void A_till_that_a_late_dialog_pushes_aside_does_not_come_back_without_its_sale(bool isPaying, int coins)
    {
        _game.Machine.Network.Delay("/purchases", seconds: 1);
        _game.TapPrice(SmallPack);
        _game.Advance(1);
        if (isPaying)
            _game.TapBuy();
        UiView dialog = _game.Await(_game.Get<IUiManager>().ShowPanel(ViewNames.Message, ShowOrder.STACK))!;
        _game.Advance(2);
        // Once the dialog is gone the till must not return from beneath it. CloseShop would show
        // that, since it has to reach the shop's close button and then waits until no panel is
        // showing.
        dialog.HideImmediately();

        _game.CloseShop();
        Assert.Equal(coins, Prefs.Coins);
    }

    [Fact]
    public void Without_an_address_the_store_is_not_open()
    {
        _game.Machine.Settings.With("Store.Url", "");
        _game.TapPrice(SmallPack);
        _game.Advance(0.5);

        Assert.Equal((true, false), (_game.Shows(Say("ALERT/SHOP/NOT_READY")), _game.Shows("TestPurchase")));
    }

    /// <summary>The game's request for the small pack, reaching the store behind the game's back.</summary>
    private JsonNode Ask(string attempt)
    {
        byte[] order =
            Encoding.UTF8.GetBytes($$"""{"attempt_id":"{{attempt}}","item_id":"{{SmallPack}}","price":16500,"currency":"IRT"}""");
        // Store.Answer is called directly, so neither the network's scripts nor its list of
        // requests are involved.
        var address = new Uri("https://store.example/sandbox/v1/purchases");
        return JsonNode.Parse(Store.Answer(new ServiceRequest(HttpMethod.Post, address, new Dictionary<string, string>(), order)).Body)!;
    }

    /// <summary>The store does what it is asked, but is slow to say so.</summary>
    private void AnswerLate(double seconds)
    {
        _game.Machine.Network.AnswerSeconds = seconds;
        _game.Machine.Network.Answer(".probe.");
    }

    private sealed class SlowDisk(IStoreMedium medium) : IStoreMedium
    {
        /// <summary>
        /// Null means that durable writes end as soon as the medium is done.
        /// </summary>
        private TaskCompletionSource? _held;

        /// <summary>Lets the durable writes so far end, and holds the next ones up.</summary>
        public void Hold() => Interlocked.Exchange(ref _held, new TaskCompletionSource())?.SetResult();

        /// <summary>
        /// Does nothing when no write is held, so it may be called at any time.
        /// </summary>
        public void Release() => Interlocked.Exchange(ref _held, null)?.SetResult();

        public Task<StoreContents> OpenAsync() => medium.OpenAsync();

        /// <summary>
        /// The medium starts its write at once; what is held back is the news that a durable one
        /// has ended. The task is picked when the write begins, so a later Hold does not catch it.
        /// </summary>
        public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable) =>
            Task.WhenAll(medium.WriteAsync(changes, durable), durable ? _held?.Task ?? Task.CompletedTask : Task.CompletedTask);

        public Task CloseAsync() => medium.CloseAsync();
    }
}
