using Quorvanta.Engine.Storage;
using Quorvanta.Game.Flow;
using Quorvanta.Game.Play;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>A point of the window, and the colour it has while a button stands there.</summary>
public sealed record Spot(SKPoint Point, SKColor Colour);

/// <summary>Finds out in the headless player where a newcomer's first things stand in a window of the same size.</summary>
public sealed class Rehearsal
{
    private readonly List<(SKPoint[] Way, SKPoint Cell)> _rows;

    public Rehearsal()
    {
        using var machine = new TestMachine { Prepare = _ => MakeNewPlayer() };
        machine.Platform.Notifications.CanShow = true;
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        _rows = [.. game.Get<GameplaySession>().WordRegion!.Lines.Select(row =>
            (Array.ConvertAll(game.WayOf(row.Answer), InWindow), BesideText(row.Cells[0].Object)))];
        game.FinishLevel();
        Continue = NoteAndTap("Win/Next");
        AllowNotifications = NoteAndTap("NotificationPermission/Yes");
        NoteAndTap("Home/Play");
        game.Advance(2);
        CellsOfSecondLevel = [.. game.Get<GameplaySession>().WordRegion!.Lines[0].Cells.Select(cell => Inside(cell.Object))];

        SKPoint InWindow(Vector2 world) => game.App.Stage.ToPixels(world);
        SKPoint BesideText(SceneObject face) => InWindow(face.ToWorld(new Vector2(face.Width * 0.45f, 0)));

        Spot NoteAndTap(string button)
        {
            game.WaitFor(button);
            game.Advance(2);
            using SKBitmap picture = game.Picture();
            SKPoint point = BesideText(game.Find(button));
            game.Tap(button);
            return new Spot(point, picture.GetPixel((int)point.X, (int)point.Y));
        }

        SKRectI Inside(SceneObject cell)
        {
            SKPoint middle = InWindow(cell.WorldCentre);
            float reach = cell.WorldRect.Width * game.App.Stage.PixelScale * 0.35f;
            return SKRectI.Round(new SKRect(middle.X - reach, middle.Y - reach, middle.X + reach, middle.Y + reach));
        }
    }

    /// <summary>On the first level's wheel.</summary>
    public SKPoint Letter => _rows[0].Way[0];

    public Spot Continue { get; }

    public Spot AllowNotifications { get; }

    /// <summary>Of its first row.</summary>
    public SKRectI[] CellsOfSecondLevel { get; }

    /// <summary>Without music, so that whatever is heard is an answer to the pointer. The game then opens on the first level.</summary>
    public static void MakeNewPlayer() => (Prefs.FirstAskLanguage, Prefs.IsMusicOn) = (true, false);

    /// <summary>Whatever opens by itself on the home screen has been seen today.</summary>
    public static void PassPromptsOfTheDay()
    {
        Prefs.ClaimedGift("garden_gift_1");
        foreach (var flow in FlowAssets.ReadFlows(App.Current.Assets))
            PlayerPrefsUtility.SetDate(flow.Id, TimeController.GetCurrentTime(DateTimeKind.Local).Date);
    }

    /// <summary>Reads or writes the data of a real game that is not running.</summary>
    public static void OnStoredData(string dataFolder, Action use)
    {
        using var machine = new TestMachine { Medium = new SqliteMedium(dataFolder, Assert.Fail) };
        using var game = HeadlessGame.StartEmpty(machine);
        use();
        game.Quit();
    }

    public void WinFirstLevel(RealGame game)
    {
        game.WaitForOutput("[WordGrid]");
        foreach ((SKPoint[] way, SKPoint cell) in _rows)
        {
            game.WaitForPicture("a cell of clay", picture => RealGame.Lightness(picture, cell) > 85);
            game.Swipe(way);
            if (cell != _rows[^1].Cell)
                game.WaitForPicture("a glazed cell", picture => RealGame.Lightness(picture, cell) < 55);
        }

        game.WaitUntil("the ending", () => game.Shows(Continue));
    }
}
