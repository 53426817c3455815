/*
 * Tests which season the game picks for a date, how a special event overrides it, and how the
 * scenery draws the result. The event and the drawing are checked through the scenery object in
 * the window, by picture name and by the colour of single pixels. The date must be set, or the
 * configuration changed, before the theme is asked for or the garden shown.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Look;

public class SeasonTests
{
    [Fact]
    public void The_season_turns_on_the_same_days_in_common_and_leap_years()
    {
        using var game = HeadlessGame.StartEmpty();
        // 2028 is a leap year, so from March on its day numbers are one higher than in 2027. A
        // season found by day number would turn a day off in one of them.
        foreach (int year in new[] { 2027, 2028 })
        {
            foreach ((int month, int day, ThemeType before, ThemeType after) in new[]
            {
                (3, 20, ThemeType.Winter, ThemeType.Spring), (6, 20, ThemeType.Spring, ThemeType.Summer),
                (9, 23, ThemeType.Summer, ThemeType.Fall), (12, 21, ThemeType.Fall, ThemeType.Winter),
            })
            {
                // Noon on the day before, then exactly one day on, so both sides of the turn are
                // read at the same hour.
                game.Machine.Clock.SetUtcNow(new DateTimeOffset(year, month, day - 1, 12, 0, 0, TimeSpan.Zero));
                Assert.Equal(before, ThemeHandler.FindCorrectTheme());
                game.Machine.Clock.Advance(TimeSpan.FromDays(1));
                Assert.Equal(after, ThemeHandler.FindCorrectTheme());
            }
        }
    }

    /// <summary>
    /// The name must match in case: "winter" brings the summer garden, just as a switched-off event
    /// does.
    /// </summary>
    [Theory]
    [InlineData(true, "Winter", "bg-winter")]
    [InlineData(true, "winter", "bg-summer")]
    [InlineData(false, "Winter", "bg-summer")]
    public void A_special_event_forces_its_garden(bool isSpecialEvent, string season, string garden)
    {
        using var game = HeadlessGame.StartEmpty();
        // The configuration has to exist before its event can be set, and the event must be set
        // before Show picks a garden.
        RemoteConfigController.Instance.EnsureInitialized();
        ThemeConfig config = RemoteConfigController.Instance.ThemeConfig;
        (config.IsSpecialEvent, config.SpecialEvent) = (isSpecialEvent, season);

        Scenery.Show(Garden.Home);
        game.Advance(0.5);

        Assert.Equal(garden, SceneryOf(game).ShownPicture);
    }

    [Fact]
    public void The_sky_comes_first_and_the_last_garden_asked_for_fills_any_window()
    {
        using var game = HeadlessGame.StartEmpty();
        SeasonTokens summer = Tokens.Of(ThemeType.Summer);
        Scenery.Show(Garden.Home);
        // No time has passed since Show, so even the low row where lawn is expected later still
        // has the sky colour.
        Assert.Equal(summer.SkyTop, PixelAt(game, 0, 959));

        // Asked for right after the home garden, without a pause, so the later request must win.
        Scenery.Show(Garden.Play);
        foreach ((int width, int height) in new[] { (540, 960), (1500, 400), (300, 1200), (1200, 2200) })
        {
            game.Resize(width, height);
            game.Advance(0.7);
            Assert.Equal(summer.PlayPicture, SceneryOf(game).ShownPicture);
            // Green hues in both bottom corners and blue at the top show that the picture reaches
            // the edges, in very wide and very tall windows alike.
            Assert.All([PixelAt(game, 0, height - 1), PixelAt(game, width - 1, height - 1)], lawn => Assert.InRange(lawn.Hue, 70, 160));
            Assert.InRange(PixelAt(game, 0, 0).Hue, 170, 200);
        }
    }

    /// <summary>
    /// Single also fails if a second scenery has been left in the window.
    /// </summary>
    private static Scenery SceneryOf(HeadlessGame game) => game.App.Stage.Window.FindInChildren<Scenery>().Single();

    private static SKColor PixelAt(HeadlessGame game, int x, int y)
    {
        using SKBitmap picture = game.Picture();
        return picture.GetPixel(x, y);
    }
}
