/*
 * Plays whole account histories through headless games against an in-memory account service, then
 * compares what the running game shows with what the service has stored. A typical test installs a
 * game, changes progress or coins, switches account, service or data folder, and goes home so that
 * the two sides settle before the assertions. Prefs, ScoreHandler and Coins are static and speak
 * for one game at a time, so tests with two running games call Frame on the one they mean before
 * using them. The coin sums share a few amounts: a new account holds 290, a pack adds 500, a
 * friend's gift is 300 and Earn adds its argument.
 */
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Game.Tests.Account;

/// <summary>An account's levels, coins and points change only by what is won, bought or spent while it is active.</summary>
public sealed class OwnProgressTests : AccountRig
{
    /// <summary>
    /// Rose is visited by Nightingale twice, and the second purchase and level come after Rose has
    /// signed out. Coins go 290 + 500 = 790, then 790 + 500 = 1290, and none of it may reach
    /// Nightingale or be lost at the sign-in that follows.
    /// </summary>
    [Fact]
    public void What_is_bought_and_won_while_signed_out_is_there_at_the_next_sign_in_whoever_visited_between()
    {
        // Runs before the install under test, because the static state and Id follow the newest
        // install.
        MakeNightingale();
        HeadlessGame game = InstallLinked([5, 0, 0, 0], 100);
        string rose = Id;
        BuyPack(game);
        SignOut(game);
        (Prefs.ExtraProgress, Prefs.ExtraTarget) = (12, 10);
        SwitchTo(game, "Nightingale");
        // The 12 of 10 set just before belongs to Rose, so the visitor must read its own 0 of 5
        // here, and the same pair must return after the sign-out below.
        Assert.Equal(("2,0,0,0 50", 290, 0, 5), (Progress, Coins, Prefs.ExtraProgress, Prefs.ExtraTarget));

        SignOut(game);
        Assert.Equal(("5,0,0,0 100", 790, rose, 12, 10), (Progress, Coins, Id, Prefs.ExtraProgress, Prefs.ExtraTarget));
        BuyPack(game);
        SetProgress([6, 0, 0, 0], 160);
        ScoreHandler.SetTotalWeekScore(60);
        SwitchTo(game, "Nightingale");
        // The visitor stands at level 2, so a 6 here would mean that Rose's highest level had
        // leaked.
        Assert.Equal(2, Prefs.MaxUnlockedLevel);
        SignOut(game);
        game.SignInWithGoogle("Rose");
        GoHome(game);

        Assert.Equal(("6,0,0,0 160", 1290, 60), (Progress, Coins, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages()));
        // The same three figures are read from the service, which proves that they were uploaded
        // and do not merely survive on this computer.
        Assert.Equal(("6,0,0,0 160", 1290, 60), (ProgressOf(rose), Service.Currency(rose), WeekOf(rose)));
    }

    /// <summary>
    /// The null case never sees the offer. The two answers may differ in the level taken over, but
    /// not in the coins: 290 + 500 + 5 = 795 each time.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("LoadLevel/Yes")]
    [InlineData("LoadLevel/Never")]
    public void A_device_account_takes_back_its_own_after_a_visit_elsewhere_whatever_a_restore_offer_is_answered(string? answer)
    {
        InstallLinked([2, 0, 0, 0], 50);
        HeadlessGame game = Install(() => SetProgress([30, 4, 0, 0], 700));
        string device = Id;
        BuyPack(game);
        SwitchTo(game, "Rose");
        SignOut(game);
        if (answer is not null)
        {
            // Raising the stored level to 33, above the local 30, gives the service something to
            // offer. Yes then turns 30 into 33 and leaves the second language at 4.
            Service.Change(device, account => account.Statistics["Player Level_Persian"] = 33);
            GoHomeUntilRestoreIsOffered(game);
            game.TapThrough(answer);
            game.Advance(1);
        }

        Earn(game, 5);
        Assert.Equal((answer == "LoadLevel/Yes" ? "33,4,0,0 700" : "30,4,0,0 700", 795, 795), (Progress, Coins, Service.Currency(device)));
    }

    /// <summary>
    /// Plays on a second service and returns to the first. Rewards, found words, claimed gifts,
    /// week points and the level in play come along, while the display name stays the one that was
    /// given on the first service.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_comes_back_from_another_service_brings_along_what_waits_there(bool isVisitor)
    {
        if (isVisitor)
            MakeNightingale();
        HeadlessGame game = Install(() => Prefs.SetExtraWords(["tea"], "English"));
        (Prefs.ExtraProgress, Prefs.ExtraTarget) = (7, 10);
        PlayFabController.UpdateDisplayName("Shirin", null);
        if (isVisitor)
            SwitchTo(game, "Nightingale");
        using var other = new AccountService();
        MoveTo(game, other);
        PlayFabController.UpdateDisplayName("Parvin", null);
        // These balances exist on the second service alone. The assertions after the return find
        // the 700 of WG as the weekly challenge reward and the 300 of RG as the pending referral
        // reward.
        other.Change(Id, account => (account.Currencies["WG"], account.Currencies["RG"]) = (700, 300));
        GoHome(game);
        game.TapThrough("Message/Close", "Home/Play");
        game.Advance(1);
        game.DismissTutorial();
        // One answer and one extra word give the level a score above zero, one shown row and one
        // found word, which are compared again after the return.
        game.Swipe(game.Level.AnswerWords[0]);
        game.Swipe(game.Level.ExtraWords[0]);
        game.Advance(1);
        (int score, string[] words) = (ScoreHandler.ScoreOfCurrentLevel, Prefs.GetExtraWords("Persian"));
        (Prefs.ShouldHaveSeasonReward, Prefs.AreAdsRemoved) = (true, true);
        Prefs.ClaimedGift("garden_gift_1");
        Prefs.MonthlyChallengeSaveData = "{}";
        ScoreHandler.SetTotalWeekScore(60);

        MoveTo(game, Service);
        Assert.Equal((700, 300, true), (Prefs.WeeklyChallengeReward, Prefs.PendingReferralReward, Prefs.ShouldHaveSeasonReward));
        // Shirin was set on the first service and Parvin on the second, so the returning player is
        // Shirin again, with the 60 points and the removal of the ads now stored on the first
        // service as well.
        Assert.Equal(("Shirin", 60, "true"), (Prefs.UserDisplayName, WeekOf(Id), Service.Book.GetData(Id, "AdsRemoved")));
        Assert.Equal([.. words, "tea"], Prefs.GetExtraWords("Persian").Concat(Prefs.GetExtraWords("English")));
        // Progress stood at 7 before the move, and the one extra word found on the other service
        // makes it 8.
        Assert.Equal((8, 10), (Prefs.ExtraProgress, Prefs.ExtraTarget));
        Assert.Equal((true, "{}"), (Prefs.IsClaimedGift("garden_gift_1"), Prefs.MonthlyChallengeSaveData));
        game.TapThrough("Message/Close", "Home/Play");
        game.Advance(1);
        var play = game.Get<Game.Play.GameplaySession>();
        Assert.Equal((score, true, 1), (ScoreHandler.ScoreOfCurrentLevel, score > 0, play.WordRegion!.Lines.Count(row => row.IsShown)));
        Assert.Equal(words, play.ExtraWord!.ExtraWords);
    }

    // "Copy" puts back the data folder of the moment before the first claim.
    [Theory]
    [InlineData("claim, home, there, home")]
    [InlineData("home, claim, there, home, there")]
    [InlineData("home, claim, copy, home, claim, there")]
    [InlineData("claim, home, copy, home, claim, there, claim")]
    [InlineData("home, claim, there, copy, claim, home")]
    [InlineData("home, there, copy, home, claim, copy, claim, home, claim")]
    public void A_prize_is_paid_once_wherever_its_player_goes(string road)
    {
        // The prize of 300 is granted on the second service, where every road begins. Whatever the
        // order of moves, claims and restored folders, the player must end with 290 + 300 = 590
        // and nothing pending.
        HeadlessGame game = Install();
        using var other = new AccountService();
        MoveTo(game, other);
        other.Change(Id, account => account.Grant("RG", 300));
        GoHome(game);
        MemoryMedium copy = CopyData(game);
        AccountService service = other;
        foreach (string step in road.Split(", "))
        {
            // Each restart gets a new medium filled from the copy, so the copy itself stays as it
            // was taken and the last road can put it back twice. The step leaves the current
            // service unchanged.
            if (step == "copy")
                RestartWith(game, new MemoryMedium(game.Await(copy.OpenAsync())));
            else if (step != "claim")
                MoveTo(game, service = step == "home" ? Service : other);
            GoHome(game);
            game.Advance(1);
            // A claim step taps only if the message offers its button. A road may therefore ask
            // for a claim where nothing is left to pay, and the step then does nothing.
            if (step == "claim" && game.CanTap("Message/Action"))
                game.Tap("Message/Action");
        }

        GoHome(game);
        // The balance is read from the service of the last move. For "claim, home, there, home"
        // that is the first one, which must hold the 590 although the prize was granted on the
        // other.
        Assert.Equal((590, 0, 590), (Coins, Prefs.PendingReferralReward, service.Currency(Id)));
    }

    /// <summary>
    /// Restoring an old folder must neither undo nor repeat what the service already knows, with or
    /// without a linked account.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_data_folder_put_back_from_a_copy_keeps_what_was_bought_and_won_after_the_copy(bool isLinked)
    {
        HeadlessGame game = isLinked ? InstallLinked([1, 0, 0, 0], 10) : Install();
        // SetTotalWeekScore adds its argument to the week, so the three calls here give 100 + 300
        // + 250 = 650.
        ScoreHandler.SetTotalWeekScore(100);
        GoHome(game);
        MemoryMedium copy = CopyData(game);
        BuyPack(game);
        ScoreHandler.SetTotalWeekScore(300);
        GoHome(game);

        // The folder now knows just the first 100 points and 290 coins. The pack and the 300
        // points have to come back from the service before the next gains are added.
        RestartWith(game, copy);
        ScoreHandler.SetTotalWeekScore(250);
        GoHome(game);
        Earn(game, 5);

        Assert.Equal((795, 795, 650), (Coins, Service.Currency(Id), WeekOf(Id)));
    }

    /// <summary>
    /// Both computers start from the same 290 coins and 100 points and use the same account. Each
    /// purchase and each score must count once: 290 + 500 + 500 = 1290 and 100 + 200 + 110 = 410.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Two_computers_with_a_copied_data_folder_each_add_their_own(bool isLinked)
    {
        HeadlessGame game = isLinked ? InstallLinked([1, 0, 0, 0], 10) : Install();
        ScoreHandler.SetTotalWeekScore(100);
        GoHome(game);
        HeadlessGame copy = InstallCopy(game);

        foreach ((HeadlessGame buyer, int points) in new[] { (game, 200), (copy, 110) })
        {
            // A frame of the buyer comes first, so that the static score and coin calls that
            // follow act on that computer.
            buyer.Frame();
            BuyPack(buyer);
            ScoreHandler.SetTotalWeekScore(points);
            GoHome(buyer);
        }

        // The first computer needs another visit to the home screen to learn what the second one
        // has added since.
        GoHome(game);
        Assert.Equal((1290, 1290, 410), (Coins, Service.Currency(Id), WeekOf(Id)));
    }

    /// <summary>
    /// Two computers show the same offer of 300 coins. The copy takes it first, and the tap on the
    /// message still open in the first game must leave both balances at 590 instead of 890.
    /// </summary>
    [Fact]
    public void A_friends_coins_that_a_copy_has_claimed_meanwhile_are_not_paid_by_a_message_that_is_still_open()
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant("RG", 300));
        GoHome(game);
        game.WaitFor("Message/Action");
        HeadlessGame copy = InstallCopy(game);
        GoHome(copy);
        copy.TapThrough("Message/Action");
        copy.Advance(1);
        Assert.Equal(590, Coins);

        // As a home screen's late look at the account does.
        game.Frame();
        PlayFabController.ManageInventory(handleCoins: true);
        game.Advance(0.5);
        game.Tap("Message/Action");
        game.Advance(1);
        GoHome(game);
        Assert.Equal((590, 0, 590), (Coins, Prefs.PendingReferralReward, Service.Currency(Id)));
    }

    /// <summary>
    /// The lists are merged language by language: 30 comes from the service and 20 from the new
    /// local play. The score becomes the higher one, 400, and not the sum of 700.
    /// </summary>
    [Fact]
    public void After_lost_data_signing_in_to_the_same_account_keeps_the_higher_level_of_each_language()
    {
        HeadlessGame game = InstallLinked([30, 0, 0, 0], 400);
        string id = Id;
        RestartWith(game, new MemoryMedium());
        SetProgress([0, 20, 0, 0], 300);

        SwitchTo(game, "Rose");

        Assert.Equal(("30,20,0,0 400", "30,20,0,0 400"), (Progress, ProgressOf(id)));
    }

    [Fact]
    public void Coins_that_could_not_be_uploaded_wait_for_the_next_sign_in()
    {
        InstallLinked([1, 0, 0, 0], 10);
        string rose = Id;
        HeadlessGame game = Install();
        SwitchTo(game, "Rose");
        // The coin upload fails from here until Script is cleared, so the 500 of the pack stay on
        // this computer while the service still says 290.
        Service.Fail("UpdateVirtualCurrency");
        BuyPack(game);
        SignOut(game);
        Service.Script = null;

        game.SignInWithGoogle();
        game.WaitFor("LoadLevel/Coins");
        // The text is 790 in Persian digits: the restore offer already counts the 500 waiting here
        // on top of the stored 290.
        Assert.Contains("۷۹۰", game.TextIn("LoadLevel/Coins"));
        game.TapThrough("LoadLevel/Yes");
        game.Advance(1);

        Assert.Equal((790, 790), (Coins, Service.Currency(rose)));
    }

    /// <summary>
    /// The answer to a purchase arrives after the switch was accepted but before it is complete.
    /// The pack must land in the wallet that is active in the end, and once only.
    /// </summary>
    [Fact]
    public void A_purchase_that_is_answered_during_the_switch_is_in_the_wallet_that_the_player_has_afterwards()
    {
        InstallLinked([1, 0, 0, 0], 10);
        string rose = Id;
        HeadlessGame game = Install();
        string device = Id;
        game.OpenShop();
        // Refusing the store's answers leaves the purchase open, so its attempt id can be read
        // from Prefs and used for the later answer.
        game.Machine.Network.Refuse("/sandbox/");
        game.Buy(ShopRig.SmallPack);
        game.CloseShop();
        game.SignInWithGoogle();
        string attempt = (string)JsonNode.Parse(Prefs.PendingPurchase)!["attempt_id"]!;
        // One second of delay on the client calls keeps the switch under way while the purchase is
        // being settled.
        game.Machine.Network.Delay("/Client/", 1);

        game.TapThrough("LoadLevel/Yes");
        game.Machine.Network.Answer("/sandbox/", body: $$"""{"attempt_id":"{{attempt}}","bought":true,"transaction_id":"1"}""");
        StoreEventHandler.Instance.SettleOpenPurchase();
        game.Advance(0.5);
        // Half a second in, the device account is still active and already shows 290 + 500. After
        // the switch the pack belongs to Rose, and the device account is back at 290.
        Assert.Equal((device, 790), (Id, Coins));
        game.WaitFor("Chapter");
        game.Machine.Network.ClearScripts();
        GoHome(game);
        GoHome(game);

        Assert.Equal((790, 790, 290), (Coins, Service.Currency(rose), Service.Currency(device)));
    }

    /// <summary>
    /// Two computers each spend 200 of the same 290, which is 110 more than there was. That
    /// shortfall is forgiven, so a pack leaves 500, and setting the service back to the earlier 290
    /// must not bring the debt up again and leave 390.
    /// </summary>
    [Fact]
    public void Coins_that_two_computers_have_spent_twice_stay_forgiven_when_the_service_is_set_back()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame other = Install();
        SwitchTo(other, "Rose");
        var before = Service.BackUp(Id);
        foreach (HeadlessGame spender in (HeadlessGame[])[game, other])
        {
            spender.Frame();
            // Both calls succeed because the second computer has not yet heard of the first one's
            // spending.
            Assert.True(CurrencyController.TrySpendCoin(200, "Hint", "Test"));
            spender.Advance(0.5);
        }

        BuyPack(game);
        Service.SetBack(before);
        Restart(game);

        Assert.Equal((500, 500), (Coins, Service.Currency(Id)));
    }

    [Theory]
    [InlineData("lost data")]
    [InlineData("new computer")]
    [InlineData("lost answers, and a start that reaches only the device account")]
    public void Restoring_an_account_that_has_bought_it_ends_the_ads(string reason)
    {
        HeadlessGame game = InstallLinked([5, 0, 0, 0], 100);
        game.Get<PurchaseTransactionProcessor>().RunPostGrantActions(new ShopItemModel { Uuid = "1", Id = "remove_ads", RemoveAds = true });
        game.Advance(0.5);
        if (reason == "lost data")
            RestartWith(game, new MemoryMedium());
        else
            game = Install();

        // The device account is asked before any sign-in.
        Assert.Equal(reason == "lost data", Prefs.AreAdsRemoved);

        Service.Fail(reason.StartsWith("lost answers", StringComparison.Ordinal) ? "GetUserData" : "");
        SwitchTo(game, "Rose");
        if (reason.StartsWith("lost answers", StringComparison.Ordinal))
        {
            // As after an earlier visit to this account on the same day.
            Prefs.SetLastExtraWordsSyncedTime("Persian", TimeController.GetCurrentTime(DateTimeKind.Local).Ticks);
            Service.Fail("LoginWithCustomID");
            Restart(game);
            Service.Script = null;
            Restart(game);
        }

        Assert.True(Prefs.AreAdsRemoved);
        SignOut(game);
        // Leaving the account must not bring the ads back, even on a new computer whose device
        // account never bought their removal.
        Assert.True(Prefs.AreAdsRemoved);
    }

    /// <summary>
    /// The flag is set on the service behind the game's back. A visit to the home screen on the
    /// same day does not notice it, while one on the next day does.
    /// </summary>
    [Fact]
    public void The_end_of_the_ads_that_another_computer_buys_comes_within_a_day_and_takes_the_offer_away()
    {
        InstallLinked([40, 0, 0, 0], 100);
        HeadlessGame game = Install();
        SwitchTo(game, "Rose");
        Prefs.SetDenyToLoadLevel(true);
        Service.Book.SetData(Id, "AdsRemoved", "true");
        GoHome(game);
        Assert.False(Prefs.AreAdsRemoved);

        game.Machine.Clock.Ahead = TimeSpan.FromDays(1);
        // The first look on the new day fails. The next visit must ask again, so a failed request
        // may not count as that day's look.
        Service.Fail("GetUserData");
        GoHome(game);
        Service.Script = null;
        // The answer takes five seconds, long enough for the player to open the offer and reach
        // the purchase view. Its arrival has to close the panel and remove the button.
        game.Machine.Network.Delay("GetUserData", 5);
        GoHome(game);
        game.TapThrough("remove_ads/Open", "RemoveAdsPopup/Price");
        Assert.True(game.Shows(ViewNames.TestPurchase));
        game.Advance(5);
        Assert.Equal((true, false, false), (Prefs.AreAdsRemoved, game.Get<IUiManager>().IsPanelShowing, game.Shows("remove_ads/Open")));
    }

    /// <summary>
    /// Both accounts stand at level 3, so rows or points saved by one would fit the other's level
    /// and show up at once if they were not kept apart.
    /// </summary>
    [Fact]
    public void The_other_accounts_newest_level_begins_empty_and_the_own_one_waits()
    {
        // The first levels may lack extra words.
        InstallLinked([3, 0, 0, 0], 0);
        HeadlessGame game = Install(() => SetProgress([3, 0, 0, 0], 0));
        Play();
        game.DismissTutorial();
        game.Swipe(game.Level.AnswerWords[0]);
        game.Swipe(game.Level.ExtraWords[0]);
        game.Advance(1);
        int score = ScoreHandler.ScoreOfCurrentLevel;
        Assert.True(score > 0);
        Prefs.IsEligibleForLevelReward = true;

        GoHome(game);
        game.SignInWithGoogle();

        // As a wheel that still turns leaves it.
        Prefs.OwedWheelPrize = 300;
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        GoHome(game);
        Play();
        // No score and no shown row: the device account's play of this same level is not visible
        // to Rose.
        Assert.Equal((0, 0), (ScoreHandler.ScoreOfCurrentLevel, CountRows()));
        game.Swipe(game.Level.ExtraWords[1]);
        game.Advance(1);

        // As every prize that was paid leaves it.
        (Prefs.IsEligibleForLevelReward, Prefs.OwedWheelPrize) = (false, null);
        using var other = new AccountService();
        MoveTo(game, other);
        MoveTo(game, Service);
        // The reward flag and the prize were cleared during the visit, so both must come from what
        // was set aside: 290 + the owed 300 = 590.
        Assert.Equal((true, 590), (Prefs.IsEligibleForLevelReward, Coins));
        Play();
        int extraWords = game.Get<Game.Play.GameplaySession>().ExtraWord!.ExtraWords.Count;
        // Score and row are those of the first play, while the list of extra words holds both
        // words that were swiped, one before the switch and one after it.
        Assert.Equal((score, 1, 2), (ScoreHandler.ScoreOfCurrentLevel, CountRows(), extraWords));

        void Play()
        {
            game.TapThrough("Home/Play");
            game.Advance(1);
        }

        int CountRows() => game.Get<Game.Play.GameplaySession>().WordRegion!.Lines.Count(row => row.IsShown);
    }

    /// <summary>
    /// The device account leaves with stars, a claimed gift and 30 coins above the starting 290.
    /// Rose must see none of it, and all of it must be there after the sign-out.
    /// </summary>
    [Fact]
    public void Each_account_has_its_own_gifts_and_challenges_and_is_paid_for_them_alone()
    {
        InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame game = Install();
        Prefs.SeenDailyChallengeGameplayTutorial = true;
        IMonthlyChallengeService challenge = game.Get<IMonthlyChallengeService>();
        challenge.StartAttempt(challenge.GetPanelModel(0).Today);
        challenge.RecordStars(2);
        game.Advance(1);
        Prefs.ClaimedGift("garden_gift_1");
        Prefs.SetExtraWordsOfDailyChallenge("today", ["tea"]);

        SwitchTo(game, "Rose");
        Assert.Empty(Prefs.GetExtraWordsOfDailyChallenge("today"));
        Assert.Equal((0, 290, false), (challenge.GetPanelModel(0).StarCount, Coins, Prefs.IsClaimedGift("garden_gift_1")));
        SignOut(game);
        Assert.Equal((2, 320, true), (challenge.GetPanelModel(0).StarCount, Coins, Prefs.IsClaimedGift("garden_gift_1")));
    }

    /// <summary>
    /// Nightingale is at level 6 and Rose at 2. The statistics cannot be read during the return, so
    /// the highest level must come from Rose's own kept progress and not from the visitor's.
    /// </summary>
    [Fact]
    public void After_a_return_during_the_splash_the_highest_level_is_the_accounts_own()
    {
        HeadlessGame other = Install(() => SetProgress([6, 0, 0, 0], 50));
        other.SignInWithGoogle("Nightingale");
        GoHome(other);
        HeadlessGame game = InstallLinked([2, 0, 0, 0], 100);
        string rose = Id;
        SignOut(game);
        SwitchTo(game, "Nightingale");
        Service.Fail("GetPlayerStatistics");
        SignOut(game);
        Service.Script = null;
        Restart(game);
        Assert.Equal((rose, "2,0,0,0 100", 2), (Prefs.ProgressOwner, Progress, Prefs.MaxUnlockedLevel));
    }

    [Fact]
    public void Extra_words_stay_with_their_account_and_a_late_download_unites_both_lists()
    {
        InstallLinked([1, 0, 0, 0], 10);
        string rose = Id;
        Service.Book.SetData(rose, "Extra_Persian", "آب");
        HeadlessGame game = Install(() => Prefs.SetExtraWords(["tea"], "English"));
        string device = Id;
        // The download of Rose's list fails at the switch, so the word added below is stored
        // before the older word on the service is known. The later start has to unite the two and
        // upload the result.
        Service.Fail("GetUserData");
        SwitchTo(game, "Rose");
        Assert.Empty(Prefs.GetExtraWords("English"));
        Prefs.SetExtraWords(["باد"], "Persian");
        Service.Script = null;
        Restart(game);
        game.Advance(1);

        Assert.Equal(["آب", "باد"], Prefs.GetExtraWords("Persian"));
        // The English word of the device account must not appear under Rose, so that entry stays
        // missing on the service.
        Assert.Equal(("آب,باد", null), (Service.Book.GetData(rose, "Extra_Persian"), Service.Book.GetData(rose, "Extra_English")));

        Prefs.SetExtraWords(["آب", "باد", "خاک"], "Persian");
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google");
        // The slow login leaves a gap in the middle of the sign-out. The upload started in that
        // gap carries Rose's words and must not write them to the device account.
        game.Machine.Network.Delay("LoginWithPlayFab", 2);
        game.TapThrough("SignOut");
        PlayfabUtility.SetUserExtraFromLocal();
        WaitForText(game, LocalizeStringKey.Alert.AccountSignedOutAlert);
        game.Advance(3);
        Restart(game);
        Assert.Equal((0, "tea", null),
            (Prefs.GetExtraWords("Persian").Length, Prefs.GetExtraWords("English").Single(), Service.Book.GetData(device, "Extra_Persian")));
    }

    /// <summary>
    /// Never refuses the old progress, not the money: levels and score stay at zero, while the
    /// coins are 290 + 500 + 5 = 795 and remain so after another start.
    /// </summary>
    [Fact]
    public void After_never_the_coins_are_the_accounts_own_all_the_same()
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        BuyPack(game);
        RestartWith(game, new MemoryMedium());
        GoHomeUntilRestoreIsOffered(game);
        game.TapThrough("LoadLevel/Never");
        game.Advance(1);

        Earn(game, 5);
        Assert.Equal(("0,0,0,0 0", 795), (Progress, Coins));
        Restart(game);
        Assert.Equal((795, 795), (Coins, Service.Currency(Id)));
    }

    /// <summary>
    /// Closing the message leaves the 300 unclaimed. Rose must neither be offered them nor see them
    /// as pending, and after the return they can still be claimed for 590.
    /// </summary>
    [Fact]
    public void A_friends_coins_that_were_not_claimed_wait_in_their_own_account()
    {
        InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant("RG", 300));
        GoHome(game);
        game.TapThrough("Message/Close");
        game.SignInWithGoogle();
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        GoHome(game);
        Assert.Equal((false, 0), (game.Shows("Message"), Prefs.PendingReferralReward));

        SignOut(game);
        GoHome(game);
        game.TapThrough("Message/Action");
        game.Advance(1);
        Assert.Equal(590, Coins);
    }

    // Such a version kept all progress in one place, and its notes could be about an account that the player had left.
    [Theory]
    [InlineData(true, 30)]
    [InlineData(false, 0)]
    public void An_older_versions_data_belongs_to_the_account_that_was_active(bool knowsBalance, int wonElsewhere)
    {
        HeadlessGame game = InstallLinked([5, 0, 0, 0], 100);
        string id = Id;
        game.Quit();
        // Prepare changes the stored data before the next start. The game is quit first, so that
        // the old session cannot write its own values over these.
        game.Machine.Prepare = app =>
        {
            Array.ForEach(["progress_owner", "first_progress_owner"], app.Store.Encrypted.DeleteKey);
            app.Store.Encrypted.SetString("KnownServerCoinOwnerId", knowsBalance ? id : "");
            // These notes belong to another account. Counting them here would add 2000 - 1210 =
            // 790 coins that this account never had.
            if (!knowsBalance)
                Prefs.KeptCoinShares = """{"another":{"won":2000,"spent":1210}}""";
            Prefs.Coins += 100;
        };
        Service.Change(id, account => account.Grant("GC", wonElsewhere));
        Restart(game, kill: true);
        GoHome(game);

        // The 100 added locally count on top of 290. With a known balance, the 30 won elsewhere
        // can be told apart from them and are added too, which gives 420; the other case ends at
        // 390.
        Assert.Equal(("5,0,0,0 100", 390 + wonElsewhere, 390 + wonElsewhere), (Progress, Coins, Service.Currency(id)));
    }

    [Fact]
    public void An_older_version_that_has_signed_in_meanwhile_leaves_no_account_read_only()
    {
        HeadlessGame other = InstallLinked([5, 0, 0, 0], 100);
        string google = Id;
        // Read before the next install, because Prefs then speaks for the new game.
        string silentId = Prefs.GoogleOidcSilentLoginId;
        HeadlessGame game = Install(() => SetProgress([2, 0, 0, 0], 50));
        game.Quit();
        game.Machine.Prepare = app =>
        {
            // As such a version stores it: all in one place.
            (Prefs.GoogleOidcPlayFabId, Prefs.GoogleOidcSilentLoginId, Prefs.FullPlayFabId) = (google, silentId, google);
            (Prefs.IsGoogleOidcLinked, Prefs.IsLinkedToCloud) = (true, true);
            Prefs.SetLevelsBaseOnLanguage([5, 0, 0, 0]);
            Prefs.SetTotalScore("Persian", 100);
            app.Store.Encrypted.SetString("KnownServerCoinOwnerId", google);
            // The noted balance equals the local 290, so nothing counts as won or spent since. The
            // 5 earned later make 295 on both sides, which also shows that the account accepts
            // changes.
            app.Store.Encrypted.SetInt("KnownServerCoin", 290);
            app.Store.Encrypted.SetString("KnownCoinShares", "");
            Prefs.Coins = 290;
        };
        Restart(game, kill: true);
        GoHome(game);
        Earn(game, 5);
        Assert.Equal((google, false, "5,0,0,0 100", 295, 295), (Id, IsBlocked, Progress, Coins, Service.Currency(google)));
    }

    /// <summary>
    /// The restart lets the game sign in to the service just set, and the visit to the home screen
    /// gives it the chance to exchange what is waiting.
    /// </summary>
    private static void MoveTo(HeadlessGame game, AccountService service)
    {
        game.Machine.Services.Override(service);
        Restart(game);
        GoHome(game);
    }

    /// <summary>
    /// Reads the service's own record and not the game's view. The id must exist there; an account
    /// without the statistic counts as 0.
    /// </summary>
    private int WeekOf(string id) => Service.Book.Find(id)!.Statistics.GetValueOrDefault("WeeklyTotalScore");

    /// <summary>Another computer with a copy of this one's data folder.</summary>
    private HeadlessGame InstallCopy(HeadlessGame game)
    {
        // The device id lies in a file beside the stored data, so it is copied separately. Without
        // it the second machine would be a different device and not reach the same device account.
        var second = new TestMachine { Medium = CopyData(game) };
        Directory.CreateDirectory(second.DataFolder);
        File.Copy(Path.Combine(game.Machine.DataFolder, "device-id"), Path.Combine(second.DataFolder, "device-id"));
        return Install(machine: second);
    }

    /// <summary>
    /// Creates the account that visits in several tests, with level 2 and 50 points to tell it from
    /// the others. It installs a game of its own, so call it before the install under test.
    /// </summary>
    private void MakeNightingale()
    {
        HeadlessGame other = Install(() => SetProgress([2, 0, 0, 0], 50));
        other.SignInWithGoogle("Nightingale");
        GoHome(other);
    }
}
