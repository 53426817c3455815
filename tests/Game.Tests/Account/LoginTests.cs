/*
 * Checks how the game gets its account without asking the player: login first, registration if
 * there is none, and making up for what failed at the start. A test alters the service's answers
 * through Service.Script or Service.Fail, disturbs the network through Machine.Network, restarts
 * or changes screens, and compares the state on the machine with the service's copy. While an
 * answer about the account is missing, the account is read-only (IsBlocked) until the game has
 * asked again. Some tests replace the service by a second one, or by one that has forgotten its
 * accounts.
 */
using Quorvanta.Desktop;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Account;

public sealed class LoginTests : AccountRig
{
    [Fact]
    public void A_new_player_is_registered_unasked_and_finds_the_same_account_at_the_next_start()
    {
        HeadlessGame game = Install();
        string id = Id;
        // The game first tries to log in, so that an account from an earlier installation would be
        // found; only after a refusal does it register.
        Assert.Equal(["LoginWithPlayFab", "RegisterPlayFabUser"], Service.Names.Take(2));
        Assert.Equal((false, Prefs.Username, 290), (IsBlocked, PlayFabController.ActiveInviteCode, Service.Currency(id)));
        Assert.True(TimeController.IsNetTime);

        game.Tap("Play");
        game.FinishLevel();
        game.Advance(1);
        Assert.StartsWith("1,0,0,0", Progress);
        Assert.Equal((Progress, Coins), (ProgressOf(id), Service.Currency(id)));

        Restart(game);
        Assert.Equal((id, false), (Id, PlayFabController.IsProgressRecoveryConsentRequired));
        Assert.DoesNotContain(Prefs.UserPassword, Assert.Single(Service.Store.Values("accounts")));
    }

    [Fact]
    public void Whose_name_a_stranger_has_gets_the_next_and_finds_that_account_again_after_lost_data()
    {
        (string stranger, string device) = FindDevicesWithOneName();
        InstallOn(stranger);
        string taken = Id;
        HeadlessGame game = InstallOn(device);
        string own = Id;
        Assert.NotEqual(taken, own);
        Assert.Equal((true, false, Prefs.Username), (PlayFabController.IsLogin, IsBlocked, PlayFabController.ActiveInviteCode));

        // Empty storage takes away the local knowledge of the account, while the device id stays.
        // The game must pass over the stranger's account again and, having found its own, ask for
        // consent before it restores progress.
        RestartWith(game, new MemoryMedium());

        Assert.Equal((own, true), (Id, PlayFabController.IsProgressRecoveryConsentRequired));

        HeadlessGame InstallOn(string deviceId)
        {
            var machine = new TestMachine();
            Directory.CreateDirectory(machine.DataFolder);
            // The id has to be on the disk before Install, because the first login already derives
            // the user name from it.
            File.WriteAllText(Path.Combine(machine.DataFolder, DeviceIdentity.FileName), deviceId);
            return Install(machine: machine);
        }
    }

    [Theory]
    [InlineData("Account.PasswordSuffix")]
    [InlineData("Account.DeviceIdSalt")]
    public void Another_salt_of_any_length_keeps_nobody_out(string setting)
    {
        string salt = new('5', 64);
        HeadlessGame game = Install();
        string id = Id;
        // An existing account must not depend on a setting that can change between starts: with
        // credentials derived anew, the restart would meet another id or a refusal.
        game.Machine.Settings.With(setting, salt);
        Restart(game);
        Assert.Equal((true, id), (PlayFabController.IsLogin, Id));

        var machine = new TestMachine();
        machine.Settings.With(setting, salt);
        Install(machine: machine);
        Assert.True(PlayFabController.IsLogin);
    }

    [Theory]
    [InlineData(1001, "AccountNotFound", 1)]
    [InlineData(1003, "InvalidUsernameOrPassword", 1)]
    [InlineData(1431, "PartyError", 2)]
    public void With_a_stored_account_a_login_that_a_foreign_service_refuses_registers_nobody_and_names_the_reason(
        int code, string name, int tries)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Machine.Services.Override(Service);
        // A stored id says that an account exists already, so a refusal may not lead to a
        // registration. The codes 1001 and 1003 are final after one try; 1431 is tried once more.
        Prefs.FullPlayFabId = "ELSEWHERE";
        Service.Script = (_, _) => AccountService.Error(code, name);
        List<object> heard = [];
        PlayFabController.OnLoginResultRecieved += isLoggedIn => heard.Add(isLoggedIn);

        PlayFabController.InitialPlayFab();
        PlayFabController.GetPlayFabTime(time => heard.Add(time), error => heard.Add(error));
        game.Advance(1);

        Assert.Equal([false, PlayFabErrorCode.Unknown], heard);
        Assert.Equal(Enumerable.Repeat("LoginWithPlayFab", tries), Service.Names);
        Assert.Contains(game.App.Console.Lines, line => line.Text.EndsWith($"login error: {name} - ", StringComparison.Ordinal));
    }

    [Fact]
    public void While_the_own_service_cannot_write_the_game_plays_without_a_login()
    {
        Service.Script = (_, _) => throw new Microsoft.Data.Sqlite.SqliteException("database or disk is full", 13);
        HeadlessGame game = Install();
        Assert.False(PlayFabController.IsLogin);

        Service.Script = null;
        game.Minimise();
        game.Restore();
        game.AdvanceUntil(() => PlayFabController.IsLogin);
    }

    // The game opens a level at once, and stays in it until the network is there.
    [Theory]
    [InlineData("no network")]
    [InlineData("silence")]
    [InlineData("errors")]
    [InlineData("a refused ticket")]
    public void A_login_that_failed_is_made_up_for_without_a_restart_and_the_progress_follows(string trouble)
    {
        var machine = new TestMachine { IsNetworkReachable = trouble != "no network" };
        if (trouble == "no network")
            machine.Network.Refuse();
        else if (trouble == "silence")
            machine.Network.StaySilent();
        else if (trouble == "errors")
            Service.Script = (_, _) => AccountService.Down;
        HeadlessGame game = Install(machine: machine);
        if (trouble == "a refused ticket")
        {
            // Two days make the session ticket expire, and error 1000 refuses the login that
            // should renew it. UpdatePlayerLevel is there to make a call that meets the expired
            // ticket.
            Service.Clock.Advance(TimeSpan.FromDays(2));
            Service.Script = (call, _) => call.Name == "LoginWithPlayFab" ? AccountService.Error(1000) : null;
            PlayFabController.UpdatePlayerLevel();
            game.Advance(1);
        }

        Assert.False(PlayFabController.IsLogin);
        game.Tap("Play");
        game.Advance(2);
        int asked = Service.Calls.Count;
        game.Advance(8);
        // Inside a level the service is left in peace: eight seconds bring no further call, so an
        // outage is not met with constant retries.
        Assert.Equal(asked, Service.Calls.Count);
        machine.IsNetworkReachable = true;
        machine.Network.ClearScripts();
        Service.Script = null;

        // Only a network announces its return; a service is asked again as the next screen opens.
        if (trouble is "errors" or "a refused ticket")
            game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Main));
        game.Advance(15);
        game.FinishLevel();
        game.Advance(1);

        Assert.StartsWith("1,0,0,0", Progress);
        Assert.Equal((Progress, Coins), (ProgressOf(Id), Service.Currency(Id)));
    }

    [Fact]
    public void When_the_network_comes_the_open_settings_and_the_weeks_prize_notice_the_late_login()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        Service.Change(Id, account => account.Grant("WG", 300));
        game.Machine.Network.Refuse();
        Restart(game);
        game.Tap("OpenSettings");
        game.Advance(2);
        Assert.Equal((false, 0), (game.Find("SaveGame").Get<Button>().Interactable, Prefs.WeeklyChallengeReward));

        game.Machine.Network.ClearScripts();
        game.Advance(10);

        // No screen is changed in between: the returning network alone leads to the login, which
        // enables the button and brings the 300 granted as WG.
        Assert.Equal((true, 300), (game.Find("SaveGame").Get<Button>().Interactable, Prefs.WeeklyChallengeReward));
    }

    [Theory]
    [InlineData(false, "GetAccountInfo")]
    [InlineData(true, "GetPlayerStatistics")]
    [InlineData(true, "UpdatePlayerLevelStat")]
    public void An_answer_that_was_lost_at_the_start_keeps_the_account_read_only_no_longer_than_the_screen(bool isLinked, string lost)
    {
        HeadlessGame game = isLinked ? InstallLinked([5, 0, 0, 0], 400) : Install(() => SetProgress([5, 0, 0, 0], 400));
        string id = Id;
        SetProgress([6, 0, 0, 0], 500);
        Service.Fail(lost);
        Restart(game);
        Earn(game, 50);
        // The machine is ahead at 6 and 500, but while the answer is missing the service must keep
        // 5 and 400. The next screen asks again and then uploads both progress and coins.
        Assert.Equal((true, "5,0,0,0 400"), (IsBlocked, ProgressOf(id)));

        Service.Script = null;
        GoHome(game);

        Assert.Equal((id, false, "6,0,0,0 500", Coins), (Id, IsBlocked, ProgressOf(id), Service.Currency(id)));
    }

    [Fact]
    public void The_code_for_friends_and_the_note_of_removed_ads_are_made_up_for_at_the_next_screen()
    {
        InstallLinked([1, 0, 0, 0], 10);
        string code = PlayFabController.ActiveInviteCode;
        HeadlessGame game = Install();
        Service.Fail("GetAccountInfo", "GetPlayFabIDsFromGenericIDs", "AddGenericID", "UpdateUserData");
        SwitchTo(game, "Rose");
        PlayFabController.NoteAdRemoval();
        game.Advance(1);
        // Without the account's code the id serves as the invitation code, and the note of removed
        // ads has not arrived. Neither may be forgotten, since the next screen has to complete
        // both.
        Assert.Equal((Id, null), (PlayFabController.ActiveInviteCode, Service.Book.GetData(Id, "AdsRemoved")));

        Service.Script = null;
        GoHome(game);

        Assert.Equal((code, "true"), (PlayFabController.ActiveInviteCode, Service.Book.GetData(Id, "AdsRemoved")));
    }

    [Fact]
    public void A_login_that_lands_in_another_account_is_forgotten()
    {
        HeadlessGame game = Install();
        // The stored id now contradicts the one the login returns. The game must drop the login
        // and keep the stored id, or it would write one player's progress into another account.
        Prefs.DevicePlayFabId = "ANOTHER";

        Restart(game);

        Assert.Equal((false, "ANOTHER"), (PlayFabController.IsLogin, Prefs.DevicePlayFabId));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void On_another_service_the_player_registers_anew_and_keeps_the_progress(bool byAddress)
    {
        HeadlessGame game = InstallLinked([3, 0, 0, 0], 120);
        Prefs.UserDisplayName = "Shirin";
        using var other = new AccountService();
        game.Machine.Services.Override(other);
        if (byAddress)
        {
            // As a service would answer that is not one of ours.
            game.Machine.Settings.With("Account.Address", "https://accounts.elsewhere.example");
            other.Script = (call, _) => call.Name == "LoginWithPlayFab" ? AccountService.Error(1001) : null;
            // The copied service id makes both services look the same, so that only the changed
            // address can give the change away. In the other case the ids differ, and the upload
            // of the name is lost once and made up for at home.
            other.Store.Set("accounts.service", "id", Service.Book.ServiceId);
        }
        else
        {
            other.Fail("UpdateUserTitleDisplayName");
        }

        Restart(game);
        other.Script = null;
        GoHome(game);

        var account = Assert.Single(other.Book.All);
        Assert.Equal((Id, "Shirin", 3), (account.Id, account.DisplayName, account.Statistics["Player Level_Persian"]));
        Assert.Equal(("3,0,0,0 120", false), (Progress, PlayFabController.IsGoogleOidcAccountLinked));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(true, true)]
    public void A_service_begun_anew_leaves_nothing_behind(bool isVisitor, bool isAnswerLost)
    {
        if (isVisitor)
            InstallLinked([2, 0, 0, 0], 20);
        HeadlessGame game = Install(() => SetProgress([3, 0, 0, 0], 120));
        if (isVisitor)
            SwitchTo(game, "Rose");
        // WG and RG are the rewards that Prefs keeps as WeeklyChallengeReward and
        // PendingReferralReward. They are collected at home before the service is replaced, so the
        // new one cannot supply them.
        Service.Change(Id, account => (account.Currencies["WG"], account.Currencies["RG"]) = (700, 300));
        GoHome(game);
        game.TapThrough("Message/Close");
        ScoreHandler.SetTotalWeekScore(60);
        Prefs.SetExtraWords(["آب"], "Persian");
        game.Get<PurchaseTransactionProcessor>().RunPostGrantActions(new ShopItemModel { Uuid = "1", Id = "remove_ads", RemoveAds = true });
        game.Advance(1);
        (string before, int coins) = (Progress, Coins);
        using var other = new AccountService();
        // Calling answer() carries out the registration, and the emptied body keeps the game from
        // reading the result. It then has to cope with an account it does not know of; the second
        // restart gives it the chance.
        other.Script = (call, answer) => isAnswerLost && call.Name == "RegisterPlayFabUser" ? answer() with { Body = [] } : null;
        game.Machine.Services.Override(other);
        Restart(game);
        Restart(game);
        GoHome(game);

        Assert.Equal((before, coins, 700, 300, 60),
            (Progress, Coins, Prefs.WeeklyChallengeReward, Prefs.PendingReferralReward, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages()));
        // What the lost service knew is now written into the new account: coins, weekly points,
        // extra words and the removed ads.
        Assert.Equal((coins, 60), (other.Currency(Id), other.Book.Find(Id)!.Statistics["WeeklyTotalScore"]));
        Assert.Equal(("آب", "true"), (other.Book.GetData(Id, "Extra_Persian"), other.Book.GetData(Id, "AdsRemoved")));
    }

    [Theory]
    [InlineData("back from another service")]
    [InlineData("back from another service, signing in again")]
    [InlineData("new address")]
    [InlineData("account forgotten")]
    public void A_change_on_the_services_side_is_no_lost_data(string change)
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 100));
        using var other = new AccountService();
        if (change != "back from another service")
        {
            game.SignInWithGoogle();
            GoHome(game);
        }

        if (change.Contains("another service"))
        {
            game.Machine.Services.Override(other);
            Restart(game);
        }

        // Out of the service's hearing, so that it is behind in each case.
        Service.Script = (_, _) => AccountService.Down;
        // With the service down, progress and pack reach only the machine: it has 7 and 290 plus
        // 500 coins, while the service still has 5 and 290.
        SetProgress([7, 0, 0, 0], 900);
        BuyPack(game);
        Service.Script = null;
        using var emptied = new AccountService();
        emptied.Store.Set("accounts.service", "id", Service.Book.ServiceId);
        AccountService now = change == "account forgotten" ? emptied : Service;
        game.Machine.Services.Override(now);
        if (change == "new address")
            game.Machine.Settings.With("Account.Address", "https://accounts.moved.example");
        Restart(game);
        if (change.Contains("signing in"))
            game.SignInWithGoogle();
        GoHome(game);
        GoHome(game);

        // The machine's newer state wins without a question to the player, because the change was
        // on the service's side.
        Assert.Equal((false, "7,0,0,0 900", 790), (game.Shows("LoadLevel"), Progress, Coins));
        Assert.Equal((7, 790), (now.Book.Find(Id)!.Statistics["Player Level_Persian"], now.Currency(Id)));
        Assert.Equal(change == "new address" || change.Contains("signing in"), PlayFabController.IsGoogleOidcAccountLinked);
    }

    [Fact]
    public void What_waits_for_the_login_or_for_push_messaging_outlasts_the_splash()
    {
        var machine = new TestMachine();
        var firebase = new LateFirebase();
        machine.Network.Delay("/Client/", 0.3);
        // The prepare step runs before the game starts, so the words already wait when the delayed
        // login comes. The Firebase check is completed only after Install, and the push token
        // follows later still.
        HeadlessGame game = Install(machine: machine, prepare: () =>
        {
            App.Shared<TrackingSdks>().Firebase = firebase;
            Prefs.SetExtraWords(["آب"], "Persian");
        });

        firebase.Checked.SetResult(DependencyStatus.Available);
        game.Advance(3);
        machine.Push.IssueToken("late");

        Assert.Equal(("آب", "late"), (Service.Book.GetData(Id, "Extra_Persian"), Prefs.RemoteMessageToken));
        Assert.Single(Service.Calls, call => (string?)call.Arguments?["EventName"] == "IntroPassed");
    }

    [Fact]
    public void An_expired_ticket_costs_one_login_for_all_the_calls_that_met_it()
    {
        HeadlessGame game = Install();
        Service.Clock.Advance(TimeSpan.FromDays(2));
        // The login of the installation is cleared from the list, so the single one counted below
        // is the renewal that both calls share. Each call must then be repeated, or name and
        // avatar would not arrive.
        Service.Calls.Clear();

        PlayFabController.UpdateAvatar("Owl", null);
        Assert.Equal(ErrorType.None, Ask<ErrorType>(game, answer => PlayFabController.UpdateDisplayName("Shirin", answer)));

        Assert.Single(Service.Names, "LoginWithPlayFab");
        Assert.Equal(("Shirin", "Owl"), (Service.Book.Find(Id)!.DisplayName, Service.Book.Find(Id)!.AvatarUrl));
    }

    [Fact]
    public void Silence_ends_after_thirty_seconds_as_a_connection_error()
    {
        HeadlessGame game = Install();
        game.Machine.Network.StaySilent("GetTime");
        double start = game.App.Time.RealNow;

        Assert.Equal(
            PlayFabErrorCode.ConnectionError, Ask<PlayFabErrorCode>(game, answer => PlayFabController.GetPlayFabTime(null, answer)));
        Assert.InRange(game.App.Time.RealNow - start, 30, 30.5);
    }

    [Fact]
    public void Until_the_service_has_said_that_no_Google_key_leads_to_the_account_only_name_and_avatar_are_written()
    {
        HeadlessGame game = Install();
        Service.Fail("GetAccountInfo");
        Restart(game);
        Service.Calls.Clear();
        // Push messaging is switched on so that the missing registration call is due to the
        // read-only account and not to the configuration.
        RemoteConfigController.Instance.PlayFabConfig.PushNotification = true;

        Earn(game, 50);
        PlayFabController.UpdatePlayerLevel();
        PlayFabController.SendCustomEvent("Test", new Dictionary<string, object>());
        PlayFabController.SubtractVirtualCurrency(1, "GC");
        PlayFabController.RegisterForPush("token");
        Assert.False(Ask<bool>(game, answer => PlayFabController.SetUserExtra("a", "Persian", answer)));
        Assert.False(Ask<bool>(game, answer => PlayFabController.UpdateEmail("a@b.example", answer)));
        Assert.Equal(
            PlayFabErrorCode.NotAuthorized, Ask<PlayFabErrorCode>(game, answer => PlayFabController.RedeemReferralCode("X", null, answer)));
        Assert.Equal(
            PlayFabErrorCode.NotAuthorized, Ask<PlayFabError>(game, answer => FriendController.SendFriendRequest("X", null, answer)).Code);
        Assert.True(Ask<bool>(game, answer => PlayFabController.UpdateAvatar("Owl", answer)));
        Assert.Equal(["GetAccountInfo", "UpdateAvatarUrl"], Service.Names.Distinct());

        Service.Script = null;
        Restart(game);
        // The 50 earned coins were held back and arrive after the restart: 290 plus 50. The
        // refused subtraction of 1 leaves no trace.
        Assert.Equal(340, Service.Currency(Id));
    }

    [Fact]
    public void A_push_token_reaches_the_account_only_where_the_configuration_wants_it()
    {
        HeadlessGame game = Install();
        foreach (bool isWanted in (bool[])[false, true])
        {
            RemoteConfigController.Instance.PlayFabConfig.PushNotification = isWanted;
            game.Machine.Push.IssueToken($"token-{isWanted}");
            game.Frame(5);
            Assert.Equal(isWanted, Service.Book.Find(Id)!.PushToken == $"token-{isWanted}");
        }
    }

    [Fact]
    public void Quitting_waits_for_the_coins_to_arrive_and_the_newest_balance_arrives_last()
    {
        HeadlessGame game = Install();
        game.Machine.Network.Delay("ExecuteCloudScript", 1.5);
        Earn(game, 10);
        // Sent side by side, the second upload would overtake the first: 305 would arrive after
        // 0.2 seconds and the older 300 after 1.5, leaving the old balance at the service.
        game.Machine.Network.Delay("ExecuteCloudScript", 0.2);
        Earn(game, 5);

        game.Quit();

        Assert.Equal(305, Service.Currency(Id));
    }

    [Fact]
    public void Closing_a_window_that_lies_in_the_background_brings_it_to_the_front_and_waits_for_no_answer()
    {
        HeadlessGame game = Install();
        game.Machine.Network.Delay("ExecuteCloudScript", 1.5);
        game.SetFocus(false);
        game.SetFocus(true);
        game.Advance(0.1);
        DateTimeOffset click = game.Machine.Clock.GetUtcNow();

        game.Quit();

        // An upload's answer takes 1.5 seconds, so an end within 0.3 shows that it was not waited
        // for. The focus came back just 0.1 seconds earlier, as a click on the close button would
        // bring it.
        Assert.InRange((game.Machine.Clock.GetUtcNow() - click).TotalSeconds, 0, 0.3);
    }

    /// <summary>
    /// The service's words come first and missing ones are appended: "a,c" and "a,b" give "a,c,b".
    /// With "b,a" no word is missing, so none is sent, and null is expected. A blank entry is
    /// dropped.
    /// </summary>
    [Theory]
    [InlineData("a,c", "a,b", "a,c,b")]
    [InlineData("b,a", "a,b", null)]
    [InlineData("", "a, ,b", "a,b")]
    [InlineData("", "", null)]
    public void Extra_words_are_added_to_those_of_the_language_they_were_asked_for(string server, string local, string? uploaded)
    {
        HeadlessGame game = Install();
        Service.Book.SetData(Id, "Extra_Persian", server);
        Prefs.SetExtraWords(local.Split(','), "Persian");

        PlayfabUtility.SetUserExtraFromLocal();
        // The language changes while the request is under way; the words must still be filed under
        // Persian.
        Prefs.CurrentLanguage = "English";
        game.Frame(5);

        Assert.Equal(uploaded, (string?)Service.Calls.Find(call => call.Name == "UpdateUserData")?.Arguments!["Data"]!["Extra_Persian"]);
    }

    /// <summary>
    /// Counts through device ids until two give the same last six characters of the hash. There are
    /// only finitely many such endings, so a repeat must come and the loop needs no end condition.
    /// The shipped salt is used, so the names are the ones the game itself derives.
    /// </summary>
    private static (string First, string Second) FindDevicesWithOneName()
    {
        string salt = Composition.ShippedSettings().Get("Account.DeviceIdSalt");
        Dictionary<string, string> devices = [];
        for (int i = 0; ; i++)
        {
            string device = i.ToString("x32"), name = Prefs.GetHashSha256(device + salt)[^6..];
            if (!devices.TryAdd(name, device))
                return (devices[name], device);
        }
    }

    /// <summary>
    /// Keeps the dependency check pending until the test sets its result, so that the game meets a
    /// Firebase that becomes ready late.
    /// </summary>
    private sealed class LateFirebase : IFirebaseApp
    {
        public TaskCompletionSource<DependencyStatus> Checked { get; } = new();

        public Task<DependencyStatus> CheckAndFixDependenciesAsync() => Checked.Task;

        public void CreateDefaultApp()
        {
        }
    }
}
