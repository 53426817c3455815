/*
 * Plays the popup that gives coins for following, watching a video or inviting, by tapping its
 * buttons and reading its labels. Each test gets its own game at home, with 290 coins and
 * levelNumber 30, and mostly goes through Open, which clears the screen before it shows the popup.
 * VisitTheBrowser takes the focus away and gives it back, which is the moment a pending follow is
 * paid. Config changes are made before Open, so that the popup is built from them.
 */
using Quorvanta.Headless;
using static Quorvanta.Game.Tests.Shop.ShopRig;

namespace Quorvanta.Game.Tests.Shop;

public sealed class FreeCoinTests : IDisposable
{
    private readonly HeadlessGame _game = AtHome(levelNumber: 30);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Following_pays_once_when_the_player_is_back_and_is_not_lost_by_closing_the_popup()
    {
        Open();
        // While the platform takes no links, a tap followed by a visit must pay nothing.
        _game.Machine.Platform.TakesLinks = false;
        _game.Tap(Say("POPUP/FREECOINS/BUTTON/INSTAGRAM", 25));
        VisitTheBrowser();
        Assert.Equal(290, Prefs.Coins);

        _game.Machine.Platform.TakesLinks = true;
        _game.Tap("FreeCoin/Follow");
        _game.Advance(0.5);
        _game.SavePicture("shop/follow-pending");
        // The kill falls between the tap and the return. After it the player taps again, and of
        // the two visits that follow just one may pay: 290 + 25 = 315.
        _game.Restart(kill: true);
        _game.Advance(1);
        Open();
        _game.Tap("FreeCoin/Follow");
        Assert.Equal(290, Prefs.Coins);
        VisitTheBrowser();
        VisitTheBrowser();
        Assert.Equal(315, Prefs.Coins);

        Open();
        Assert.False(_game.Shows("FreeCoin/Follow"));
    }

    [Theory]
    [InlineData(false, "https://quorvanta.example/community")]
    [InlineData(true, " ")]
    public void There_is_nothing_to_follow_without_an_enabled_address(bool isEnabled, string url)
    {
        Config.Dialogs.Setting!.InstagramBtn = new SettingButtonConfig { Enable = isEnabled, Url = url };
        Open();

        Assert.Equal((false, true), (_game.Shows("FreeCoin/Follow"), _game.Shows(Say("POPUP/FREECOINS/BUTTON/INVITE", 300))));
    }

    /// <summary>
    /// Each row breaks one condition: 31 lies above levelNumber 30, the cap is 0, or the reward is
    /// 0.
    /// </summary>
    [Theory]
    [InlineData(31, 10, 25)]
    [InlineData(22, 0, 25)]
    [InlineData(22, 10, 0)]
    public void A_video_that_would_be_refused_or_pay_nothing_is_not_offered(int firstLevel, int cap, int coins)
    {
        AdsConfig ads = Config.AdsConfig;
        (ads.LevelToShowRewardedVideo, ads.DailyInGameRvCap, ads.InGameRvCoin) = (firstLevel, cap, coins);
        Open();
        _game.SavePicture("shop/free-coins-without-video");

        Assert.Equal((false, true), (_game.Shows("FreeCoin/Video"), _game.Shows("FreeCoin/Invite")));
    }

    [Fact]
    public void The_video_pays_what_it_promises_survives_a_failure_and_obeys_the_cap_without_counting()
    {
        Config.AdsConfig.InGameRvCoin = 40;
        Open();
        _game.Tap(Say("POPUP/FREECOINS/BUTTON/WATCHAD", 40));
        Assert.True(_game.Shows("FreeCoin/Loading"));
        _game.WatchAd();
        _game.Advance(1);
        // The video pays 290 + 40 = 330 and leaves the daily counter at 0.
        Assert.Equal((330, 0), (Prefs.Coins, Prefs.InGameRewardVideoShown));

        _game.Tap("FreeCoin/Video");
        _game.ScriptedAds.Ads[^1].Fail();
        _game.WaitFor(Say("ALERT/VIDEO/UNAVAILABLE"));
        // The failure's toast must be gone first, or the check of the cap's toast could read the
        // old one.
        _game.AdvanceUntil(() => !_game.Shows("ErrorToast") && _game.CanTap(Say("POPUP/FREECOINS/BUTTON/WATCHAD", 40)));
        _game.Advance(1);

        // The cap is reached while the popup is open, so the button is still there and the refusal
        // has to come as a toast.
        Prefs.InGameRewardVideoShown = Config.AdsConfig.DailyInGameRvCap;
        _game.Tap("FreeCoin/Video");
        _game.Advance(1);
        Assert.Contains(Say("ALERT/VIDEO/LIMITATION", Config.AdsConfig.DailyInGameRvCap), _game.TextIn("ErrorToast"));
        Assert.Equal((330, false), (Prefs.Coins, _game.Shows("FreeCoin/Loading")));

        _game.Tap("FreeCoin/Invite");
        _game.WaitFor("InviteFriends");
    }

    [Fact]
    public void The_rest_of_a_double_click_on_its_home_button_starts_nothing()
    {
        _game.Tap("free_coin/Open");
        _game.Advance(0.3);
        // TapAt aims at a position, as the second half of a double click would, 0.3 seconds after
        // the popup was opened.
        _game.TapAt(_game.Find("FreeCoin/Video").WorldCentre);

        Assert.Empty(_game.ScriptedAds.Ads);
    }

    private void Open()
    {
        _game.Get<IUiManager>().HideAllViews();
        _game.Await(_game.Get<IUiManager>().ShowPanel(ViewNames.FreeCoin, ShowOrder.OVERRIDE_CURRENT));
        // Waits longer than the 0.3 seconds at which a tap is still expected to be ignored.
        _game.Advance(0.6);
    }

    private void VisitTheBrowser()
    {
        _game.SetFocus(false);
        _game.Advance(1);
        _game.SetFocus(true);
    }
}
