/*
 * Plays the profile, referral and friends screens of a headless game against a scripted account
 * service, and compares the screen, the local Prefs and the accounts in Service.Book. A test
 * installs one or more games, slows or fails chosen calls through the network or Service.Script,
 * taps through the panels and then advances the clock past the delays. Prefs, Id and
 * PlayFabController are shared by the games of a test, so an id that is needed later is read
 * before the next install or account switch. The order of delay, restart and tap matters, because
 * it decides whether an answer comes before or after the player's action.
 */
using Quorvanta.Game.Account;
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Account;

public sealed class ProfileTests : AccountRig
{
    [Fact]
    public void The_tutorial_leads_to_the_profile_where_name_and_avatar_are_saved_and_the_code_is_copied()
    {
        HeadlessGame game = Install(() => Prefs.MaxUnlockedLevel = 30, new TestMachine { PointsAtProfile = true });
        game.WaitFor("HomeTutorial");
        game.Advance(1);
        game.SavePicture("account/tutorial");
        // The owl is tapped but the panel is closed without Save, so the second opening has to
        // show that the choice was dropped. The same path shows that the tutorial does not come
        // back once the profile has been visited.
        game.TapThrough("OpenProfile", "Profile/Owl", "Profile/Close", "OpenProfile");
        game.Advance(0.6);
        Assert.DoesNotContain(["HomeTutorial", "Owl/Chosen"], game.Shows);

        // With the list emptied here, the later check on Service.Names covers copying, typing and
        // picking as well: none of them may send anything before Save.
        Service.Calls.Clear();
        game.Tap("Profile/Copy");
        game.Tap("Name/Input");
        game.Type("شیرین");
        game.Tap("Profile/Fox");
        game.Advance(1);
        game.SavePicture("account/editing");
        Assert.Equal((Prefs.Username, true), (game.Machine.Platform.ClipboardText, game.Shows("Copied")));
        Assert.Contains(Prefs.Username, game.TextIn("CodeRow/Code"));
        // The notice was still there about one second after the copy. Another 2.1 seconds bring it
        // past three, when it has to be gone.
        game.Advance(2.1);
        Assert.False(game.Shows("Copied"));

        game.Tap("Profile/Save");
        WaitForText(game, Alert.DataSaveSuccessfulAlert);
        // The comparison is by order and complete: the name goes first, then the avatar, and
        // nothing else is sent.
        Assert.Equal(["UpdateUserTitleDisplayName", "UpdateAvatarUrl"], Service.Names);
        Assert.Equal(("شیرین", "Fox"), (Service.Book.Find(Id)!.DisplayName, Service.Book.Find(Id)!.AvatarUrl));
        Assert.Same(ImageKeeper.Instance.GetAvatarImageByName("Fox"), game.Find("OpenProfile/Picture").Get<Image>().Picture);
    }

    /// <summary>
    /// The first game writes a name and an avatar to the linked account. The second reaches that
    /// account while its profile cannot be read, so Prefs has to hold the blank defaults, not
    /// leftovers of the previous account. Once the service answers again, a visit to the home
    /// screen is enough to fetch both, without a new login.
    /// </summary>
    [Fact]
    public void Name_and_avatar_of_another_account_come_however_long_the_service_is_silent()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        PlayFabController.UpdateDisplayName("Shirin", null);
        PlayFabController.UpdateAvatar("Owl", null);
        game.Advance(0.5);

        game = Install();
        // The failure covers both the switch and the restart after it, since it lasts until
        // Service.Script is set to null.
        Service.Fail("GetPlayerProfile");
        SwitchTo(game, "Rose");
        Restart(game);
        Assert.Equal(("", "Default"), (Prefs.UserDisplayName, Prefs.UserAvatar));
        Service.Script = null;
        GoHome(game);

        Assert.Equal(("Shirin", "Owl"), (Prefs.UserDisplayName, Prefs.UserAvatar));
    }

    /// <summary>
    /// The panel opens while the account's profile is still 8 seconds away, so its fields do not
    /// yet hold "Shirin" and "Owl". Saving untouched fields must send no update, or blanks would
    /// overwrite the account. When the fox is picked afterwards, the avatar changes and the name
    /// stays.
    /// </summary>
    [Fact]
    public void A_profile_that_was_opened_before_the_accounts_own_name_came_saves_only_what_the_player_has_changed()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        string google = Id;
        Service.Change(google, account => (account.DisplayName, account.AvatarUrl) = ("Shirin", "Owl"));
        game = Install();
        game.Machine.Network.Delay("GetPlayerProfile", 8);
        SwitchTo(game, "Rose");
        game.TapThrough("OpenProfile");
        game.Advance(8);
        // Clearing after the wait leaves in the list what Save itself causes, not the calls of the
        // login.
        Service.Calls.Clear();

        game.TapThrough("Profile/Save");
        WaitForText(game, Alert.DataSaveSuccessfulAlert);

        // The prefix catches both the name update and the avatar update.
        Assert.DoesNotContain(Service.Names, name => name.StartsWith("Update", StringComparison.Ordinal));
        Assert.Equal(("Shirin", "Owl"), (Prefs.UserDisplayName, Prefs.UserAvatar));
        game.TapThrough("OpenProfile", "Profile/Fox", "Profile/Save");
        game.Advance(1);
        Assert.Equal(("Shirin", "Fox"), (Service.Book.Find(google)!.DisplayName, Service.Book.Find(google)!.AvatarUrl));
    }

    /// <summary>
    /// The account holds the owl, and after the restart its profile takes 8 seconds to arrive. The
    /// fox is picked before that, and the 10 seconds let the old avatar come in afterwards, where
    /// it must not replace the player's choice in the preview.
    /// </summary>
    [Fact]
    public void The_preview_keeps_the_avatar_that_is_picked_before_the_login_has_read_the_old_one()
    {
        HeadlessGame game = InstallLinked([1, 0, 0, 0], 10);
        game.TapThrough("OpenProfile", "Profile/Owl", "Profile/Save");
        game.Advance(1);
        game.Machine.Network.Delay("GetPlayerProfile", 8);
        Restart(game);
        game.TapThrough("OpenProfile", "Profile/Fox");
        game.Advance(10);

        Assert.Same(ImageKeeper.Instance.GetAvatarImageByName("Fox"), game.Find("Preview/Picture").Get<Image>().Picture);
    }

    /// <summary>
    /// A language change rebuilds the UI and with it the profile panel. The values being saved must
    /// therefore survive outside the panel: the reopened one shows them although the service has
    /// not confirmed them yet.
    /// </summary>
    [Fact]
    public void What_is_being_saved_outlasts_a_change_of_language()
    {
        HeadlessGame game = Install();
        // The path fragment fits the name update and the avatar update alike, so both are still
        // unanswered when the panel is opened again.
        game.Machine.Network.Delay("/Client/Update", 12);
        game.TapThrough("OpenProfile", "Name/Edit");
        game.Type("Shirin");
        game.TapThrough("Profile/Owl", "Profile/Save");
        game.Get<IUiManager>().RestartUI(ViewNames.Home);
        game.TapThrough("OpenProfile");
        game.Advance(0.6);

        Assert.Equal(("Shirin", true), (game.Find("Name/Input").Get<TextInput>().Value, game.Shows("Owl/Chosen")));
    }

    /// <summary>
    /// Two names follow each other faster than the service answers. The late answer to "Shirim"
    /// must not undo "Shirin", neither in Prefs nor in the account, and the same holds for the owl
    /// and the fox that replaces it.
    /// </summary>
    [Fact]
    public void A_correction_arrives_last_and_a_profile_opened_meanwhile_shows_what_is_being_saved()
    {
        HeadlessGame game = Install();
        game.Machine.Network.Delay("/Client/Update", 5);
        game.Tap("OpenProfile");
        Enter("Shirim");
        Enter("Shirin");
        game.TapThrough("Profile/Owl", "Profile/Save", "OpenProfile");
        game.Advance(0.6);
        Assert.Equal(("Shirin", true), (game.Find("Name/Input").Get<TextInput>().Value, game.Shows("Owl/Chosen")));

        game.TapThrough("Profile/Fox", "Profile/Save");
        // Fifteen seconds leave room for three answers of 5 seconds, one after the other.
        game.Advance(15);

        Assert.Equal(("Shirin", "Fox"), (Prefs.UserDisplayName, Prefs.UserAvatar));
        Assert.Equal(("Shirin", "Fox"), (Service.Book.Find(Id)!.DisplayName, Service.Book.Find(Id)!.AvatarUrl));

        // Enter commits a name by itself, without Profile/Save. Selecting everything first makes
        // the new name replace the old one instead of being added to it.
        void Enter(string name)
        {
            game.TapThrough("Name/Edit");
            game.Find("Name/Input").Get<TextInput>().SelectAll();
            game.Type(name);
            game.Press(Key.Enter);
        }
    }

    /// <summary>
    /// The restart comes before the 5-second answers, so this run never hears whether its save
    /// worked. The next login has to read the name and avatar back from the account, and 30 seconds
    /// give its own slow answers time to follow one another.
    /// </summary>
    [Fact]
    public void Who_quits_before_the_answer_sees_after_the_next_login_what_has_arrived()
    {
        HeadlessGame game = Install();
        game.Machine.Network.AnswerSeconds = 5;
        game.TapThrough("OpenProfile", "Name/Edit");
        game.Type("Shirin");
        game.TapThrough("Profile/Owl", "Profile/Save");
        Restart(game);
        game.Advance(30);

        Assert.Equal(("Shirin", "Owl"), (Prefs.UserDisplayName, Prefs.UserAvatar));
    }

    /// <summary>
    /// The Google account is called "Rose" and the device account "Shirin". With LoginWithCustomID
    /// failing, the restarted game ends up on the device account for the time being. The name shown
    /// must stay "Rose", and "Parvin", which is asked for meanwhile, must not reach the device
    /// account.
    /// </summary>
    [Fact]
    public void While_only_the_device_account_can_be_reached_the_player_keeps_the_name_of_the_Google_account()
    {
        HeadlessGame rose = InstallLinked([2, 0, 0, 0], 20);
        Ask<bool>(rose, answer => PlayFabController.UpdateDisplayName("Rose", error => answer(error == ErrorType.None)));
        HeadlessGame game = Install();
        Ask<bool>(game, answer => PlayFabController.UpdateDisplayName("Shirin", error => answer(error == ErrorType.None)));
        SwitchTo(game, "Rose");
        Prefs.IsProfileUnsettled = true;
        Service.Fail("LoginWithCustomID");
        Restart(game);
        GoHome(game);
        // Id is read after the failed login, when it names the device account that stands in.
        string device = Id;
        Ask<ErrorType>(game, answer => PlayFabController.UpdateDisplayName("Parvin", answer));
        // Visiting the leaderboard with a weekly score on the device account must not settle the
        // profile either: the flag stays set and "Rose" stays in Prefs.
        Service.Change(device, account => account.Statistics["WeeklyTotalScore"] = 5);
        game.TapThrough("OpenLeaderboard");
        game.Advance(2);

        Assert.Equal(("Rose", true), (Prefs.UserDisplayName, Prefs.IsProfileUnsettled));
        Assert.Equal("Shirin", Service.Book.Find(device)!.DisplayName);
    }

    /// <summary>
    /// Here the device account replaces the Google account for good, unlike a passing outage.
    /// "Rose" must then leave Prefs and must not be written to the device account, whose name stays
    /// null even though the profile was marked unsettled.
    /// </summary>
    [Theory]
    [InlineData("the player signs out")]
    [InlineData("the service has lost the key")]
    public void When_the_stand_in_takes_over_for_good_it_does_not_get_the_Google_accounts_name(string reason)
    {
        HeadlessGame rose = InstallLinked([2, 0, 0, 0], 20);
        Ask<bool>(rose, answer => PlayFabController.UpdateDisplayName("Rose", error => answer(error == ErrorType.None)));
        HeadlessGame game = Install();
        string device = Id;
        SwitchTo(game, "Rose");
        bool isKeyLost = reason.Contains("lost");
        // A script that returns null lets the service answer normally, so LoginWithCustomID alone
        // is affected. Error 1001 stands for the lost key, and the other case is a service that is
        // down.
        Service.Script = (call, _) => call.Name != "LoginWithCustomID" ? null : isKeyLost ? AccountService.Error(1001) : AccountService.Down;

        // As after a run in which the profile was not answered.
        Prefs.IsProfileUnsettled = true;
        Restart(game);
        // With the key lost, the restart alone hands over to the device account. While the service
        // is merely down, the player has to sign out for that.
        if (!isKeyLost)
            SignOut(game);

        Assert.Equal((device, "", null), (Id, Prefs.UserDisplayName, Service.Book.Find(device)!.DisplayName));
    }

    /// <summary>
    /// The login takes 5 seconds and then fails, and the name is saved in between. Since it cannot
    /// reach the Google account, the player has to read of a problem.
    /// </summary>
    [Fact]
    public void A_name_that_is_saved_while_the_login_fails_to_reach_the_Google_account_is_no_silent_loss()
    {
        InstallLinked([2, 0, 0, 0], 20);
        HeadlessGame game = Install();
        SwitchTo(game, "Rose");
        Service.Fail("LoginWithCustomID");
        game.Machine.Network.Delay("/Client/Login", 5);
        Restart(game);
        game.TapThrough("OpenProfile", "Name/Edit");
        game.Type("Shirin");
        game.TapThrough("Profile/Save");
        WaitForText(game, Alert.GeneralProblemAlert);
    }

    /// <summary>
    /// The updates take 6 seconds and the player signs out before they are answered. The account
    /// left behind still receives the name and the owl, but the account signed in to afterwards
    /// shows neither, and no message about the old save appears.
    /// </summary>
    [Fact]
    public void Who_leaves_the_account_before_its_new_name_is_answered_reads_of_no_failure()
    {
        InstallLinked([2, 0, 0, 0], 20);
        string google = Id;
        HeadlessGame game = Install();
        SwitchTo(game, "Rose");
        game.Machine.Network.Delay("/Client/Update", 6);
        game.TapThrough("OpenProfile", "Name/Edit");
        game.Type("Shirin");
        game.TapThrough("Profile/Owl", "Profile/Save");
        SignOut(game);
        game.TapThrough("OpenProfile");
        game.Advance(0.6);
        Assert.Equal(("", false), (game.Find("Name/Input").Get<TextInput>().Value, game.Shows("Owl/Chosen")));
        // Sixty steps of 0.1 seconds cover the 6-second delay. Looking after each step catches a
        // message that comes and goes, which one look at the end could miss.
        for (int i = 0; i < 60; i++)
        {
            game.Advance(0.1);
            Assert.DoesNotContain(
                [Alert.GeneralProblemAlert, Alert.DataSaveSuccessfulAlert], key => game.Shows(LocalizationUtils.GetLocalizedString(key)));
        }

        Assert.Equal(("", "Default"), (Prefs.UserDisplayName, Prefs.UserAvatar));
        Assert.Equal(("Shirin", "Owl"), (Service.Book.Find(google)!.DisplayName, Service.Book.Find(google)!.AvatarUrl));
    }

    [Fact]
    public void A_name_has_4_to_24_characters_and_half_a_save_is_no_success()
    {
        HeadlessGame game = Install();
        game.Tap("OpenProfile");
        // Each pair is the typed length and the length stored afterwards. 3 is refused and leaves
        // nothing, 4 is taken, 25 is refused and leaves the earlier 4, and 24 is taken. A refused
        // length thus differs from the stored one, which is when the alert is due.
        foreach ((int length, int stored) in new[] { (3, 0), (4, 4), (25, 4), (24, 24) })
        {
            game.TapThrough("Name/Edit");
            game.Find("Name/Input").Get<TextInput>().SelectAll();
            game.Type(new string('n', length));
            game.Press(Key.Enter);
            game.Advance(0.5);
            Assert.Equal(stored, Prefs.UserDisplayName.Length);
            Assert.Equal(length != stored, game.Shows(LocalizationUtils.GetLocalizedString(Alert.NameLengthMinAlert)));
            // The alert has to be gone before the next round, or an accepted name would seem to
            // have raised it.
            game.Advance(4);
        }

        // The avatar alone fails now. That must be reported as a problem, and Prefs keeps
        // "Default" instead of the cat that was picked.
        Service.Fail("UpdateAvatarUrl");
        game.TapThrough("Profile/Cat", "Profile/Save");
        game.Advance(1);
        Assert.Equal(
            (LocalizationUtils.GetLocalizedString(Alert.GeneralProblemAlert), "Default"), (game.TextIn("ErrorToast"), Prefs.UserAvatar));
    }

    /// <summary>
    /// The friend owns the code AB4567. The fourth try types it with spaces, small letters and
    /// Persian and Arabic digits, and it has to be read as the same code. It must come before the
    /// fifth, which is refused because the account has been referred by then. Both forms in which
    /// the service can send results must give the same outcome.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_code_is_redeemed_once_however_it_is_typed_and_never_ones_own(bool sendsResultsAsText)
    {
        Service.SendsResultsAsText = sendsResultsAsText;
        Install(() => Prefs.Username = "AB4567");
        string friend = Id;
        HeadlessGame game = Install();
        Assert.True(PlayFabController.IsCoinBalanceReadyForActiveAccount);
        game.TapThrough("OpenProfile", "EnterCode");
        (string, LocalizeKey)[] tries =
        [
            ("  ", "هنوز چیزی ننوشته‌ای"), ("NOBODY", Alert.ReferralCodeInvalidAlert), (Prefs.Username, Alert.ReferralSelfInviteAlert),
            (" ab۴۵٦٧ ", Alert.ReferralCodeSubmittedAlert), ("AB4567", Alert.ReferralHaveReferredAlert),
        ];
        foreach ((string typed, LocalizeKey toast) in tries)
        {
            game.Advance(1);
            // Some answers close the input panel and others leave it open, so it is opened again
            // when it is missing.
            if (!game.Shows("ReferralCode"))
                game.Tap("EnterCode");
            game.TapThrough("ReferralCode/Code");
            game.Find("ReferralCode/Code").Get<TextInput>().SelectAll();
            game.Type(typed);
            game.Tap("Redeem");
            WaitForText(game, toast);
        }

        // The reward of 300 goes to the friend who was named, once, and the player who typed the
        // code gets none of this currency.
        Assert.Equal((300, 0), (Service.Currency(friend, "RG"), Service.Currency(Id, "RG")));
        Assert.Equal(3, game.Events.Count(sent => sent.Name == "referral_submitted"));
    }

    /// <summary>
    /// Each state is set up before the code is typed, and the toast has to name its cause. "logging
    /// in" is the exception that succeeds: the code waits for the slow login and is then submitted.
    /// </summary>
    [Theory]
    [InlineData("signed out", "ACCOUNT/SIGNED_OUT")]
    [InlineData("logging in", "REFERRAL/CODE_SUBMITTED")]
    [InlineData("restore not answered", "NETWORK/SLOW")]
    [InlineData("redeemed elsewhere", "REFERRAL/HAVE_REFERRED")]
    [InlineData("redeemed, but the answer was lost", "REFERRAL/HAVE_REFERRED")]
    [InlineData("service down", "NETWORK/SERVER_UNAVAILABLE")]
    [InlineData("refused", "GENERAL/PROBLEM")]
    [InlineData("no network", "NETWORK/UNAVAILABLE")]
    public void A_code_that_is_not_taken_says_why(string state, string toast)
    {
        Install(() => Prefs.Username = "AB4567");
        HeadlessGame game = state is "signed out" or "restore not answered" ? InstallLinked([1, 0, 0, 0], 10) : Install();
        switch (state)
        {
            case "signed out":
                SignOut(game);
                break;
            case "logging in":
                game.Machine.Network.Delay("/Client/", 2);
                Restart(game);
                break;
            // The account is ahead at level 8 against 1, so a restore is open. The jump adds the
            // slow restart, which brings that state about.
            case "restore not answered":
                Service.Change(Id, account => account.Statistics["Player Level_Persian"] = 8);
                goto case "logging in";
            case "redeemed elsewhere":
                Service.Change(Id, account => account.Items.Add("referralBadge"));
                break;
            case "redeemed, but the answer was lost":
                // Calling answer() lets the service carry out the redemption before its reply is
                // replaced by a failure. The account is then already referred, which is what the
                // player must be told.
                Service.Script = (call, answer) => call.Name == "RedeemReferral" && answer().Body.Length > 0 ? AccountService.Down : null;
                break;
            case "refused":
                Service.Script = (call, _) => call.Name == "RedeemReferral" ? AccountService.Refused("No") : null;
                break;
            case "service down":
                Service.Script = (_, _) => AccountService.Down;
                break;
            case "no network":
                game.Machine.Network.Refuse();
                game.Advance(40);
                break;
        }

        game.TapThrough("OpenProfile", "EnterCode", "ReferralCode/Code");
        game.Type("AB4567");
        game.Tap("Redeem");

        // The toast is awaited until it has text, because it could be visible before its text is
        // set.
        game.AdvanceUntil(() => game.Shows("ErrorToast") && game.TextIn("ErrorToast").Length > 0, mostSeconds: 60);
        Assert.Equal(LocalizationUtils.GetLocalizedString($"ALERT/{toast}"), game.TextIn("ErrorToast"));
    }

    /// <summary>
    /// The last six characters of the id are the first candidate for a code, and here they are
    /// taken. The account must get another six hexadecimal digits, recognise them as its own when
    /// redeeming, and be found by them.
    /// </summary>
    [Fact]
    public void An_account_without_a_user_name_gets_the_first_free_code_and_cannot_redeem_it()
    {
        HeadlessGame game = Install();
        // The arguments are evaluated from left to right: Id still belongs to the first game when
        // the key is built, and the install after it creates the second account that occupies the
        // code.
        Service.Store.Set("accounts.keys", $"generic Invite {Id[^6..]}", Install().App.Store.Encrypted.GetString("PlayFabID"));
        game.Frame();
        Prefs.PlayFabInviteCode = "";
        Service.Fail("GetAccountInfo");

        string code = Ask<string>(game, PlayFabController.RefreshActiveInviteCode);

        Assert.Matches("^[0-9A-F]{6}$", code);
        Assert.NotEqual(Id[^6..], code);
        // The locally kept code is emptied again, so the refusal of one's own code cannot rest on
        // it.
        Prefs.PlayFabInviteCode = "";
        Assert.Equal(
            PlayFabErrorCode.InvalidBuyerInfo,
            Ask<PlayFabErrorCode>(game, answer => PlayFabController.RedeemReferralCode(code, null, answer)));
        Assert.Equal(Id, Ask<FriendInfo>(game, answer => FriendController.GetFriendInfoByInviteCode(code, answer, null)).PlayFabId);
    }

    [Fact]
    public void The_invitation_closes_with_its_share()
    {
        HeadlessGame game = Install();
        game.TapThrough("OpenProfile", "Profile/Invite", "InviteFriends/Share", "ShareSheet/Close");
        game.Advance(1);

        Assert.Equal((false, true), (game.Shows("InviteFriends"), game.CanTap("Profile/Save")));
        Assert.Single(game.Events, sent => sent.Name == "invite_shared");
    }

    /// <summary>
    /// Two other accounts ask for friendship; one is declined from its row and the other accepted
    /// in the profile panel, then removed. Both the local lists and the accounts in Service.Book
    /// have to follow each step.
    /// </summary>
    [Fact]
    public void Requests_become_friendships_and_each_caller_gets_an_answer_of_its_own()
    {
        HeadlessGame game = Install();
        string me = Id;
        string[] askers = [.. Enumerable.Range(0, 2).Select(_ =>
        {
            HeadlessGame other = Install();
            List<string> heard = [];
            // Both requests are under way together. "lost" and "found" would show that an answer
            // went to the wrong callback or had the wrong result.
            FriendController.SendFriendRequest(me, () => heard.Add("sent"), _ => heard.Add("lost"));
            FriendController.SendFriendRequest("NOBODY", () => heard.Add("found"), _ => heard.Add("refused"));
            other.Frame(5);
            Assert.Equal(["sent", "refused"], heard);
            return Id;
        })];
        FriendController friends = game.Get<FriendController>();
        Assert.Empty(Ask<IReadOnlyList<FriendInfo>>(game, answer => friends.GetFriendsList(answer)));
        // This call takes no callback and is at once followed by one that does. The second caller
        // must still get an answer while the first request is running.
        friends.GetAllPendingRequests();
        var pending = Ask<IReadOnlyList<FriendInfo>>(game, answer => friends.GetAllPendingRequests(answer));
        Assert.Equal(askers, pending.Select(asker => asker.PlayFabId));

        List<FriendInfo> dropped = [];
        foreach ((int index, FriendInfo asker) in pending.Index())
        {
            var row = game.Find("Home").AddChild($"Row{index}").At(Anchor.Centre, 0, index * 160).Add<FriendProfileButton>();
            // The copy changes the name alone. The account id stays, and the later accept and
            // decline act on it.
            row.SetUp(asker with { DisplayName = "Shirin" });
            row.SetupForFriendRequest();
            row.OnButtonDestroyed += dropped.Add;
        }

        game.TapThrough("Row1/Decline");
        game.Advance(0.5);
        game.SavePicture("account/rows");
        // The row that was declined reports its own account, and the stored list keeps exactly the
        // other asker.
        Assert.Equal((askers[1], askers[0]), (Assert.Single(dropped).PlayFabId, Service.Book.GetData(me, "PendingFriendRequests")));
        game.TapThrough("Row0/OpenProfile", "FriendProfilePanel/Accept");
        game.Advance(0.5);
        Assert.Equal((true, false), (friends.IsFriend(askers[0]), friends.IsPendingRequest(askers[0])));
        // Accepting works on both sides: the asker's account lists this player as a friend too,
        // and removing must empty that list again.
        Assert.Equal([me], Service.Book.Find(askers[0])!.Friends);

        game.TapThrough("FriendProfilePanel/Remove", "FriendProfilePanel/Invite");
        game.WaitFor("FriendProfilePanel/Sent");
        Assert.Empty(Service.Book.Find(askers[0])!.Friends);
    }
}
