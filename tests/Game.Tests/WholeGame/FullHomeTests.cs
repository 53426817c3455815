/*
 * Starts a game at level 40 with the home screen's parts present, then resizes one running window
 * through three shapes in each language. After every resize it compares the parts' rectangles with
 * one another and with the window, and looks for overflowing texts.
 */
using Quorvanta.Game.Tests.LiveOps;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.WholeGame;

public sealed class FullHomeTests
{
    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    [InlineData("Arabic")]
    [InlineData("Turkish")]
    public void With_profile_challenge_offers_and_banner_nothing_overlaps_or_leaves_the_window(string language)
    {
        using TestMachine machine = HomeRig.AtLevel(40, language: language);
        using var game = HeadlessGame.Start(machine);
        game.WaitFor("AdBanner");
        string[] parts =
        [
            "OpenProfile", "OpenSettings", "Home/Coins", "Logo/Name", "free_coin/Open", "remove_ads/Open", "bundle_season/Open",
            "Home/Play", "Home/Challenge", "Home/Tabs", "AdBanner",
        ];
        foreach ((int width, int height) in ((int, int)[])[(450, 1000), (1138, 640), (240, 320)])
        {
            game.Resize(width, height);
            // Rectangles are read only after these frames, so that the layout can follow the new
            // size.
            game.Advance(1.5);
            game.SavePicture($"month/home-{language}-{width}");

            // The ordinal comparison takes each pair once and no part with itself: 11 parts give
            // 55 pairs.
            Assert.Empty(
                from one in parts
                from other in parts
                where string.CompareOrdinal(one, other) < 0 && game.Find(one).WorldRect.IntersectsWith(game.Find(other).WorldRect)
                select $"{one} meets {other} at {width}");
            var window = game.App.Stage.Window.WorldRect;
            // One unit of slack on every side keeps rounding at the edge from counting as leaving
            // the window.
            window.Inflate(1, 1);
            Assert.DoesNotContain(parts, part => !window.Contains(game.Find(part).WorldRect));
            Assert.DoesNotContain(game.Find("Home").FindInChildren<Text>(), text => text.IsActiveAndEnabled && text.Overflows);
        }
    }
}
