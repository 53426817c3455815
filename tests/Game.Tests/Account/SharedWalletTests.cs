/*
 * Plays one or more installations on a Google account and checks that the wallet and the service's
 * balance end up equal, with what each computer won or bought counted once. InstallLinked makes
 * the account, with 290 coins at the start, and Join signs another computer in, so it has to come
 * after. The tests then change one side while the other is minimised, offline or holding older
 * data, and let them meet through GoHome or Restart. Progress from the account is offered in the
 * LoadLevel dialog, which AcceptRestore answers. The last test does this with random steps and
 * compares the result with a tally.
 */
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Tests.WholeGame;
using Quorvanta.Headless;
using Quorvanta.Services.Accounts;
using Quorvanta.Services.Store;

namespace Quorvanta.Game.Tests.Account;

/// <summary>Coins are gone only when they are spent, or when the player has chosen another account in their place.</summary>
public sealed class SharedWalletTests : AccountRig
{
    /// <summary>
    /// What one purchase through BuyPack adds to the wallet; the random test multiplies it by the
    /// purchases that the store counted.
    /// </summary>
    private const int PackCoins = 500;

    [Theory]
    [InlineData("minimised")]
    [InlineData("restore offer")]
    [InlineData("mandatory restore")]
    [InlineData("switch dialog")]
    public void A_game_left_open_keeps_what_the_other_computer_has_bought_meanwhile(string waiting)
    {
        HeadlessGame buyer = InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame open = Install();
        open.SignInWithGoogle();
        // The switch dialog case leaves the question that follows the sign-in open, so that it is
        // answered only after the other computer's purchase.
        if (waiting != "switch dialog")
            AcceptRestore(open);
        // Both restore cases get here, as each name contains the word; the level 4 on the service
        // is ahead of the 1 stored here and gives a reason to offer.
        if (waiting.Contains("restore"))
        {
            Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 4);
            if (waiting == "mandatory restore")
                Restart(open);
            GoHomeUntilRestoreIsOffered(open);
        }

        open.Minimise();
        BuyPack(buyer);
        buyer.Quit();
        open.Restore();
        if (waiting != "minimised")
            AcceptRestore(open);
        Earn(open, 5);

        // 290 + 500 + 5 = 795; an old 290 written over the purchase would end at 295.
        Assert.Equal((795, 795), (Coins, Service.Currency(Id)));
    }

    [Fact]
    public void What_was_won_and_bought_on_the_other_computer_is_offered_to_who_comes_back_once_a_visit()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 4);
        Service.Book.SetData(Id, "AdsRemoved", "true");
        game.Tap("OpenSettings");
        LookAway();
        Assert.False(game.Shows("LoadLevel"));
        game.Tap("Settings/Close");
        game.Advance(1);
        Assert.True(game.Shows("LoadLevel"));
        game.Press(Key.Escape);
        game.Advance(1);
        LookAway();
        Assert.False(game.Shows("LoadLevel"));

        // It does not take the place of what else is due.
        Prefs.GameUpdateReward = 70;
        GoHome(game);
        game.TapThrough("Message/Close");
        AcceptRestore(game);
        Assert.Equal(("4,0,0,0 10", true), (Progress, Prefs.AreAdsRemoved));

        void LookAway()
        {
            game.SetFocus(false);
            game.SetFocus(true);
            game.Advance(1);
        }
    }

    [Fact]
    public void Levels_won_on_the_other_computer_are_offered_at_the_visit_that_hears_of_them()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 4);
        GoHome(game);
        Assert.True(game.Shows("LoadLevel"));
    }

    [Theory]
    [InlineData("at a start")]
    [InlineData("by signing in")]
    public void A_yes_takes_an_earlier_never_back(string yes)
    {
        InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame game = Join();
        WinElsewhere(4);
        GoHome(game);
        game.TapThrough("LoadLevel/Never");
        // The Never given at level 4 also holds for level 5, until a yes ends it.
        WinElsewhere(5);
        GoHome(game);
        game.Advance(1);
        Assert.False(game.Shows("LoadLevel"));

        if (yes == "at a start")
        {
            // A start offers the restore in spite of the Never, as signing in again does, and the
            // yes that follows lets level 6 be offered.
            Restart(game);
        }
        else
        {
            SignOut(game);
            game.SignInWithGoogle();
        }

        AcceptRestore(game);
        WinElsewhere(6);
        GoHome(game);

        game.WaitFor("LoadLevel");

        void WinElsewhere(int level) => Service.Change(Id, account => account.Statistics["Player Level_Persian"] = level);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, 95)]
    [InlineData(3, 0)]
    public void A_service_that_went_back_in_time_gets_its_coins_again(int winsElsewhereSince, int rewardsSince)
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame other = Join();
        // Taken before the purchase and the rewards, so setting it back takes these from the
        // service while the game still has them.
        var before = Service.BackUp(Id);
        BuyPack(game);
        for (int i = 0; i < rewardsSince; i++)
            game.Get<ICoinGrantFlow>().Grant(1, null, "Reward", "Test", animate: false, showToast: false, receipts: [new($"{i}", 1)]);
        game.Advance(0.5);

        Service.SetBack(before);
        for (int i = 0; i < winsElsewhereSince; i++)
            Earn(other, 1);
        Restart(game);

        // After the setback the other computer's coins are earned on top of 290. With three of
        // them the service stands at 293 and this game at 790, and the result must be 793, so
        // neither side may simply replace the other.
        int expected = 790 + winsElsewhereSince + rewardsSince;
        Assert.Equal((expected, expected), (Coins, Service.Currency(Id)));
    }

    [Fact]
    public void A_Google_account_set_back_to_nothing_gets_the_coins_once()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame other = Install();
        SwitchTo(other, "Rose");
        game.Frame();
        BuyPack(game);
        GoHome(other);
        GoHome(other);
        Assert.Equal(790, Coins);
        // Both computers still hold 790 when the service has nothing; both come back with them,
        // and the sum must not become 1580.
        Service.Change(Id, account => (account.Statistics, account.Currencies, account.CoinShares) = ([], [], []));
        Restart(game);
        Restart(other);
        GoHome(game);
        GoHome(other);
        Assert.Equal((790, 790), (Coins, Service.Currency(Id)));
    }

    [Fact]
    public void Coins_of_a_thousand_runs_and_purchases_without_the_service_arrive_and_leave_no_long_list()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Script = (_, _) => AccountService.Down;
        for (int run = 0; run < 500; run++)
        {
            // A run books 1 coin without a receipt and 2 with one, so 500 runs bring 1500 on top
            // of the 290.
            PlayFabController.Account.Coins.Open();
            Prefs.Coins += 1;
            PlayFabController.Account.Coins.Book();
            Prefs.Coins += 2;
            PlayFabController.Account.Coins.Book(new CoinReceipt($"purchase {run}", 2));
        }

        Service.Script = null;
        Restart(game);
        Assert.Equal((1790, 1790), (Coins, Service.Currency(Id)));

        Earn(game, 5);
        Assert.Equal(1795, Service.Currency(Id));
        // Everything was delivered by the restart, so the request for the last 5 coins has to stay
        // short instead of carrying 500 receipts.
        Assert.InRange(Service.Calls[^1].Arguments!.ToJsonString().Length, 100, 4000);
        RestartWith(game, new MemoryMedium());
        GoHome(game);
        Assert.Equal(1795, Coins);
    }

    [Fact]
    public void A_data_folder_copied_to_another_computer_adds_its_own_coins()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        // The copy starts from the same stored state under another device name. Were the two taken
        // for one computer, the 500 and the 5 could replace each other rather than add up.
        HeadlessGame copy = Install(machine: new TestMachine
        {
            Medium = new MemoryMedium(game.Await(game.Machine.Medium.OpenAsync())),
            Adjust = options => options with { Device = new DeviceFacts { Name = "laptop" } },
        });

        BuyPack(game);
        Earn(copy, 5);

        Assert.Equal((795, 795), (Coins, Service.Currency(Id)));
    }

    [Fact]
    public void Coins_that_were_spent_on_both_computers_leave_no_debt()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        foreach (HeadlessGame spender in (HeadlessGame[])[Join(), game])
        {
            spender.Frame();
            Assert.True(CurrencyController.TrySpendCoin(200, "Hint", "Test"));
            spender.Advance(0.5);
        }

        // Both have spent 200 of the same 290, which is 110 more than there was. The shortfall is
        // dropped, so the next 5 coins stay 5.
        Earn(game, 5);
        Assert.Equal((5, 5), (Coins, Service.Currency(Id)));
    }

    [Theory]
    [MemberData(nameof(WildSeeds.Usual), MemberType = typeof(WildSeeds))]
    public void Whatever_befalls_two_computers_on_one_account_every_coin_counts_once(int seed)
    {
        var luck = new Random(seed);
        HeadlessGame[] games = [InstallLinked([1, 0, 0, 0], 10), Join()];
        string id = Id;
        var backup = Service.BackUp(id);
        (int won, int spent) = (0, 0);

        for (int step = 0; step < 60; step++)
        {
            HeadlessGame game = games[luck.Next(2)];
            game.Restore();
            // A number whose condition does not hold does nothing, which is why the tally changes
            // only inside the branch that acted.
            switch (luck.Next(16))
            {
                case < 3:
                    int coins = luck.Next(1, 30);
                    game.Get<ICoinGrantFlow>().Grant(coins, null, "Reward", "Test", animate: false, showToast: false);
                    won += coins;
                    break;

                // No more than the starting coins in all: what both spend at once is forgiven, and would not add up.
                case < 5 when spent <= 270:
                    Assert.True(CurrencyController.TrySpendCoin(20, "Hint", "Test"));
                    spent += 20;
                    break;
                case 5 when game.CanTap("OpenShop"):
                    BuyPackPerhaps(game, luck);
                    break;
                case 6:
                    SetProgress([Prefs.GetMainLevel("Persian") + 1, 0, 0, 0], ScoreHandler.GetTotalScoreOfAllLanguages() + 10);
                    PlayFabController.UpdatePlayerLevel();
                    break;
                case 7 or 8:
                    game.Restart(kill: luck.Next(2) == 0);
                    break;
                case 9 or 10 when game.CanTap("LoadLevel/Yes"):
                    game.Advance(0.6);
                    game.Tap("LoadLevel/Yes");
                    break;
                case 9 or 10 or 11 when !game.Shows("LoadLevel"):
                    GoHome(game);
                    break;
                case 12:
                    game.Machine.Network.Delay("/Client/", luck.Next(3) * 0.3);
                    game.Machine.Network.AnswerSeconds = luck.Next(3) * 0.2;
                    break;
                case 13:
                    // On average 0, 2 or 4 calls in ten go wrong from now on, until the script is
                    // replaced.
                    int badLuck = luck.Next(3) * 2;
                    Service.Script = (_, answer) => luck.Next(10) < badLuck ? Mishap(answer, luck) : null;
                    break;
                case 14:
                    Arrive();
                    break;
                case 15 when luck.Next(2) == 0:
                    Service.SetBack(backup);
                    break;
                case 15:
                    backup = Service.BackUp(id);
                    break;
            }

            // About half the steps end after one to four frames, perhaps with requests still under
            // way, and the others get 40 frames.
            game.Frame(luck.Next(2) == 0 ? luck.Next(1, 5) : 40);
            game.Minimise();
        }

        Service.Script = null;
        Arrive();
        foreach (HeadlessGame game in games)
        {
            // Faults are lifted before the restarts, so that what still waits on each computer can
            // reach the service.
            game.Machine.Network.ClearScripts();
            Restart(game);
            game.Advance(1);
            if (game.Shows("LoadLevel"))
                AcceptRestore(game);
        }

        // The first to start hears at its next look what the second has brought.
        GoHome(games[0]);
        int packs = games.Sum(game => game.Machine.Services.Endpoint<StoreEndpoint>().Purchases.Count);
        // The account had its 290 once, however many computers share it. With 100 won, two packs
        // and 40 spent it comes to 290 + 100 + 1000 - 40 = 1350.
        int expected = 290 + won + packs * PackCoins - spent;
        Assert.Equal([expected, expected, expected], [.. games.Select(WalletOf), Service.Currency(id)]);
    }

    private static int WalletOf(HeadlessGame game)
    {
        // Coins names no game and reads the one that is current, so the switch has to come first.
        game.App.MakeCurrent();
        return Coins;
    }

    private static void AcceptRestore(HeadlessGame game)
    {
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        GoHome(game);
    }

    /// <summary>A second computer on the Google account.</summary>
    private HeadlessGame Join()
    {
        // The account must already have progress, as AcceptRestore expects the offer that follows
        // the sign-in.
        HeadlessGame game = Install();
        game.SignInWithGoogle();
        AcceptRestore(game);
        return game;
    }
}
