/*
 * Checks how coins that wait in the account service's currencies RG, WG and PG reach the player or
 * are taken from the wallet. The tests grant an amount through Service.Change, let the game look
 * by GoHome or PlayFabController.ManageInventory, and compare Prefs and Coins with the balance
 * left on the service. RG goes to Prefs.PendingReferralReward and from there, by a tap, to the
 * wallet; WG goes to Prefs.WeeklyChallengeReward; PG is deducted. Service.Script replaces an
 * answer when it returns one and lets the call through when it returns null, which is how lost,
 * refused and late requests are staged.
 */
using System.Text;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Headless;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Account;

public sealed class ServerCoinTests : AccountRig
{
    [Fact]
    public void A_friends_coins_are_offered_until_they_are_claimed()
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant("RG", 300));
        GoHome(game);
        game.TapThrough("Message/Close");
        // Closing the message leaves the wallet at 290, but the 300 have already left the service,
        // so from here on the game alone remembers them.
        Assert.Equal((290, 0), (Coins, Service.Currency(Id, "RG")));

        Service.Change(Id, account => account.Grant("RG", 300));
        Restart(game);
        game.TapThrough("Message/Action");
        // A second tap on the same spot must not pay again: 290 plus both gifts of 300 makes 890.
        game.TapAt(game.Find("Message/Action").WorldCentre);
        GoHome(game);
        game.Advance(2);

        Assert.Equal((890, 890, false), (Coins, Service.Currency(Id), game.Shows("Message")));
    }

    [Fact]
    public async Task A_player_made_for_a_later_level_is_offered_a_friends_coins_like_any_other()
    {
        var machine = new TestMachine();
        Assert.True(MadePlayer.TryMake(["player", machine.DataFolder, "English", "40", "5000"]));

        // Played from memory: the game's time would not wait for a busy disk.
        var made = new SqliteMedium(machine.DataFolder, Assert.Fail);
        machine.Medium = new MemoryMedium(await made.OpenAsync());
        await made.CloseAsync();
        HeadlessGame game = Install(machine: machine);
        Service.Change(Id, account => account.Grant("RG", 300));
        GoHome(game);
        game.TapThrough("Message/Action");

        Assert.Equal((39, 5300), (Prefs.UnlockedLevel, Coins));
    }

    [Fact]
    public void Coins_that_the_service_refuses_to_hand_over_are_named_in_the_log_and_asked_for_again()
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant("RG", 300));
        // Only the transfer is refused, so the balance of 300 stays on the service and the later
        // visit can still collect it.
        Service.Script = (call, _) => call.Name == "SubtractUserVirtualCurrency" ? AccountService.Error(1059, "Refused") : null;
        GoHome(game);
        Assert.Single(game.App.Console.Lines, line => line.Text.Contains("300 RG") && line.Text.Contains("Refused"));

        Service.Script = null;
        GoHome(game);
        Assert.Equal(300, Prefs.PendingReferralReward);
    }

    [Fact]
    public void A_fine_takes_no_more_than_the_wallet_and_a_prize_adds_to_one_that_is_unclaimed()
    {
        HeadlessGame game = Install(() => Prefs.WeeklyChallengeReward = 200);
        Service.Change(Id, account => (account.Currencies["PG"], account.Currencies["WG"]) = (400, 700));

        foreach (bool isWeekly in (bool[])[false, true])
        {
            RemoteConfigController.Instance.WeeklyLeaderboardConfig.IsWeeklyLeaderboardEnabled = isWeekly;
            PlayFabController.ManageInventory(handleCoins: true);
            // The repeated request must change nothing: the fine of 400 takes the 290 there are
            // and leaves 110 on the service, and the 700 move once, in the weekly round, onto the
            // 200 already there.
            PlayFabController.ManageInventory(handleCoins: true);
            game.Advance(0.5);
            Assert.Equal((0, 110), (Coins, Service.Currency(Id, "PG")));
            Assert.Equal(isWeekly ? (900, 0) : (200, 700), (Prefs.WeeklyChallengeReward, Service.Currency(Id, "WG")));
        }
    }

    // Before the next read, another prize may be granted, or another installation may collect this one.
    [Theory]
    [InlineData(true, 300, true, 600)]
    [InlineData(false, -300, true, 0)]
    [InlineData(true, 0, false, 300)]
    [InlineData(false, 0, false, 300)]
    public void An_unconfirmed_transfer_is_settled_by_its_receipt_or_else_by_the_balance(
        bool arrives, int changedMeanwhile, bool givesReceipts, int expected)
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant("WG", 300));
        // With arrives, the service does subtract but its answer comes back empty; without it,
        // answer is not called and nothing is subtracted. Either way the game cannot read the
        // outcome.
        Service.Script = (call, answer) =>
            call.Name != "SubtractUserVirtualCurrency" ? null : arrives ? answer() with { Body = [] } : AccountService.Down;
        GoHome(game);
        Assert.Equal(0, Prefs.WeeklyChallengeReward);

        Service.Change(Id, account => account.Grant("WG", changedMeanwhile));
        // Renaming the field hides the receipts, so only the balance can tell: 0 left means that
        // the 300 were taken, 300 left means that they must be asked for again. With receipts, a
        // balance of 300 can be a second prize, which makes 600.
        Service.Script = (call, answer) => givesReceipts || call.Name != "GetUserInventory"
            ? null
            : ServiceResponse.Json(Encoding.UTF8.GetString(answer().Body).Replace("Receipts", "Other"));
        Restart(game, kill: true);
        GoHome(game);

        Assert.Equal((expected, 0), (Prefs.WeeklyChallengeReward, Service.Currency(Id, "WG")));
    }

    [Theory]
    [InlineData("RG")]
    [InlineData("WG")]
    public void A_request_that_arrives_after_the_game_has_asked_again_is_paid_once(string currency)
    {
        HeadlessGame game = Install();
        Service.Change(Id, account => account.Grant(currency, 300));
        Func<ServiceResponse>? late = null;
        Service.Script = (call, answer) =>
        {
            if (call.Name != "SubtractUserVirtualCurrency")
                return null;
            if (late is not null)
            {
                // The held request is carried out just before the second one, which then finds the
                // coins gone and must not be paid for as well.
                late();
                return null;
            }

            late = answer;
            return AccountService.Down;
        };
        GoHome(game);
        game.Advance(0.5);
        GoHome(game);
        game.Advance(0.5);

        Assert.Equal((300, 0), (Prefs.WeeklyChallengeReward + Prefs.PendingReferralReward, Service.Currency(Id, currency)));
    }

    // On a Google account, whose balance each start takes over. The last frame's requests go out, but its writes are lost.
    [Fact]
    public void The_coins_arrive_once_in_whichever_frame_the_game_dies()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        var disk = (MemoryMedium)game.Machine.Medium;
        int expected = Coins;
        // Four frame counts, each with and without a claim under way, make eight rounds in one
        // game, so an error in one round would carry into the next.
        foreach ((bool whileClaiming, int frames) in Enumerable.Range(0, 4).SelectMany(frames => new[] { (false, frames), (true, frames) }))
        {
            Service.Change(Id, account => account.Grant("RG", 300));
            PlayFabController.ManageInventory(handleCoins: true);
            if (whileClaiming)
            {
                game.AdvanceUntil(() => game.CanTap("Message/Action"));
                game.Find("Message/Action").Get<Button>().Click();
            }

            game.Frame(frames);
            disk.RefusesWrites = true;
            game.Frame();
            disk.RefusesWrites = false;
            Restart(game, kill: true);
            GoHome(game);
            if (Prefs.PendingReferralReward > 0)
                game.TapThrough("Message/Action");
            game.Advance(0.5);

            expected += 300;
            Assert.Equal((expected, expected, 0), (Coins, Service.Currency(Id), Service.Currency(Id, "RG")));
        }
    }
}
