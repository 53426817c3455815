/*
 * Plays a rewarded ad in the real game with clicks at points found beforehand. Rehearse runs a
 * headless game with the same prepared player and notes where the buttons are and what colour is
 * seen there. The test then stores that player in the folder, waits for those colours in the real
 * game and taps, and reads the coins back after the game has ended.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

public sealed class RealAdTests(ITestOutputHelper output) : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void An_ad_watched_with_real_clicks_pays_its_coins()
    {
        using var display = new VirtualDisplay();
        (Spot video, Spot earned, SKPoint close) = Rehearse();
        int coins = 0;
        Rehearsal.OnStoredData(_folder, () =>
        {
            GivePast();
            coins = Prefs.Coins;
        });

        using (var game = new RealGame(display, _folder))
        {
            game.WaitForOutput("[WordGrid]");
            game.WaitUntil("the video button", () => game.Shows(video));
            output.WriteLine($"Peak memory before the ad: {game.PeakMegabytes} MB");
            game.Tap(video.Point);
            game.WaitUntil("the full ring", () => game.Shows(earned));
            game.Tap(close);
            // The video button is visible again once the ad has closed, so this also proves that
            // the tap on Close worked.
            game.WaitUntil("the level", () => game.Shows(video));
            output.WriteLine($"Peak memory after the ad: {game.PeakMegabytes} MB");
            Assert.Equal(0, game.Terminate());
        }

        // Exactly 25 coins and one ad: a reward paid twice would fail as well. The store is read
        // after Terminate, so this is what was saved.
        Rehearsal.OnStoredData(_folder, () => Assert.Equal((coins + 25, 1), (Prefs.Coins, Prefs.RewardedAdWatched)));
    }

    /// <summary>The game opens on level 30. Without a banner all stands in the same place, however soon the networks are up.</summary>
    private static void GivePast()
    {
        Rehearsal.MakeNewPlayer();
        Prefs.Language = Prefs.CurrentLanguage = "Persian";
        Prefs.UnlockedLevel = Prefs.LastPlayedLevel = 29;
        AdsPlayerPrefs.IsAdsRemoved = true;
        Array.ForEach(Enum.GetNames<Phase>(), Prefs.SetSeenTutorial);
    }

    private static (Spot Video, Spot Earned, SKPoint Close) Rehearse()
    {
        using var machine = new TestMachine { Prepare = _ => GivePast() };
        using var game = HeadlessGame.Start(machine);
        // Taken before the tap, while the ad does not cover the button.
        Spot video = Note("Button-SpecialReward", new Vector2(0, -0.3f));
        game.Tap("Button-SpecialReward");
        // Tuple parts are evaluated from left to right, so Note has waited for the full ring
        // before the Close button is looked up.
        return (video, Note("Ad/Earned", new Vector2(0, -0.35f)), game.App.Stage.ToPixels(game.Find("Ad/Close").WorldCentre));

        Spot Note(string what, Vector2 offsetInShares)
        {
            game.WaitFor(what);
            // Lets movement come to rest, or the point and its colour would not match the real
            // game's later.
            game.Advance(2.5);
            using SKBitmap picture = game.Picture();
            // The offset is a share of the object's own size: -0.3 on one 100 high is 30 from its
            // centre.
            SKPoint point = game.App.Stage.ToPixels(game.Find(what).ToWorld(game.Find(what).Size * offsetInShares));
            return new Spot(point, picture.GetPixel((int)point.X, (int)point.Y));
        }
    }
}
