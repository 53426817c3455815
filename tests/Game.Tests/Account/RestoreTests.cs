/*
 * Checks how levels, score, coins and other account data come back when the local store is lost,
 * lags behind the account, or meets another account at sign-in. Tests build an account, replace
 * the storage medium or change Service.Book, restart, and answer the LoadLevel panel that offers
 * the restore. They then compare the local values with those of the account, often after an answer
 * was lost, delayed or refused. A game starts with 290 coins, from which the expected balances
 * follow. LoseData is the usual way to an empty local store, and the offer appears on the home
 * screen, so GoHome comes before it is answered.
 */
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Tests.Notifications;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using static Quorvanta.Game.Account.ProgressSnapshot;

namespace Quorvanta.Game.Tests.Account;

public sealed class RestoreTests : AccountRig
{
    /// <summary>
    /// A side is ahead when it leads somewhere and trails nowhere; leads on both sides give Mixed,
    /// as with level 6 against 5 but score 300 against 400. Levels missing from the shorter array
    /// count as 0, so [5] equals [5, 0]. The last constructor argument differs throughout and has
    /// no say, as the Equal row shows.
    /// </summary>
    [Theory]
    [InlineData(new[] { 10, 0, 0, 0 }, 500, new[] { 5, 3, 0, 0 }, 400, Relation.Mixed)]
    [InlineData(new[] { 5 }, 400, new[] { 5, 0 }, 400, Relation.Equal)]
    [InlineData(new[] { 5 }, 500, new[] { 5 }, 400, Relation.LocalAhead)]
    [InlineData(new[] { 5 }, 400, new[] { 5, 1 }, 400, Relation.ServerAhead)]
    [InlineData(new[] { 6 }, 300, new[] { 5 }, 400, Relation.Mixed)]
    public void Levels_and_score_decide_who_is_ahead(int[] local, int localScore, int[] server, int serverScore, Relation relation) =>
        Assert.Equal(relation, new ProgressSnapshot(local, localScore, 1).CompareWith(new(server, serverScore, 2)));

    /// <summary>
    /// Restoring takes the higher level per language: 5,2 in the account and 1,4 here give 5,4. The
    /// score of 400 beats 150 in the same way. The offer names the level after the highest one, so
    /// 5 shows 6 and a local 7 shows 8.
    /// </summary>
    [Theory]
    [InlineData(1, "مرحله ۶", "5,4,0,0 400")]
    [InlineData(7, "مرحله ۸", "7,4,0,0 400")]
    public void After_the_data_was_lost_the_offer_comes_until_it_is_answered_and_yes_brings_everything_back(
        int levelHere, string offered, string restored)
    {
        HeadlessGame game = Install(() => SetProgress([5, 2, 0, 0], 400));
        Earn(game, 110);
        Service.Book.SetData(Id, "Extra_Persian", "آب,باد");
        PlayFabController.UpdateDisplayName("Shirin", null);
        LoseData(game);
        Prefs.SetLevelsBaseOnLanguage([levelHere, 4, 0, 0]);
        Prefs.SetTotalScore("English", 150);
        Prefs.SetExtraWords(["tea"], "English");
        Restart(game);
        // Until the player has answered, nothing local may go up. The account keeps its levels and
        // its 290 + 110 = 400 coins, while the offer already counts the new coin and shows 401.
        Earn(game, 1);
        Assert.Equal(("5,2,0,0 400", 400), (ProgressOf(Id), Service.Currency(Id)));

        GoHome(game);
        Assert.Equal((offered, true), (game.TextIn("LoadLevel/Level"), game.TextIn("LoadLevel/Coins").Contains("۴۰۱")));
        // "No" followed by Accept merely postpones the question, so the offer must still be there
        // to take the "Yes".
        game.TapThrough("LoadLevel/No", "Message/Accept", "LoadLevel/Yes");
        game.Advance(0.5);

        Assert.Equal(
            (restored, 401, "Chapter", "Shirin"), (Progress, Coins, game.Get<IUiManager>().CurrentMain, Prefs.UserDisplayName));
        // The Persian words come from the account and "tea" from this device: the restore joins
        // the two and drops neither.
        Assert.Equal(["آب", "باد", "tea"], Prefs.GetExtraWords("Persian").Concat(Prefs.GetExtraWords("English")));
        // After the answer the uploads run again, so 401 + 5 reaches the account.
        Earn(game, 5);
        Assert.Equal(406, Service.Currency(Id));
    }

    // The offer's answer comes while the player is there.
    [Theory]
    [InlineData("Home/Play")]
    [InlineData("OpenMap")]
    public void A_quick_player_on_a_slow_service_gets_the_offer_on_the_next_home_screen(string place)
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        LoseData(game);
        // Each answer takes 4 seconds, so the player has left the home screen before the offer is
        // ready. It must not open over the level or the map.
        game.Machine.Network.Delay("/Client/", 4);
        GoHome(game);
        game.TapThrough(place);
        game.Advance(12);
        Assert.False(game.Shows("LoadLevel"));

        // She is on the map again before she can see it.
        game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Home));
        // Passing briefly through Home is not enough for the offer to be lost. It has to wait for
        // the next visit that lasts.
        game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Chapter));
        game.Advance(12);
        GoHome(game);

        game.TapThrough("LoadLevel/Yes");
        game.Advance(1);
        Assert.Equal("5,0,0,0 400", Progress);
    }

    /// <summary>
    /// The account holds 290 + 110 = 400 coins and the pack brings 500 more, so each road has to
    /// end at 900. The fresh store's own 290 must not be added, which would give 1190, nor may the
    /// local 790 replace the account's balance.
    /// </summary>
    [Theory]
    [InlineData("yes")]
    [InlineData("never, then link")]
    [InlineData("sign in")]
    public void What_was_bought_after_the_data_was_lost_comes_on_top_of_the_accounts_coins(string road)
    {
        HeadlessGame game = road == "sign in" ? InstallLinked([5, 0, 0, 0], 400) : Install(() => SetProgress([5, 0, 0, 0], 400));
        Earn(game, 110);
        LoseData(game);
        if (road == "never, then link")
        {
            GoHome(game);
            GoHome(game);
            game.TapThrough("LoadLevel/No", "Message/Ignore");
            game.Advance(1);
        }

        BuyPack(game);
        if (road != "yes")
            game.SignInWithGoogle();
        // After "never", the link alone does not finish this road; the restart brings up the
        // question that is answered below.
        if (road == "never, then link")
            Restart(game);
        if (road == "yes")
            GoHomeUntilRestoreIsOffered(game);
        game.WaitFor("LoadLevel/Coins");
        Assert.Contains("۹۰۰", game.TextIn("LoadLevel/Coins"));
        game.TapThrough("LoadLevel/Yes");
        game.Advance(1);

        Assert.Equal((900, 900), (Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// The account is moved ahead to level 8 and the login is slowed a little. The offer has to
    /// appear on this first home screen, not on a later one.
    /// </summary>
    [Fact]
    public void An_account_that_is_ahead_is_offered_on_the_first_home_screen_although_the_login_ends_later()
    {
        HeadlessGame game = InstallLinked([6, 0, 0, 0], 400);
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 8);
        game.Machine.Network.Delay("/Client/", 0.3);

        game.Restart();
        // The open settings panel holds the offer back even after the answers are in. Closing it
        // must bring the offer without another visit to Home.
        game.Await(game.Get<IUiManager>().ShowPanel(ViewNames.Settings, ShowOrder.STACK));
        game.Advance(3);
        Assert.False(game.Shows("LoadLevel"));
        game.Tap("Settings/Close");

        game.TapThrough("LoadLevel/Yes");
        Assert.Equal(("8,0,0,0 400", false), (Progress, IsBlocked));
    }

    /// <summary>
    /// The sign-in is completed while the game has no focus. When the player returns, the question
    /// must still appear once the settings are closed, and answering it has to lift the block on
    /// the account.
    /// </summary>
    [Fact]
    public void Who_signs_in_after_lost_data_and_comes_back_from_the_browser_late_is_asked_what_opens_the_account()
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        LoseData(game);
        GoHome(game);
        Uri page = game.BeginSignIn();
        game.SetFocus(false);
        game.ChooseInBrowser(page, "Rose");
        game.Advance(1);
        game.SetFocus(true);
        game.Advance(0.5);
        game.TapThrough("Settings/Close", "LoadLevel/Yes");
        game.Advance(1);

        Assert.Equal(("5,0,0,0 400", false), (Progress, IsBlocked));
    }

    /// <summary>
    /// "Ignore" ends the question at once, but for the rest of this run the account stays untouched
    /// at 290. After the restart the 10 coins held back and the 10 new ones go up together: 290 +
    /// 20 = 310. The empty local levels must not lower the account's 5 and 400.
    /// </summary>
    [Fact]
    public void Never_ends_the_offer_and_the_account_is_written_again_from_the_next_start()
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        LoseData(game);
        GoHome(game);
        GoHome(game);

        game.TapThrough("LoadLevel/No", "Message/Ignore");
        Earn(game, 10);
        GoHome(game);
        Assert.Equal((false, 290), (game.Shows("LoadLevel"), Service.Currency(Id)));

        Restart(game);
        Earn(game, 10);
        GoHome(game);
        Assert.Equal((false, 310, "5,0,0,0 400"), (game.Shows("LoadLevel"), Service.Currency(Id), ProgressOf(Id)));
    }

    /// <summary>
    /// The new store starts at level 9 with score 900, ahead of the account in both rows, so the
    /// progress goes up without a question. Name, extra words, ad removal and coins still come back
    /// by themselves, and the coins end at 290 + 110 + 5 = 405.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 10)]
    public void Nobody_is_asked_to_restore_what_is_behind(int level, int score)
    {
        HeadlessGame game = Install(() => SetProgress([level, 0, 0, 0], score));
        PlayFabController.UpdateDisplayName("Shirin", null);
        PlayFabController.NoteAdRemoval();
        Service.Book.SetData(Id, "Extra_Persian", "آب");
        Earn(game, 110);
        GoHome(game);
        game.Machine.Medium = new MemoryMedium();
        // Prepare fills the fresh medium with progress, otherwise the start would look like lost
        // data and lead to an offer.
        game.Machine.Prepare = _ => SetProgress([9, 0, 0, 0], 900);
        Restart(game);
        GoHome(game);
        GoHome(game);
        Earn(game, 5);
        Assert.Equal((false, "9,0,0,0 900", "9,0,0,0 900"), (game.Shows("LoadLevel"), Progress, ProgressOf(Id)));
        Assert.Equal((405, 405), (Coins, Service.Currency(Id)));
        Assert.Equal(("Shirin", "آب", true), (Prefs.UserDisplayName, Prefs.GetExtraWords("Persian").FirstOrDefault(), Prefs.AreAdsRemoved));
    }

    /// <summary>
    /// LoseData has checked that consent is required at first. Once the account turns out to hold
    /// no progress and no coins, that ends silently and the local 290 coins are uploaded.
    /// </summary>
    [Fact]
    public void An_account_that_holds_nothing_asks_nothing()
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => (account.Currencies, account.CoinShares) = ([], []));
        LoseData(game);

        GoHome(game);
        GoHome(game);

        Assert.Equal((false, 290, 290), (game.Shows("LoadLevel"), Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// The level is known but the call that would tell the coins fails. The panel then leaves the
    /// coins out, and accepting changes the level alone: the local 290 + 500 = 790 stay as they
    /// are.
    /// </summary>
    [Fact]
    public void Coins_that_the_server_did_not_tell_are_neither_shown_nor_restored()
    {
        Service.KeepsShares = false;
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 4);
        Service.Script = (call, _) => (string?)call.Arguments?["syncCoins"] == "True" ? AccountService.Down : null;
        Restart(game);
        Earn(game, 500);
        GoHome(game);

        Assert.Equal((true, false), (game.Shows("LoadLevel/Level"), game.Shows("LoadLevel/Coins")));
        game.TapThrough("LoadLevel/Yes");
        Assert.Equal(("4,0,0,0 0", 790), (Progress, Coins));
    }

    /// <summary>
    /// The upload to an emptied account goes language by language and ends with the coins. A
    /// refused language stops it there: neither the fourth language nor the coins follow, the
    /// account stays blocked, and the console names the language and the reason.
    /// </summary>
    [Fact]
    public void An_empty_Google_account_gets_the_languages_in_order_and_then_the_coins_unless_one_fails()
    {
        HeadlessGame game = InstallLinked([4, 3, 2, 1], 500);
        Assert.Equal(["Persian", "English", "Arabic"], StartOnEmptyAccount(failing: "Arabic"));
        Assert.True(IsBlocked);
        Assert.Contains(game.App.Console.Lines, line => line.Text.Contains("Arabic") && line.Text.Contains("unknown language"));

        Service.Script = null;
        Restart(game);
        Assert.Equal(("4,3,2,1 500", 290, 290), (ProgressOf(Id), Coins, Service.Currency(Id)));
        string[] expected = [.. LanguageHandler.SupportedLanguages, "AndroidStartupEmptyAccountSync"];
        // Later calls may carry further reasons, so the comparison ends with the first coin sync.
        Assert.Equal(expected, StartOnEmptyAccount(null).Take(expected.Length));

        string[] StartOnEmptyAccount(string? failing)
        {
            // Emptying the account before each restart makes the game take it for a new one. The
            // failure is set in the same step, so it cannot affect an earlier login.
            Service.Change(Id, account => (account.Statistics, account.Currencies, account.CoinShares) = ([], [], []));
            Service.Script = (call, _) =>
                failing is not null && (string?)call.Arguments?["language"] == failing ? AccountService.Refused("unknown language") : null;
            Service.Calls.Clear();
            Restart(game);
            // A call is known by its language, or by its reason when it has none. Distinct keeps
            // the first appearance, so repeated calls do not disturb the order.
            return [.. Service.Calls.Select(call => (string?)(call.Arguments?["language"] ?? call.Arguments?["reason"])).OfType<string>().Distinct()];
        }
    }

    /// <summary>
    /// The 100 coins have to be counted once, whether their upload was lost, confirmed, or carried
    /// out without a readable answer: 290 + 100 = 390. The 1000 won elsewhere come on top, which
    /// gives 1390, so the game cannot simply write its own balance over the server's.
    /// </summary>
    [Theory]
    [InlineData(false, "never arrives", 0, 390)]
    [InlineData(false, "never arrives", 1000, 1390)]
    [InlineData(false, "arrives unconfirmed", 0, 390)]
    [InlineData(false, "arrives", 1000, 1390)]
    [InlineData(true, "never arrives", 1000, 1390)]
    [InlineData(true, "arrives unconfirmed", 1000, 1390)]
    public void Coins_that_were_not_uploaded_are_carried_over_once(bool keepsShares, string upload, int wonElsewhere, int expected)
    {
        Service.KeepsShares = keepsShares;
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Script = (_, answer) => upload switch
        {
            "arrives" => null,
            "arrives unconfirmed" => answer() with { Body = [] },
            _ => AccountService.Down,
        };
        Earn(game, 100);
        Service.Script = null;
        Service.Change(Id, account => account.Grant("GC", wonElsewhere));

        Restart(game, kill: true);

        Assert.Equal((expected, expected), (Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// The first 100 coins are booked without a readable answer and the next 10 fail outright. The
    /// failures must not wipe out the knowledge that the first upload is in doubt: 290 + 100 + 10 =
    /// 400, not 500 and not 390.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_upload_that_arrived_as_the_connection_broke_counts_once_however_many_fail_after_it(bool keepsShares)
    {
        Service.KeepsShares = keepsShares;
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Script = (_, answer) => answer() with { Body = [] };
        Earn(game, 100);
        Service.Script = (_, _) => AccountService.Down;
        Earn(game, 10);
        Service.Script = null;
        Restart(game, kill: true);
        Assert.Equal((400, 400), (Coins, Service.Currency(Id)));

        // Now one call fails and a visit to Home makes up for it, so the 5 coins arrive once as
        // well and give 405.
        Service.Fail("UpdateVirtualCurrency");
        Earn(game, 5);
        Service.Script = null;
        GoHome(game);
        Assert.Equal((405, 405), (Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// The doubtful upload dates from a time when the service kept no shares, and the restart finds
    /// one that does. The change must not make the 100 coins look unsent: 290 + 1 + 100 = 391,
    /// where counting twice would give 491.
    /// </summary>
    [Fact]
    public void An_upload_whose_answer_was_lost_counts_once_when_the_service_begins_to_keep_shares()
    {
        Service.KeepsShares = false;
        HeadlessGame game = Install();
        Earn(game, 1);
        Service.Script = (_, answer) => answer() with { Body = [] };
        Earn(game, 100);
        Service.Script = null;
        Service.KeepsShares = true;
        Restart(game, kill: true);
        GoHome(game);
        Assert.Equal((391, 391), (Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// The grant goes to the device account while the game is moving to the Google account. Its
    /// answer comes during the switch and has to be credited to the account it was sent for. Back
    /// on the device account there must be 290 + 100 = 390, neither 290 nor 490.
    /// </summary>
    [Fact]
    public void An_upload_that_is_answered_during_a_switch_counts_once()
    {
        Service.KeepsShares = false;
        InstallLinked([2, 0, 0, 0], 50);
        HeadlessGame game = Install();
        string device = Id;
        game.SignInWithGoogle();
        game.Machine.Network.Delay("ExecuteCloudScript", 3);
        game.Get<ICoinGrantFlow>().Grant(100, null, "Reward", "Test", animate: false, showToast: false);
        game.Frame(2);
        // The link takes 6 seconds against 3 for the upload, which keeps the switch open when the
        // upload is answered.
        game.Machine.Network.Delay("LinkCustomID", 6);
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        game.Machine.Network.ClearScripts();
        GoHome(game);
        SignOut(game);
        GoHome(game);
        Assert.Equal((device, 390, 390), (Id, Coins, Service.Currency(device)));
    }

    /// <summary>
    /// The pack of 500 and the 30 coins granted elsewhere meet in one start: 290 + 500 + 30 = 820.
    /// The parameter decides which answer comes later, the purchase or the balance, and both orders
    /// must give the same sum.
    /// </summary>
    [Theory]
    [InlineData("/sandbox/")]
    [InlineData("GetUserInventory")]
    public void A_purchase_that_is_settled_while_the_servers_balance_arrives_counts_once(string slower)
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        game.OpenShop();
        game.Machine.Network.Refuse("/sandbox/");
        game.Buy(ShopRig.SmallPack);
        // The refused request left a note of the purchase in Prefs. The later answer repeats its
        // attempt_id, so that the game can match it to this purchase.
        var note = JsonNode.Parse(Prefs.PendingPurchase)!;
        game.Machine.Network.ClearScripts();
        game.Machine.Network.Answer("/sandbox/", afterSeconds: slower == "/sandbox/" ? 2 : 0,
            body: $$"""{"attempt_id":"{{note["attempt_id"]}}","bought":true,"transaction_id":"1"}""");
        if (slower != "/sandbox/")
            game.Machine.Network.Delay(slower, 2);
        Service.Change(Id, account => account.Grant("GC", 30));

        Restart(game, kill: true);
        game.Advance(5);

        Assert.Equal((820, 820), (Coins, Service.Currency(Id)));
    }

    // Only shares tell that the wallet's 100 coins never went up, and that the friend's 300 were never claimed.
    [Theory]
    [InlineData(false, 940, 0)]
    [InlineData(true, 1040, 300)]
    public void A_store_from_its_spare_copy_takes_the_servers_balance_and_pays_nothing_twice(bool keepsShares, int expected, int reward)
    {
        // Without shares the result is 290 + 150 + 500 = 940: the local 100 cannot be told from
        // coins already sent. With shares they are known to be missing and come back, which makes
        // 1040, and the 300 reappear as a pending reward, not as coins.
        Service.KeepsShares = keepsShares;
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Prefs.Coins += 100;
        // The transfer is noted as open although the account already has its receipt "paid", so
        // carrying it out a second time would pay twice.
        Prefs.SetCoinTransfer(Id, new CoinTransfer("RG", 300, 300, "paid"));
        Service.Change(Id, account => account.Receipts.Add("paid"));
        Service.Change(Id, account => account.Grant("GC", 150));
        game.Frame();
        game.Machine.Medium = new Spare(game.Machine.Medium);
        // The slow login leaves time to earn the 500 coins before the server's balance is known.
        game.Machine.Network.Delay("LoginWithPlayFab", 3);

        // What is won or bought before the server has answered is no old note.
        Restart(game, kill: true);
        Earn(game, 500);
        game.Advance(4);

        GoHome(game);
        Assert.Equal((expected, reward), (Coins, Prefs.PendingReferralReward));
    }

    /// <summary>
    /// Here the levels are level 10 against 5 in Persian but 0 against 3 in English, so neither
    /// side can replace the other. The player gets no way out, neither a button nor Escape, until
    /// an attempt has failed. Closing then helps for this visit only.
    /// </summary>
    [Fact]
    public void A_mandatory_restore_cannot_be_left_until_it_has_failed_and_asks_again_at_each_visit_and_start()
    {
        HeadlessGame game = InstallLinked([5, 0, 0, 0], 400);
        Service.Change(Id, account => (account.Statistics["Player Level_English"], account.Currencies["GC"]) = (3, 500));
        SetProgress([10, 0, 0, 0], 500);
        Restart(game);
        game.Advance(1);
        game.Press(Key.Escape);
        game.Advance(1);
        Assert.DoesNotContain(["LoadLevel/No", "LoadLevel/Never", "LoadLevel/Close"], game.Shows);

        Service.Fail("UpdatePlayerLevelStat");
        game.Tap("LoadLevel/Yes");
        WaitForText(game, LocalizeStringKey.Alert.UnavailableNetworkAlert);
        game.TapThrough("LoadLevel/Close");
        game.Advance(6);
        // Coins can be spent while the account is blocked. The spending is kept and arrives with
        // the successful restore: 500 - 40 = 460 on both sides.
        Assert.True(CurrencyController.TrySpendCoin(40, "Hint", "Test"));
        Assert.Equal((false, true, "10,0,0,0 500"), (game.Shows("LoadLevel"), IsBlocked, Progress));
        GoHome(game);
        Assert.True(game.Shows("LoadLevel"));

        Service.Script = null;
        Restart(game);
        game.TapThrough("LoadLevel/Yes");
        game.Advance(0.5);
        // The merge keeps the 10 from here and takes the 3 from the account, and the result is
        // written to both.
        Assert.Equal(("10,3,0,0 500", "10,3,0,0 500", 460, 460, false), (Progress, ProgressOf(Id), Coins, Service.Currency(Id), IsBlocked));
    }

    /// <summary>
    /// Opening a notification replaces the home screen and the offer with it, without an answer.
    /// The question must return at the next visit, and once it is answered with yes it must stay
    /// away.
    /// </summary>
    [Fact]
    public void A_mandatory_restore_that_a_notification_pushes_aside_comes_back_at_the_next_quiet_home_screen()
    {
        HeadlessGame game = InstallLinked([6, 0, 0, 0], 400);
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 8);
        Restart(game);
        game.WaitFor("LoadLevel");
        game.LeaveAndOpen("Letter");
        Assert.Equal((true, false), (game.Shows("Main"), game.Shows("LoadLevel")));

        GoHome(game);
        game.TapThrough("LoadLevel/Yes");
        game.Advance(2);

        Assert.Equal(("8,0,0,0 400", false), (Progress, IsBlocked));
        GoHome(game);
        Assert.False(game.Shows("LoadLevel"));
    }

    /// <summary>
    /// The offer is fetched while the player is on the map and would be shown later. By then the
    /// device has reached level 7, so it has to be compared again: 7 against 7 is nothing to
    /// restore, 8 against 7 still is.
    /// </summary>
    [Theory]
    [InlineData(7, false)]
    [InlineData(8, true)]
    public void An_offer_that_the_player_has_overtaken_meanwhile_does_not_come(int levelThere, bool isOffered)
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        GoHome(game);
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = levelThere);
        game.Machine.Network.Delay("/Client/", 2);
        GoHome(game);
        game.TapThrough("OpenMap");
        game.Advance(5);
        Prefs.SetLevelsBaseOnLanguage([7, 0, 0, 0]);
        GoHome(game);
        game.Advance(1);

        Assert.Equal(isOffered, game.Shows("LoadLevel"));
    }

    /// <summary>
    /// The offer usually names the level after the last one won, as 6 for 5. At 1250 there is no
    /// next level, so the number must stay instead of becoming 1251.
    /// </summary>
    [Fact]
    public void Who_has_won_all_levels_is_offered_the_last_one()
    {
        HeadlessGame game = Install(() => SetProgress([1250, 0, 0, 0], 400));
        LoseData(game);
        GoHomeUntilRestoreIsOffered(game);

        Assert.Equal("مرحله ۱۲۵۰", game.TextIn("LoadLevel/Level"));
    }

    /// <summary>
    /// The first offer is about the player's own lost data. A sign-in to another account that
    /// completes meanwhile has to wait and ask afterwards, whichever way the first was answered.
    /// Without a sign-in, the repeated level updates must not queue a second offer.
    /// </summary>
    [Theory]
    [InlineData("LoadLevel/Yes", true)]
    [InlineData("LoadLevel/Never", true)]
    [InlineData("LoadLevel/Never", false)]
    public void A_question_about_another_account_comes_after_the_offer_that_is_open_but_a_newer_offer_does_not(string answer, bool signsIn)
    {
        InstallLinked([2, 0, 0, 0], 50);
        string google = Id;
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        LoseData(game);
        if (signsIn)
        {
            Uri page = game.BeginSignIn();
            game.Machine.Network.Delay("LoginWithOpenIdConnect", 15);
            game.ChooseInBrowser(page, "Rose");
        }

        GoHomeUntilRestoreIsOffered(game);
        // The first wait of 20 seconds outlasts the 15-second sign-in, so its answer arrives while
        // the offer is still open. The update before each wait gives a newer offer the chance to
        // come up.
        foreach (int seconds in (int[])[20, 1])
        {
            PlayFabController.UpdatePlayerLevel();
            game.Advance(seconds);
        }

        game.TapThrough(answer);
        game.Advance(3);
        // The second question may follow at once or at the next visit to Home, and either is
        // accepted.
        if (!game.Shows("LoadLevel"))
            GoHome(game);
        game.Advance(1);

        Assert.Equal(signsIn, game.Shows("LoadLevel"));
        if (signsIn)
        {
            // Accepting this question has to lead to the Google account, which shows that it was
            // not the first offer repeated.
            game.TapThrough("LoadLevel/Yes");
            game.WaitFor("Chapter");
            Assert.Equal(google, Id);
        }
    }

    // The device id has a file of its own, which stays.
    private static void LoseData(HeadlessGame game)
    {
        // The home visit comes before the medium is exchanged, while the old store is still in
        // use. The check at the end makes sure that the test starts from an empty device that
        // waits for consent; this is so even for an account that turns out to hold nothing.
        GoHome(game);
        game.Machine.Medium = new MemoryMedium();
        Restart(game);
        Assert.Equal(("0,0,0,0 0", true), (Progress, PlayFabController.IsProgressRecoveryConsentRequired));
    }

    /// <summary>
    /// Passes everything through to the wrapped medium, so the rows are the same as before, and
    /// differs in one flag: the contents claim to come from the spare copy. That lets a test reach
    /// the recovery path without damaging a store.
    /// </summary>
    private sealed class Spare(IStoreMedium medium) : IStoreMedium
    {
        public async Task<StoreContents> OpenAsync() => await medium.OpenAsync() with { CameFromSpare = true };

        public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable) => medium.WriteAsync(changes, durable);

        public Task CloseAsync() => medium.CloseAsync();
    }
}
