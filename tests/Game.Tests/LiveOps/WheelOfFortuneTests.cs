/*
 * Runs the wheel of fortune in a headless game and checks what it pays, when, and how often. Each
 * test first calls Spin, which builds the machine, starts the game, opens the spinner and turns
 * the wheel by a fixed angle; the test then advances the game, taps or leaves, and compares coins
 * and reports. At level 7 the prize is paid as the wheel stops, while at level 22 it waits for the
 * answer to a doubling offer.
 */
using Quorvanta.Game.LiveOps.Wheel;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.LiveOps;

public sealed class WheelOfFortuneTests : IDisposable
{
    /// <summary>
    /// Must equal the balance that HomeRig.AtLevel starts with, because Gained subtracts it from
    /// Prefs.Coins.
    /// </summary>
    private const int FirstCoins = 290;
    private const int LevelWithVideos = 22;

    /// <summary>
    /// Set by Spin, so a test has to call that first. xUnit makes a new instance for each case and
    /// disposes it afterwards.
    /// </summary>
    private HeadlessGame _game = null!;

    private static int Gained => Prefs.Coins - FirstCoins;

    public void Dispose()
    {
        _game.Dispose();
        _game.Machine.Dispose();
    }

    /// <summary>
    /// The seconds are 4 plus one per 1000 degrees, so 2500 gives 6.5. Full turns do not affect the
    /// prize: 2000 is five turns and 200 degrees.
    /// </summary>
    [Theory]
    [InlineData(2000, 6, 50, 227, "English")]
    [InlineData(2500, 6.5, 125, 347, "Persian")]
    [InlineData(3000, 7, 35, 41, "Persian")]
    [InlineData(4000, 8, 25, 41, "English")]
    public void The_wheel_pays_what_stands_under_its_pointer(float degrees, double seconds, int coins, float hue, string language)
    {
        Spin(level: 7, degrees, language);
        _game.Press(Key.Escape);
        // These two steps enclose the stop: nothing is paid 0.1 seconds before it, despite Escape,
        // and the whole prize 0.05 seconds after it.
        _game.Advance(seconds - 0.1);
        Assert.Equal((0, false), (Gained, _game.Shows("Spinner/Spin")));
        _game.Advance(0.15);
        Assert.Equal(coins, Gained);

        // The sector's colour, just below the pointer: lapis, red, cream, gold.
        using SKBitmap picture = _game.Picture();
        Vector2 spot = _game.App.Stage.ToPixels(_game.Find("Spinner/Disc").ToWorld(new Vector2(0, -268)));
        picture.GetPixel((int)spot.X, (int)spot.Y).ToHsl(out float shownHue, out _, out float lightness);
        Assert.InRange(shownHue, hue - 8, hue + 8);
        // Cream and gold share hue 41, so lightness has to tell the 35 sector from the 25 one.
        Assert.Equal(coins == 35, lightness > 80);
        Assert.Equal(16, _game.FindAll("lamp-on").Count());
        Assert.InRange(_game.App.Audio.Played.Count(sound => sound.Name == "Tick"), 20, 12 * (seconds - 1));
        _game.SavePicture($"liveops/wheel-{language}-{coins}");

        _game.Advance(2);
        Assert.Equal((coins, false, true), (Gained, _game.Shows("Spinner"), _game.Shows("Home/Play")));
        Assert.Equal([$"normal {coins}"], _game.Reported("spinner_claimed", "claim_mode", "reward_amount"));
    }

    /// <summary>
    /// A turn of 2000 degrees stops at 6 seconds, so 3 leaves during the spin, 6.3 between the stop
    /// and the offer, and 9 with the offer open.
    /// </summary>
    [Theory]
    [InlineData("quit", 3)]
    [InlineData("quit", 9)]
    [InlineData("kill", 3)]
    [InlineData("kill", 9)]
    [InlineData("map", 3)]
    [InlineData("map", 6.3)]
    [InlineData("map", 9)]
    [InlineData("pushed aside", 3)]
    [InlineData("pushed aside", 9)]
    public void However_the_wheel_or_its_offer_goes_away_the_prize_is_paid_once(string how, double afterSeconds)
    {
        Spin(LevelWithVideos, degrees: 2000);
        _game.Advance(afterSeconds);
        Assert.Equal((0, afterSeconds > 8), (Gained, _game.Shows("DoubleReward")));

        IUiManager ui = _game.Get<IUiManager>();
        if (how == "quit")
            _game.Quit();
        else if (how == "kill")
            _game.Restart(kill: true);
        else
            _game.Await(how == "map" ? ui.ShowMain(ViewNames.Chapter) : ui.ShowPanel(ViewNames.Settings, ShowOrder.STACK));
        Assert.Equal(50, Gained);

        if (how == "pushed aside")
        {
            _game.Advance(1);
            _game.Press(Key.Escape);
            Assert.Equal("", _game.Prompt());
        }

        // A second payment after the restart would show as 100.
        _game.Restart();
        _game.Advance(1);
        Assert.Equal(50, Gained);
    }

    [Fact]
    public void A_video_doubles_the_prize_only_when_watched_to_its_end()
    {
        Spin(LevelWithVideos, degrees: 2000);
        _game.Advance(8);
        _game.Press(Key.Escape);
        _game.SavePicture("liveops/double");
        // Both positions are read before the first tap, so the later taps hit the same spots
        // whatever that tap does to the buttons.
        Vector2 watch = _game.Find("Watch").WorldCentre, claim = _game.Find("Claim").WorldCentre;
        Array.ForEach([watch, watch, claim], _game.TapAt);
        Assert.Single(_game.ScriptedAds.Ads);
        // Closing the ad early pays nothing and keeps the offer open, so Watch can be tapped again
        // for 2 × 50.
        _game.CloseAd();
        _game.Advance(1);
        Assert.Equal(0, Gained);

        _game.Tap("Watch");
        _game.WatchAd();
        Assert.Equal(("", 100), (_game.Prompt(), Gained));
        Assert.Equal(["double_ad 100"], _game.Reported("spinner_claimed", "claim_mode", "reward_amount"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_offer_outlasts_a_real_ad_or_a_clip(bool isSoldOut)
    {
        Spin(LevelWithVideos, degrees: 2500, ads: machine =>
            machine.Settings.With("Ads.TapsellPlus.SoldOut", $"{isSoldOut}").With("Ads.Adivery.SoldOut", $"{isSoldOut}"));
        _game.WaitForRewardedAd();
        _game.TapWhenReady("Watch");
        _game.WatchAd();
        Assert.Equal(("", 250, true), (_game.Prompt(), Gained, _game.Shows("Home/Play")));
    }

    [Fact]
    public void Without_a_video_the_plain_prize_is_still_there()
    {
        Spin(LevelWithVideos, degrees: 2000);
        _game.Advance(8);
        _game.Tap("Watch");
        _game.ScriptedAds.Ads[^1].Fail();
        _game.Advance(5);

        _game.Tap("Claim");
        Assert.Equal(("", 50), (_game.Prompt(), Gained));
    }

    [Fact]
    public void Nothing_is_not_offered_twice()
    {
        // The 200 degrees left after full turns fall on entry 4, so zeroing it empties this prize.
        // It has to happen before the spinner opens, which is when prepare runs.
        Spin(LevelWithVideos, degrees: 2000, prepare: () => RemoteConfigController.Instance.InGameCurrencies.WheelOfFortune[4] = 0);
        _game.Advance(8);
        Assert.Equal(("", 0), (_game.Prompt(), Gained));
    }

    [Fact]
    public void A_broken_offer_does_not_cost_the_prize()
    {
        Spin(LevelWithVideos, degrees: 2000);
        _game.ExpectsFailures = true;
        _game.App.Assets.BeforeLoad = key => key == "Views/DoubleReward" ? throw new IOException("Broken") : Task.CompletedTask;
        _game.Advance(8);
        Assert.Equal(("", 50), (_game.Prompt(), Gained));
    }

    private void Spin(
        int level, float degrees, string language = "English", Action<TestMachine>? ads = null, Action? prepare = null)
    {
        TestMachine machine = HomeRig.AtLevel(level, language: language);
        if (ads is null)
            machine.ScriptAds();
        else
            ads(machine);
        _game = HeadlessGame.Start(machine);
        prepare?.Invoke();
        _game.Open(tester => tester.ShowSpinner());
        Spinner wheel = _game.Find("Spinner").Get<Spinner>();
        wheel.Spin(new WheelTurn(degrees));
        // This turn would stop 45 degrees further on. The expected prizes belong to the first
        // angle, so a call during a spin must change nothing.
        wheel.Spin(new WheelTurn(degrees + 45));
    }
}
