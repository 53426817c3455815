/*
 * Plays headless installations of the game against one shared account service and checks what
 * linking, switching and signing out of a Google identity do to ids, progress, coins and names.
 * Most scenarios install a linked game first, whose id becomes the Google account, and then sign
 * in from a second game that has its own device account. PlayFabController, Prefs and ScoreHandler
 * are static and take no game, so the order of Install, Restart and the reads decides which
 * installation is meant. Faults are set through Service.Script or Service.Fail for answers and
 * through Machine.Network for delays and silence.
 */
using System.Net;
using System.Web;
using Quorvanta.Game.Account;
using Quorvanta.Game.Sharing;
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Account;

/// <summary>
/// Id, Progress, Coins and IsBlocked read the current installation, while ProgressOf(id) and
/// Service.Currency(id) read the service's copy. Comparing the two shows whether something stayed
/// on the machine or was really written to an account.
/// </summary>
public sealed class GoogleTests : AccountRig
{
    [Fact]
    public void Two_installations_share_an_account_drift_apart_and_part_again()
    {
        // Linked at once, so the id read next is the Google account's. The 290 coins of a new
        // player and the 210 earned below make the 500 expected after the switch.
        HeadlessGame home = InstallLinked([5, 0, 0, 0], 400);
        string google = Id;
        PlayFabController.UpdateDisplayName("Shirin", null);
        Earn(home, 210);

        HeadlessGame work = Install(() => SetProgress([2, 7, 0, 0], 90));
        string device = Id;
        // Progress shows one score over the languages: 90 from SetProgress plus these 700 make
        // 790.
        Prefs.SetTotalScore("English", 700);
        ScoreHandler.SetTotalWeekScore(30);
        work.SignInWithGoogle();
        work.TapThrough("LoadLevel/No");
        work.Advance(0.5);
        Assert.Equal((device, "2,7,0,0 790", false), (Id, Progress, PlayFabController.IsGoogleOidcAccountLinked));

        GoHome(work);
        work.SignInWithGoogle();
        work.TapThrough("LoadLevel/Yes");
        WaitForText(work, Alert.AccountSaveSuccessfulAlert);
        work.Advance(1);
        Assert.True(work.Shows("ErrorToast") && work.Shows("Chapter"));
        Assert.Equal((google, "5,0,0,0 400", 500, "Shirin"), (Id, Progress, Coins, Prefs.UserDisplayName));
        // The 30 weekly points belong to the device account. They must not follow the player into
        // the Google account, and they come back after the sign-out in place of the 80 set there.
        Assert.Equal(0, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages());

        SetProgress([7, 0, 0, 0], 600);
        PlayFabController.UpdateDisplayName("Parvin", null);
        Earn(work, 100);
        Restart(work);
        Assert.Equal((google, "7,0,0,0 600"), (Id, ProgressOf(google)));

        Restart(home);
        home.TapThrough("LoadLevel/Yes");
        home.Advance(0.5);
        Assert.Equal(("7,0,0,0 600", 600, "Parvin"), (Progress, Coins, Prefs.UserDisplayName));

        // Restart(home) made the home installation the current one. Without this call the weekly
        // score would go into the wrong installation.
        work.App.MakeCurrent();
        ScoreHandler.SetTotalWeekScore(80);
        SignOut(work);
        Assert.Equal((device, "", false), (Id, Prefs.UserDisplayName, IsBlocked));
        Assert.Equal(30, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages());

        // Here the Google key is on the device account itself.
        SignOut(home);
        // There is no other account to go back to here, so the id stays the same and the account
        // turns read-only, also across the restart.
        Restart(home);
        Assert.Equal((google, true), (Id, IsBlocked));

        // Both win coins while they are apart.
        Earn(home, 500);
        Service.Change(google, account => account.Grant("GC", 20));
        home.SignInWithGoogle();
        GoHome(home);
        // Both gains survive the reunion: 600 coins, plus 500 earned on the signed-out machine,
        // plus 20 granted at the service. Taking either balance whole would lose the other side's
        // gain.
        Assert.Equal((1120, 1120), (Coins, Service.Currency(google)));
    }

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void Signing_in_inside_a_level_asks_there_and_yes_leaves_the_level(string language)
    {
        // Both languages under test stand at 5, so the next level is 6 whichever one the player
        // has chosen.
        Restart(InstallLinked([5, 5, 0, 0], 400));
        string google = Id;
        HeadlessGame game = Install(() => Prefs.Language = language);
        game.TapThrough("Home/Play");
        game.Advance(1);
        game.Swipe(game.Level.AnswerWords[0]);

        game.SignInWithGoogle();
        game.TapThrough("LoadLevel/No");
        game.Advance(1);
        game.TapThrough("Settings/Close");
        game.SignInWithGoogle();
        game.Advance(1);
        game.SavePicture($"account/switch-in-level-{language}");
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");

        Assert.Equal((google, "5,5,0,0 400"), (Id, Progress));
        // One event is expected although the question came twice: the no keeps the level open, and
        // the yes gives it up.
        Assert.Single(game.Events, sent => sent.Name == AnalyticsEventNames.ProgressionAbandoned);
        game.TapThrough("Chapter/Back", "Home/Play");
        game.Advance(1);
        Assert.Equal(6, game.Level.LevelNumber);
    }

    [Fact]
    public void The_weeks_points_add_up_over_sign_ins_and_computers_and_the_invitation_names_the_Google_account()
    {
        HeadlessGame first = InstallLinked([1, 0, 0, 0], 10);
        (string google, string code) = (Id, PlayFabController.ActiveInviteCode);
        HeadlessGame second = Install();
        string device = Id;
        foreach (int points in (int[])[500, 300])
        {
            GoHome(second);
            second.SignInWithGoogle();
            second.TapThrough("LoadLevel/Yes");
            second.WaitFor("Chapter");
            Win(second, points);
            if (points == 500)
                SignOut(second);
        }

        // The second win sets the machine's weekly total to 300 and not to 800, yet the service
        // must add it to the 500 of the first visit.
        Assert.Equal((800, 0), (WeekOf(google), WeekOf(device)));
        Win(first, 40);
        Restart(second);
        Win(second, 2);
        Assert.Equal(842, WeekOf(google));

        ShareController.Instance.ShareWithPosterImage();
        second.TapThrough("ShareSheet/CopyText");
        Assert.Contains(code, second.Machine.Platform.ClipboardText);

        int WeekOf(string id) => Service.Book.Find(id)!.Statistics.GetValueOrDefault("WeeklyTotalScore");

        static void Win(HeadlessGame game, int points)
        {
            // ScoreHandler takes no game, so a frame of the given installation has to run before
            // the scores are written. The weekly score is replaced, the total score is raised.
            game.Frame();
            ScoreHandler.SetTotalWeekScore(points);
            ScoreHandler.SetTotalScore(ScoreHandler.GetTotalScoreOfCurrentLanguage() + points);
            GoHome(game);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_invitation_names_the_accounts_code_however_soon_it_is_sent(bool isSignIn)
    {
        InstallLinked([1, 0, 0, 0], 10);
        string code = PlayFabController.ActiveInviteCode;
        var machine = new TestMachine();
        // Set before Install, the delay holds back the answer for the new account; set after it,
        // the answer for the account that is switched to.
        if (!isSignIn)
            machine.Network.Delay("GetAccountInfo", 5);
        HeadlessGame game = Install(machine: machine);
        machine.Network.Delay("GetAccountInfo", 5);
        if (isSignIn)
            SwitchTo(game, "Rose");

        ShareController.Instance.ShareWithPosterImage();
        game.TapThrough("ShareSheet/CopyText");

        // A signed-in player must hand out the Google account's code and not that of the device
        // account. Without a sign-in the user name is the code.
        Assert.Contains(isSignIn ? code : Prefs.Username, machine.Platform.ClipboardText);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_invitation_that_waits_for_the_accounts_code_ends_with_its_panel_or_screen(bool isFromMessage)
    {
        InstallLinked([1, 0, 0, 0], 10);
        HeadlessGame game = Install();
        game.Machine.Network.Delay("GetAccountInfo", 8);
        SwitchTo(game, "Rose");

        if (isFromMessage)
        {
            game.Get<IFlowSetter>().SetPushNotification(new(PushNotificationType.Invite, "Bring a friend", "Together", "Invite"));
            game.Get<IFlowDirector>().TryShowPendingNotification();
            game.TapThrough("Message/Action", "Home/Play");
        }
        else
        {
            game.TapThrough("OpenProfile", "Profile/Invite", "InviteFriends/Share", "InviteFriends/Close");
        }

        // Twelve seconds outlast the eight of the delayed answer, so a share that was still
        // waiting would have opened its sheet by now.
        game.Advance(12);

        Assert.False(game.Shows("ShareSheet"));
    }

    [Theory]
    [InlineData("LinkCustomID")]
    [InlineData("LinkCustomID", "LoginWithPlayFab")]
    public void A_switch_that_breaks_off_writes_nothing_into_the_other_account(params string[] failing)
    {
        InstallLinked([2, 0, 0, 0], 50);
        string google = Id;
        HeadlessGame game = Install(() => SetProgress([7, 0, 0, 0], 900));
        string device = Id;
        game.SignInWithGoogle();
        Service.Fail(failing);
        game.Machine.Network.Delay("LinkCustomID", 0.5);

        game.TapThrough("LoadLevel/Yes");
        // Repeats the writes a running game makes during the broken switch. Had one reached the
        // Google account, its 290 coins, its missing name or its progress would have changed.
        for (int i = 0; i < 4; i++)
        {
            PlayFabController.UpdatePlayerLevel();
            PlayFabController.UpdateDisplayName("Intruder", null);
            Earn(game, 10);
        }

        Assert.Equal(("2,0,0,0 50", 290, null), (ProgressOf(google), Service.Currency(google), Service.Book.Find(google)!.DisplayName));
        // When the link alone fails, the game gets back into the device account. When
        // LoginWithPlayFab fails too, that way is closed, and the session must end without an
        // account rather than stay in the Google one.
        Assert.Equal(failing.Length == 1 ? device : "", PlayFabController.Session.Client.PlayFabId);

        Service.Script = null;
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        Assert.Equal((google, "2,0,0,0 50"), (Id, Progress));
    }

    [Fact]
    public void A_yes_after_the_identitys_proof_has_expired_ends_as_a_no_does_and_a_new_sign_in_helps()
    {
        InstallLinked([2, 0, 0, 0], 50);
        string google = Id;
        HeadlessGame game = Install();
        string device = Id;
        game.SignInWithGoogle();
        game.WaitFor("LoadLevel");
        // The question is already open, so the proof of identity has been obtained and now ages
        // for an hour while the player hesitates.
        Service.Clock.Advance(TimeSpan.FromHours(1));
        game.TapThrough("LoadLevel/Yes");
        WaitForText(game, Alert.AccountSignInFailedAlert);
        game.Advance(1);
        Assert.Equal((false, device, false), (game.Shows("LoadLevel"), Id, IsBlocked));

        SwitchTo(game, "Rose");
        Assert.Equal(google, Id);
    }

    [Fact]
    public void A_no_that_cannot_get_the_old_login_back_leaves_the_account_read_only_also_after_a_restart()
    {
        InstallLinked([2, 0, 0, 0], 50);
        HeadlessGame game = Install(() => SetProgress([7, 0, 0, 0], 900));
        string device = Id;
        game.SignInWithGoogle();
        Service.Fail("LinkCustomID", "LoginWithPlayFab");
        game.TapThrough("LoadLevel/Yes");
        game.Advance(1);
        game.TapThrough("LoadLevel/No");
        game.Advance(1);

        // The service answers normally again before the restart, so no failing call explains the
        // block. The local 8 and 1000 must still not reach the service, which stays at 7 and 900.
        Service.Script = null;
        SetProgress([8, 0, 0, 0], 1000);
        Restart(game);
        GoHome(game);

        Assert.Equal((device, "7,0,0,0 900", true), (PlayFabController.Session.Client.PlayFabId, ProgressOf(device), IsBlocked));
    }

    [Fact]
    public void Across_a_switch_late_answers_are_dropped_and_the_device_account_never_gets_the_other_ones_progress()
    {
        InstallLinked([7, 0, 0, 0], 900);
        string google = Id;
        HeadlessGame game = Install(() => SetProgress([2, 0, 0, 0], 50));
        string device = Id;
        Service.Change(device, account => account.DisplayName = "Before");
        game.SignInWithGoogle();
        // The profile is asked for as the device account and answered five seconds later. Clearing
        // the scripts keeps the switch itself fast, so the name "Before" arrives when the Google
        // account is in use; the empty name shows that it was dropped.
        game.Machine.Network.Delay("GetPlayerProfile", 5);
        PlayFabController.GetPlayerAccountInfo();
        game.Machine.Network.ClearScripts();
        game.TapThrough("LoadLevel/Yes");
        game.Advance(6);
        Assert.Equal("", Prefs.UserDisplayName);

        // A lost answer does not prove that the link is gone: the game falls back to the device
        // account but remembers the link, and the home screen gets it back into the Google
        // account.
        Service.Fail("LoginWithCustomID");
        Restart(game);
        GoHome(game);
        Assert.Equal((device, "2,0,0,0 50", true), (Id, ProgressOf(device), PlayFabController.IsGoogleOidcAccountLinked));
        Service.Script = null;
        GoHome(game);
        Assert.Equal((google, false), (Id, IsBlocked));

        // Error 1001 says that there is no such account, and unlike an outage it ends the link.
        // The 80 weekly points do not pass to the device account.
        Service.Script = (call, _) => call.Name == "LoginWithCustomID" ? AccountService.Error(1001) : null;
        ScoreHandler.SetTotalWeekScore(80);
        Restart(game);
        Assert.Equal((device, false), (Id, PlayFabController.IsGoogleOidcAccountLinked));
        Assert.Equal(0, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages());
    }

    [Theory]
    [InlineData("GetPlayerStatistics")]
    [InlineData("LoginWithCustomID")]
    public void A_sign_out_after_a_start_that_lost_an_answer_ends_on_the_device_account_and_writes_there(string lost)
    {
        InstallLinked([7, 0, 0, 0], 900);
        HeadlessGame game = Install(() => SetProgress([2, 0, 0, 0], 50));
        string device = Id;
        game.SignInWithGoogle();
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        Service.Fail(lost);
        Restart(game);
        Assert.True(IsBlocked);

        // The player comes back to the window while the sign-out is under way, which would be a reason to make up for the start.
        game.Machine.Network.Delay("LoginWithPlayFab", 1);
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google", "SignOut");
        game.Machine.Network.ClearScripts();
        // If coming back to the window started the Google login again, its answer would be two
        // seconds late. The three seconds after the alert give it time to show up as a wrong id.
        game.Machine.Network.Delay("LoginWithCustomID", 2);
        Service.Fail("GetPlayerStatistics");
        game.Minimise();
        game.Restore();
        WaitForText(game, Alert.AccountSignedOutAlert);
        game.Advance(3);
        Assert.Equal((device, false, true), (Id, PlayFabController.IsGoogleOidcAccountLinked, IsBlocked));

        Service.Script = null;
        GoHome(game);
        // The player keeps what was reached: the 7 and 900 of the Google account now stand on the
        // device account, which had 2 and 50.
        Assert.Equal((device, false, "7,0,0,0 900", "7,0,0,0 900"), (Id, IsBlocked, Progress, ProgressOf(device)));
    }

    /// <summary>
    /// Three answers of four seconds take 12 seconds, with one to spare. In the silent case one
    /// wait of 30 seconds is allowed, again with one to spare; two such waits in a row would exceed
    /// 31.
    /// </summary>
    [Theory]
    [InlineData(false, 13)]
    [InlineData(true, 31)]
    public void Signing_out_lasts_three_answers_however_slow_and_a_silence_once_and_the_rest_follows(bool fallsSilent, int mostSeconds)
    {
        InstallLinked([7, 0, 0, 0], 900);
        HeadlessGame game = Install(() => SetProgress([2, 0, 0, 0], 50));
        string device = Id;
        Service.Change(device, account => account.DisplayName = "Shirin");
        SwitchTo(game, "Rose");
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google");
        game.Machine.Network.AnswerSeconds = fallsSilent ? 0 : 4;
        if (fallsSilent)
            game.Machine.Network.StaySilent("/Client/Get");
        game.TapThrough("SignOut");
        double start = game.App.Time.RealNow;

        WaitForText(game, Alert.AccountSignedOutAlert);

        Assert.InRange(game.App.Time.RealNow - start, 0, mostSeconds);
        game.Machine.Network.ClearScripts();
        GoHome(game);
        game.Advance(10);
        Assert.Equal(
            (device, false, "7,0,0,0 900", "Shirin", Prefs.Username),
            (Id, IsBlocked, ProgressOf(device), Prefs.UserDisplayName, PlayFabController.ActiveInviteCode));
    }

    [Theory]
    [InlineData("LinkOpenIdConnect", false)]
    [InlineData("LinkOpenIdConnect", true)]
    [InlineData("LinkCustomID", false)]
    [InlineData("LinkCustomID", true)]
    public void A_lost_answer_while_signing_in_leaves_no_account_read_only(string lost, bool isDownAfterwards)
    {
        HeadlessGame game = Install();
        bool isLost = false;
        // Calling answer() lets the service carry out the request before the failure is reported,
        // so the link exists while the game has heard only of an error. Other calls pass until
        // then and fail afterwards only where isDownAfterwards is set; null lets the service
        // answer as usual.
        Service.Script = (call, answer) =>
        {
            if (call.Name != lost)
                return isLost && isDownAfterwards ? AccountService.Down : null;
            isLost = true;
            answer();
            return AccountService.Down;
        };
        TrySignIn(game, "Rose");
        Service.Script = null;
        Restart(game);
        GoHome(game);
        Earn(game, 500);
        Assert.Equal((false, true, 790), (IsBlocked, PlayFabController.IsGoogleOidcAccountLinked, Service.Currency(Id)));
    }

    [Fact]
    public void Signing_in_before_the_device_account_could_be_read_gives_it_no_other_accounts_progress()
    {
        InstallLinked([7, 0, 0, 0], 900);
        HeadlessGame game = Install(() => SetProgress([2, 0, 0, 0], 50));
        string device = Id;
        SwitchTo(game, "Rose");
        Service.Change(Id, account => account.Grant("GC", 1000));
        GoHome(game);
        Service.Fail("GetPlayerStatistics");
        SignOut(game);
        TrySignIn(game, "Tulip");
        Service.Script = null;
        Restart(game);
        GoHome(game);
        GoHome(game);
        // 1290 is a new player's 290 plus the 1000 granted to the Google account: the sign-out
        // carries the balance home, and the device account owns the progress.
        Assert.Equal((device, device, false, 1290, 1290), (Id, Prefs.ProgressOwner, IsBlocked, Coins, Service.Currency(device)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_signs_in_before_the_registration_was_answered_keeps_both_accounts_apart(bool hasArrived)
    {
        Earn(InstallLinked([7, 0, 0, 0], 900), 1000);
        string google = Id;
        // Calls pass until the registration, which replaces this script by one that fails
        // registration and login. The game then cannot learn whether it has an account; with
        // hasArrived the service has created it all the same.
        Service.Script = (call, answer) =>
        {
            if (call.Name != "RegisterPlayFabUser")
                return null;
            Service.Fail("RegisterPlayFabUser", "LoginWithPlayFab");
            if (hasArrived)
                answer();
            return AccountService.Down;
        };
        HeadlessGame game = Install();
        BuyPack(game);
        TrySignIn(game, "Rose");
        game.Advance(1);
        if (game.CanTap("LoadLevel/Yes"))
            game.TapThrough("LoadLevel/Yes");
        game.Advance(1);
        Service.Script = null;
        Restart(game);
        // The pack bought before the sign-in stays with the player's own account, 290 plus 500,
        // and nothing of the Google account's 7 and 900 has come in.
        Assert.Equal((790, "0,0,0,0 0"), (Coins, Progress));

        string device = Id;
        SwitchTo(game, "Rose");
        Restart(game);
        Assert.Equal((google, 1290, 1290, 790), (Id, Coins, Service.Currency(google), Service.Currency(device)));
    }

    [Fact]
    public void A_return_to_the_device_account_waits_for_the_end_of_the_level()
    {
        InstallLinked([7, 0, 0, 0], 900);
        HeadlessGame game = Install(() => SetProgress([9, 0, 0, 0], 950));
        string device = Id;
        SwitchTo(game, "Rose");
        Service.Fail("GetPlayerStatistics");
        SignOut(game);
        game.TapThrough("Home/Play");
        game.Advance(1);
        Service.Script = null;
        // Coming back to the window would otherwise make up for the missed answer. Inside a level
        // that has to wait, since it would change the progress under the running level; going home
        // completes it.
        game.Minimise();
        game.Restore();
        game.Advance(3);
        Assert.Equal((true, "7,0,0,0 900"), (game.Shows("Main"), Progress));
        GoHome(game);
        game.Advance(1);
        Assert.Equal((device, false), (Prefs.ProgressOwner, IsBlocked));
    }

    [Theory]
    [InlineData("cancel")]
    [InlineData("close")]
    public void A_sign_in_that_is_given_up_says_nothing_closes_its_ports_and_can_be_tried_again(string how)
    {
        HeadlessGame game = Install();
        Uri page = game.BeginSignIn();
        if (how == "cancel")
            game.ChooseInBrowser(page, "Cancel");
        else
            game.Tap("LoginPanel/Close");
        game.AdvanceUntil(() => !game.Shows("Section-Waiting"), realTime: true);
        game.Advance(1);
        Assert.False(game.Shows("ErrorToast"));
        // Knock gives null when the request fails, so both the page and the redirect address have
        // to stop answering before the next attempt.
        game.AdvanceUntil(() => Knock(game, RedirectOf(page)) is null && Knock(game, page.AbsoluteUri) is null, realTime: true);

        GoHome(game);
        game.SignInWithGoogle();
        Assert.True(PlayFabController.IsGoogleOidcAccountLinked);
    }

    [Fact]
    public void Where_no_browser_opens_the_player_can_paste_the_address_into_one()
    {
        HeadlessGame game = Install();
        game.Machine.Platform.TakesLinks = false;
        Uri page = game.BeginSignIn();
        WaitForText(game, Alert.AddressCopiedAlert);
        Assert.Equal((page.AbsoluteUri, true), (game.Machine.Platform.ClipboardText, game.Shows("Section-Waiting")));

        game.ChooseInBrowser(page, "Rose");
        WaitForText(game, Alert.AccountSaveSuccessfulAlert);
    }

    [Fact]
    public void A_level_won_while_the_sign_in_uploads_the_earlier_ones_is_uploaded_too()
    {
        HeadlessGame game = Install(() => SetProgress([5, 0, 0, 0], 400));
        SetProgress([6, 0, 0, 0], 410);
        game.Machine.Network.Delay("/Client/ExecuteCloudScript", 2);
        // Old calls are cleared so that the wait below ends with this sign-in's upload. The next
        // level is then won while that upload still waits for its answer.
        Service.Calls.Clear();
        game.ChooseInBrowser(game.BeginSignIn(), "Rose");
        game.AdvanceUntil(() => Service.Names.Contains(LevelSync.Function));
        SetProgress([7, 0, 0, 0], 420);
        WaitForText(game, Alert.AccountSaveSuccessfulAlert);
        game.Advance(15);

        Assert.Equal("7,0,0,0 420", ProgressOf(Id));
    }

    [Fact]
    public void A_panel_that_is_opened_again_goes_on_waiting_for_the_sign_in()
    {
        var smallMachine = new TestMachine { Adjust = options => options with { Device = new DeviceFacts { MemoryMegabytes = 2000 } } };
        HeadlessGame game = Install(machine: smallMachine);
        game.Machine.Network.Delay("LinkOpenIdConnect", 5);
        game.ChooseInBrowser(game.BeginSignIn(), "Rose");
        game.TapThrough("LoginPanel/Close", "SaveGame");
        // Long enough for the panel to open, but far below the five seconds of the link request,
        // so the sign-in is still under way.
        game.Advance(0.6);

        Assert.Equal((true, false), (game.Shows("Section-Waiting"), game.Find("LoginPanel/Google").Get<Button>().Interactable));
        WaitForText(game, Alert.AccountSaveSuccessfulAlert);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_request_beside_a_sign_in_that_finishes_by_itself_is_called_slow_and_not_failed(bool isSignedIn)
    {
        HeadlessGame game = isSignedIn ? InstallLinked([1, 0, 0, 0], 10) : Install();
        PlayFabController.LinkToCloudWithRecovery(null);
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google");
        if (isSignedIn)
            game.TapThrough("SignOut");

        WaitForText(game, Alert.SlowNetworkAlert);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3000)]
    public void A_sign_in_whose_code_nobody_exchanges_fails_after_half_a_minute_however_long_the_browser_took(int secondsInBrowser)
    {
        HeadlessGame game = Install();
        Uri page = game.BeginSignIn();
        // The half minute counts from the token request and not from the opening of the page, so
        // even 3000 seconds in the browser use up none of it. After 25 seconds the panel still
        // waits; after 31 it has given up.
        game.Machine.Network.StaySilent("/signin/token");
        game.Machine.Clock.Advance(TimeSpan.FromSeconds(secondsInBrowser));
        game.Await(Task.Run(() => HeadlessGame.ChooseInBrowserAsync(page, "Rose")), realTime: true);
        game.AdvanceUntil(() => game.Machine.Network.Requests.Any(request => request.AbsolutePath == "/signin/token"), realTime: true);

        game.Advance(25);
        Assert.True(game.Shows("Section-Waiting"));
        game.Advance(6);
        Assert.Equal(LocalizationUtils.GetLocalizedString(Alert.AccountSignInFailedAlert), game.TextIn("ErrorToast"));
    }

    [Fact]
    public void Neither_a_strangers_redirect_nor_a_token_for_another_request_signs_anybody_in()
    {
        HeadlessGame game = Install();
        Uri page = game.BeginSignIn();
        Assert.Equal(HttpStatusCode.NotFound, Knock(game, RedirectOf(page) + "?code=stolen&state=guessed"));
        Assert.Equal(HttpStatusCode.NotFound, Knock(game, new Uri(page, "/Client/GetTime").AbsoluteUri));

        // The browser's part succeeds, but the token carries another nonce than the game asked
        // for, so it must be rejected before the service is asked for a login.
        game.ChooseInBrowser(new Uri(page.AbsoluteUri.Replace("nonce=", "nonce=other")), "Rose");

        WaitForText(game, Alert.AccountSignInFailedAlert, realTime: true);
        Assert.DoesNotContain("LoginWithOpenIdConnect", Service.Names);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("GetAccountInfo")]
    public void A_second_identity_that_the_account_refuses_does_not_sign_in_with_the_first(string? lost)
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        SignOut(game);
        Service.Fail(lost ?? "");
        Restart(game);
        game.SetFocus(false);
        TrySignIn(game, "Tulip");
        // The toast must not run out unseen: after 30 seconds in the background it is still there
        // 1.5 seconds after the return, and gone after 3.
        game.Advance(30);
        game.SetFocus(true);
        game.Advance(1.5);
        // If GetAccountInfo is lost, the game cannot know that the account has another identity,
        // and speaks of a slow network instead.
        Assert.Equal(
            LocalizationUtils.GetLocalizedString(lost is null ? Alert.AccountOtherIdentityAlert : Alert.SlowNetworkAlert),
            game.TextIn("ErrorToast"));
        game.Advance(1.5);
        Assert.False(game.Shows("ErrorToast"));
        Service.Script = null;
        GoHome(game);
        GoHome(game);

        Assert.False(PlayFabController.IsGoogleOidcAccountLinked);
    }

    [Fact]
    public void An_identity_that_is_claimed_again_and_again_is_probed_twice_and_never_forced()
    {
        HeadlessGame game = Install();
        Service.Script = (call, _) => call.Name == "LinkOpenIdConnect" ? AccountService.Error(1184) : null;

        game.ChooseInBrowser(game.BeginSignIn(), "Nightingale");

        WaitForText(game, Alert.AccountAlreadyRegisteredAlert, realTime: true);
        // Two attempts are allowed, both with ForceLink false, since forcing would take the
        // identity from the account that has it.
        Assert.Equal([false, false],
            Service.Calls.Where(call => call.Name == "LinkOpenIdConnect").Select(call => (bool)call.Arguments!["ForceLink"]!));
    }

    /// <summary>Whatever comes of it.</summary>
    private static void TrySignIn(HeadlessGame game, string identity)
    {
        // Asserts nothing about the result, so it also serves where the sign-in is meant to fail.
        // The limit of 60 seconds leaves room for a silence of 30.
        game.ChooseInBrowser(game.BeginSignIn(), identity);
        game.AdvanceUntil(() => !game.Shows("Section-Waiting"), mostSeconds: 60, realTime: true);
    }

    private static string RedirectOf(Uri page) => HttpUtility.ParseQueryString(page.Query)["redirect_uri"]!;

    /// <summary>
    /// Sends one real GET while the game keeps running, since the listener that should answer
    /// belongs to its sign-in. An HTTP status of any kind counts as an answer; a failed connection
    /// gives null. The proxy is off so that the request goes straight to the address.
    /// </summary>
    private static HttpStatusCode? Knock(HeadlessGame game, string address) => game.Await(Task.Run<HttpStatusCode?>(async () =>
    {
        using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        try
        {
            return (await client.GetAsync(address)).StatusCode;
        }
        catch (HttpRequestException)
        {
            return null;
        }
    }), realTime: true);
}
