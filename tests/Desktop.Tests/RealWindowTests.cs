using Quorvanta.Engine.Storage;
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
        var rehearsal = new Rehearsal();
        Rehearsal.OnStoredData(_folder, Rehearsal.MakeNewPlayer);

        using (var game = new RealGame(display, _folder, soundFile: sound))
        {
            rehearsal.WinFirstLevel(game);
            Assert.Equal(0, game.Terminate());
        }

        Assert.Contains(File.ReadAllBytes(sound), sample => sample != 0);
        Rehearsal.OnStoredData(_folder, () => Assert.Equal(1, Prefs.GetMainLevel("Persian")));
    }

    [Fact]
    public void Under_a_window_manager_the_shortest_click_counts_once()
    {
        using var display = new VirtualDisplay();
        display.StartWindowManager();
        using var machine = new TestMachine { Prepare = _ => GivePast() };
        using var headless = HeadlessGame.Start(machine);
        var player = new Choreography(headless);
        player.Click("OpenSettings");
        player.Click("Settings/Sound");
        for (int clicks = 0; clicks < 12; clicks++)
            player.ClickBriefly("Settings/Sound");
        player.See("Settings/Sound");
        Rehearsal.OnStoredData(_folder, GivePast);

        using (var game = new RealGame(display, _folder, startsAt: machine.Clock.GetUtcNow()))
        {
            player.Perform(game);
            Assert.Equal(0, game.Terminate());
        }

        Rehearsal.OnStoredData(_folder, () => Assert.False(Prefs.IsSoundOn));

        static void GivePast()
        {
            Rehearsal.MakeNewPlayer();
            Prefs.Language = Prefs.CurrentLanguage = "Persian";
            Prefs.UnlockedLevel = 2; // Past the question about the language.
            Prefs.SetPlayedGame();
            Prefs.ClaimedGift("garden_gift_1");
        }
    }

    [Theory]
    [InlineData(null, "Quorvanta needs a display")]
    [InlineData("libXext.so.6", "Quorvanta needs the library libXext.so.6")]
    public void Without_a_display_or_its_library_the_game_says_so_and_fails(string? missingLibrary, string sentence)
    {
        using VirtualDisplay? display = missingLibrary is null ? null : new VirtualDisplay();
        using var game = new RealGame(display, _folder, missingLibrary: missingLibrary);

        Assert.Equal(1, game.WaitForExit());
        Assert.StartsWith(sentence, game.Output.Trim(), StringComparison.Ordinal);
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

    /// <summary>A drawn scene has hundreds of colours; an empty window or a bare sky has not.</summary>
    private static bool IsPainted(SKBitmap picture, SKRectI area) =>
        (from x in Enumerable.Range(0, area.Width / 5)
         from y in Enumerable.Range(0, area.Height / 5)
         select picture.GetPixel(area.Left + x * 5, area.Top + y * 5))
        .Distinct().Count() > 500;
}
