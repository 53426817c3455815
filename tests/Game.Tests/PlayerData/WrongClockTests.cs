/*
 * Checks that daily offers used up under a clock a year ahead are not locked for a year once the
 * clock is right, nor given again the same day. The test uses up the offers, sets the clock back,
 * and then moves on one day, calling Available at each stage. Available walks through the game and
 * lists what it finds, so it changes state as well as reading it.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Play.Hints;
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.PlayerData;

public sealed class WrongClockTests : IDisposable
{
    /// <summary>
    /// Must follow the order of the Note calls in Available, because the joined text is compared.
    /// </summary>
    private const string Everything = "wheel, house banner, free coins, coin videos, letters";

    private readonly TestMachine _machine = new TestMachine { ShowsOptionalPrompts = true }.ScriptAds();
    /// <summary>
    /// Set in the test, not in a constructor, because the clock and Prepare have to be in place
    /// before the game starts.
    /// </summary>
    private HeadlessGame _game = null!;

    private static CoinItemModel FreePack => ShopRig.Config.ShopConfig!.CoinItems!.Find(pack => pack.Id == ShopRig.FreePack)!;

    private static bool MayHaveLetters => Prefs.NumberOfRvHintsUsedToday < ShopRig.Config.RewardedHintConfig.NumberOfHintsPerDay;

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    [Fact]
    public void What_was_used_up_while_the_clock_was_a_year_ahead_is_there_again_tomorrow_and_no_sooner()
    {
        _machine.Clock.Ahead = TimeSpan.FromDays(365);
        _machine.Prepare = app =>
        {
            PlayScreen.GivePast(30);
            app.Assets.Register(
                FlowAssets.FlowsAddress, () => Array.FindAll(FlowAssets.ReadFlows(app.Assets), flow => flow.Id == "wheel_of_fortune"));
        };
        _game = HeadlessGame.Start(_machine);
        // This round itself uses up the wheel and the house banner; the steps below deal with the
        // other three.
        Assert.Equal(Everything, Available());

        FreePack.PurchaseLimit!.FreeToAdThreshold = 0;
        while (FreePack.IsActiveFreeItem())
            ShopRemoteConfigUtils.SetItemPurchased(FreePack.Uuid);
        Prefs.InGameRewardVideoShown = ShopRig.Config.AdsConfig.DailyInGameRvCap;
        while (MayHaveLetters)
            RewardAdHintHandler.CountRewardedHint();
        Assert.Equal("", Available());

        _machine.Clock.Ahead = TimeSpan.Zero;
        Assert.Equal("", Available());
        _machine.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(Everything, Available());
    }

    /// <summary>What the player finds on a round through the game.</summary>
    private string Available()
    {
        List<string> found = [];
        Note(_game.VisitHome() == ViewNames.Spinner, "wheel");
        _game.Get<IUiManager>().HideAllViews();
        // Losing and regaining focus plays a return to the game, which is when the house banner is
        // looked for.
        _game.SetFocus(false);
        _game.SetFocus(true);
        _game.Advance(1);
        Note(_game.Shows(ViewNames.FullBannerAd), "house banner");
        Note(FreePack.RemainingTimeToActive() == 0, "free coins");
        Note(_game.Get<AdManager>().CanShowInGameRewardVideo(), "coin videos");
        _game.Await(_game.Get<IUiManager>().ShowMain(ViewNames.Main));
        _game.Advance(3);
        Note(MayHaveLetters, "letters");
        return string.Join(", ", found);

        void Note(bool isThere, string what)
        {
            if (isThere)
                found.Add(what);
        }
    }
}
