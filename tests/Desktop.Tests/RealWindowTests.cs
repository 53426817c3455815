using Quorvanta.Engine.Storage;
using Quorvanta.Game.Play;
using Quorvanta.Headless;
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
            game.WaitForPicture(
                "scenery beside the stage", picture => picture.Width == wide.Width && IsPainted(picture, new SKRectI(900, 0, 1200, 700)));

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
    public void A_level_swiped_with_a_real_pointer_is_seen_heard_and_saved()
    {
        using var display = new VirtualDisplay();
        string sound = Path.Combine(_folder, "sound.raw");
        (List<(SKPoint[] Way, SKPoint Cell)> rows, SKPoint continueButton) = RehearseFirstLevel();
        OnStoredData(MakeNewPlayer);

        using (var game = new RealGame(display, _folder, soundFile: sound))
        {
            game.WaitForOutput("[WordGrid]");
            foreach ((SKPoint[] way, SKPoint cell) in rows)
            {
                game.WaitForPicture("a cell of clay", picture => Lightness(picture, cell) > 85);
                game.Swipe(way);
                if (cell != rows[^1].Cell)
                    game.WaitForPicture("a glazed cell", picture => Lightness(picture, cell) < 55);
            }

            game.WaitForPicture("the ending",
                picture => picture.GetPixel((int)continueButton.X, (int)continueButton.Y) is { Red: 255, Green: > 160, Blue: < 100 });
            Assert.Equal(0, game.Terminate());
        }

        Assert.Contains(File.ReadAllBytes(sound), sample => sample != 0);
        OnStoredData(() => Assert.Equal(1, Prefs.GetMainLevel("Persian")));
    }

    [Fact]
    public void Without_a_display_the_game_says_so_and_fails()
    {
        using var game = new RealGame(display: null, _folder);

        Assert.Equal(1, game.WaitForExit());
        Assert.StartsWith("Quorvanta needs a display", game.Output.Trim(), StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("game.lock", "cannot use its data folder")]
    [InlineData(SqliteMedium.FileName, "could not start")]
    public void A_start_that_fails_says_so_in_a_box_until_that_is_closed(string blockedFile, string sentence)
    {
        using var display = new VirtualDisplay();
        Directory.CreateDirectory(Path.Combine(_folder, blockedFile));
        using var game = new RealGame(display, _folder);
        game.WaitForOutput(sentence);

        // The box stands in the upper half, where the game's window stood too. Without a window manager it gets no keys.
        game.WaitUntil("the box", () => Bottom() is > 0 and < 900);
        for (int clicks = 0; Bottom() is > 0 and int bottom && clicks < 100; clicks++)
            display.Do($"mousemove 800 {bottom - 30} sleep 0.1 click 1 sleep 0.1");

        Assert.Equal(1, game.WaitForExit());

        int Bottom()
        {
            using SKBitmap middle = display.Picture(SKRectI.Create(800, 0, 1, 1200));
            return Array.FindLastIndex(middle.Pixels, pixel => pixel != SKColors.Black);
        }
    }

    /// <summary>Without music, so that whatever is heard is an answer to the pointer. The game then opens on the first level.</summary>
    private static void MakeNewPlayer() => (Prefs.FirstAskLanguage, Prefs.IsMusicOn) = (true, false);

    /// <summary>Finds out in the headless player where things stand in a window of the same size.</summary>
    private static (List<(SKPoint[] Way, SKPoint Cell)> Rows, SKPoint ContinueButton) RehearseFirstLevel()
    {
        using var machine = new TestMachine { Prepare = _ => MakeNewPlayer() };
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        List<(SKPoint[], SKPoint)> rows = [.. game.Get<GameplaySession>().WordRegion!.Lines.Select(row =>
            (Array.ConvertAll(game.WayOf(row.Answer), InWindow), BesideText(row.Cells[0].Object)))];
        game.FinishLevel();
        return (rows, BesideText(game.Find("Win/Next")));

        SKPoint InWindow(Vector2 world) => game.App.Stage.ToPixels(world);
        SKPoint BesideText(SceneObject face) => InWindow(face.ToWorld(new Vector2(face.Width * 0.45f, 0)));
    }

    private static float Lightness(SKBitmap picture, SKPoint point)
    {
        picture.GetPixel((int)point.X, (int)point.Y).ToHsl(out _, out _, out float lightness);
        return lightness;
    }

    private void OnStoredData(Action use)
    {
        using var machine = new TestMachine { Medium = new SqliteMedium(_folder, Assert.Fail) };
        using var game = HeadlessGame.StartEmpty(machine);
        use();
        game.Quit();
    }

    /// <summary>A drawn scene has hundreds of colours; an empty window or a bare sky has not.</summary>
    private static bool IsPainted(SKBitmap picture, SKRectI area) =>
        (from x in Enumerable.Range(0, area.Width / 5) from y in Enumerable.Range(0, area.Height / 5)
            select picture.GetPixel(area.Left + x * 5, area.Top + y * 5))
        .Distinct().Count() > 500;
}
