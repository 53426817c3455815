/*
 * Follows Google sign-in and sign-out through the login panel while the scripted network answers,
 * delays or refuses. Each test prepares a machine at level 3, starts a headless game on it and
 * works through the panels. Network changes made during a game take effect once the connectivity
 * service has noticed them, so the tests wait for its status before they tap. Results are read
 * from the toasts, the prompt on top and the linked state of the account.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Options;

public sealed class SignInPanelTests
{
    [Theory]
    [InlineData("probe.example")]
    [InlineData("international.probe.example")]
    public void Where_Google_is_out_of_reach_the_login_panel_says_so_and_stays(string refusedHosts)
    {
        using TestMachine machine = HomeRig.AtLevel(3);
        machine.Network.Refuse(refusedHosts);
        using var game = HeadlessGame.Start(machine);
        OpenLogin(game);

        game.TapWhenReady("LoginPanel/Google");
        // Checked before any time passes: the refusal must not begin with a waiting section.
        Assert.False(game.Shows("Section-Waiting"));
        game.Advance(1);

        // The button has to be tappable again, so that the player can retry without leaving the
        // panel.
        Assert.True(game.Toasts(Alert.UnavailableNetworkAlert) && game.CanTap("LoginPanel/Google"));
        Assert.Empty(machine.Platform.OpenedUrls);
    }

    [Fact]
    public void A_player_signs_in_before_it_is_known_whether_there_is_a_network()
    {
        using TestMachine machine = HomeRig.AtLevel(3);
        machine.Network.Delay(".probe.", seconds: 2.9);
        using var game = HeadlessGame.Start(machine);
        OpenLogin(game);
        game.TapWhenReady("LoginPanel/Google");
        // Guards the premise of the test: had the first check already finished, the browser
        // opening would prove nothing about signing in early.
        Assert.False(game.Get<IInternetConnectivityService>().FirstChecked);
        game.WaitForBrowser();
    }

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void A_player_signs_in_from_the_settings_and_out_again(string language)
    {
        using TestMachine machine = HomeRig.AtLevel(3, language: language);
        using var game = HeadlessGame.Start(machine);
        OpenLogin(game);
        game.TapWhenReady("LoginPanel/Google");
        game.Advance(0.5);
        game.SavePicture($"liveops/login-waiting-{language}");
        game.ChooseInBrowser(game.WaitForBrowser(), "Rose");
        game.AdvanceUntil(() => game.Toasts(Alert.AccountSaveSuccessfulAlert), realTime: true);
        // Gives the toast and the login panel time to go, so that Settings is the prompt on top
        // again.
        game.Advance(4);
        Assert.Equal(("Settings", true), (game.Prompt(), PlayFabController.IsGoogleOidcAccountLinked));
        game.SavePicture($"liveops/settings-linked-{language}");

        game.Tap("SaveGame");
        game.Advance(1);
        game.SavePicture($"liveops/login-linked-{language}");
        // With an account linked, the same button asks about signing out instead of opening the
        // browser.
        game.Tap("LoginPanel/Google");
        game.Advance(1);
        // The question stands alone: the cards of both panels beneath it are hidden while it is
        // open.
        Assert.Equal((true, false), (game.Shows("AccountSignOutPanel/Card"), game.Shows("LoginPanel/Card") || game.Shows("Settings/Card")));

        // With a toast as the current panel, it is still the question that closes.
        game.Await(game.Get<IUiManager>().ShowAlertToast("News"));
        game.Tap("AccountSignOutPanel/Cancel");
        Assert.Equal((false, true), (game.Shows("AccountSignOutPanel"), PlayFabController.IsGoogleOidcAccountLinked));

        // Google goes out of reach while the question is open.
        game.Tap("LoginPanel/Google");
        machine.Network.Refuse("international.probe.example");
        // Signing out is tapped only after the service reports the loss, otherwise the tap could
        // still be judged by the old status.
        game.AdvanceUntil(() => game.Get<IInternetConnectivityService>().NetworkStatus == NetworkStatus.DomesticOnly);
        game.Tap("AccountSignOutPanel/SignOut");
        game.Advance(2);
        // A refused sign-out leaves the account linked, so the player can try again.
        Assert.True(game.Toasts(Alert.UnavailableNetworkAlert) && PlayFabController.IsGoogleOidcAccountLinked);
        machine.Network.ClearScripts();
        // The service must have found full access again before the second attempt, or it would be
        // refused like the first.
        game.AdvanceUntil(() => game.Get<IInternetConnectivityService>().NetworkStatus == NetworkStatus.FullAccess);

        game.Tap("LoginPanel/Google");
        game.TapWhenReady("AccountSignOutPanel/SignOut");
        game.AdvanceUntil(() => game.Toasts(Alert.AccountSignedOutAlert));
        game.Advance(4);
        Assert.Equal(("Settings", false), (game.Prompt(), PlayFabController.IsGoogleOidcAccountLinked));
    }

    [Fact]
    public void The_home_screen_does_not_invite_a_player_who_has_signed_in_already()
    {
        using TestMachine machine = HomeRig.AtLevel(3);
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        game.SignInWithGoogle("Rose");
        Prefs.UnlockedLevel = 24;
        Prefs.ClaimedGift("garden_gift_1");
        PlayerPrefsUtility.SetDate("wheel_of_fortune", DateTime.MaxValue.Date);

        // Set before the restart so that the new run starts with optional prompts allowed.
        machine.ShowsOptionalPrompts = true;
        game.Restart();
        // The elements are evaluated from left to right: the prompt after the restart first, then
        // the one found on visiting Home. An invitation to sign in at either moment would break
        // the exact match.
        Assert.Equal(["RemoveAdsPopup", ""], [game.Prompt(), game.VisitHome()]);
    }

    /// <summary>
    /// Needs Home without an open panel, and lets three seconds of game time pass. It returns right
    /// after the last tap, so callers wait for the login panel themselves, for example with
    /// TapWhenReady.
    /// </summary>
    private static void OpenLogin(HeadlessGame game)
    {
        game.Advance(2);
        game.Tap("OpenSettings");
        game.Advance(1);
        game.Tap("SaveGame");
    }
}
