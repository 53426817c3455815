using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

public sealed class RealWindowTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void The_game_opens_follows_its_window_hears_a_second_start_and_comes_back_where_it_was()
    {
        using var display = new VirtualDisplay();
        var wide = SKRectI.Create(40, 60, 1200, 700);
        using (var game = new RealGame(display, _folder))
        {
            Assert.Equal(new SKSizeI(540, 960), game.Bounds.Size);
            game.WaitForPicture("the garden", picture => IsPainted(picture, SKRectI.Create(540, 960)));

            game.Place(wide);
            game.WaitForPicture("scenery beside the stage", picture => picture.Width == wide.Width && IsPainted(picture, new SKRectI(900, 0, 1200, 700)));

            using var second = new RealGame(display, _folder, ["one", "two words"]);
            Assert.Equal(0, second.WaitForExit());
            game.WaitForOutput("handed over 2 argument(s)");

            Assert.Equal(0, game.Terminate());
            Assert.DoesNotContain("Exception", game.Output, StringComparison.Ordinal);
        }

        using var again = new RealGame(display, _folder);
        Assert.Equal(wide, again.Bounds);
    }

    [Fact]
    public void A_real_click_is_answered_through_the_sound_device()
    {
        using var display = new VirtualDisplay();
        string sound = Path.Combine(_folder, "sound.raw");
        using var game = new RealGame(display, _folder, soundFile: sound);
        game.WaitForOutput("The first screen is shown");

        game.WaitUntil("a sound", () =>
        {
            game.Tap(new SKPoint(270, 665));
            return File.Exists(sound) && File.ReadAllBytes(sound).Any(sample => sample != 0);
        });
    }

    [Fact]
    public void Without_a_display_the_game_says_so_and_fails()
    {
        using var game = new RealGame(display: null, _folder);

        Assert.Equal(1, game.WaitForExit());
        Assert.StartsWith("Quorvanta needs a display", game.Output.Trim(), StringComparison.Ordinal);
    }

    /// <summary>A drawn scene has hundreds of colours; an empty window or a bare sky has not.</summary>
    private static bool IsPainted(SKBitmap picture, SKRectI area) =>
        (from x in Enumerable.Range(0, area.Width / 5) from y in Enumerable.Range(0, area.Height / 5) select picture.GetPixel(area.Left + x * 5, area.Top + y * 5))
        .Distinct().Count() > 500;
}
