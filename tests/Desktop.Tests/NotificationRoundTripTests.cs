using System.Diagnostics;
using Quorvanta.Desktop.Notifications;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Play;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>Takes over a minute, nearly all of it waiting: in user debug mode a letter comes after 30 real seconds.</summary>
public sealed class NotificationRoundTripTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta $ '").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_letter_arrives_after_the_game_has_ended_and_a_click_opens_its_level_also_in_the_next_session()
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        Rehearsal places = Rehearse();
        OnStoredData(MakeNewPlayer);

        using (var game = new RealGame(display, _folder, busAddress: session.BusAddress))
        {
            game.WaitForOutput("[WordGrid]");
            foreach ((SKPoint[] way, SKPoint cell) in places.Rows)
            {
                game.WaitForPicture("a cell of clay", picture => RealGame.Lightness(picture, cell) > 85);
                game.Swipe(way);
                if (cell != places.Rows[^1].Cell)
                    game.WaitForPicture("a glazed cell", picture => RealGame.Lightness(picture, cell) < 55);
            }

            game.WaitUntil("the ending", () => Shows(game, places.Next));
            game.WaitUntil("the question", () => TapUntilGone(game, places.Next) && Shows(game, places.Yes));
            game.WaitUntil("the answer", () => TapUntilGone(game, places.Yes) && game.Output.Contains("notifications: Allowed"));
            Assert.Empty(session.AutostartEntries);
            Assert.Equal(0, game.Terminate());
        }

        OpenTheLetter(places.SecondLevel[0], "first");

        // Switched off for the night, and on again.
        VirtualDisplay.Signal(Assert.Single(session.Deliveries), "KILL");
        WaitUntil("the delivery's end", () => session.Deliveries.Length == 0);
        session.RunAutostartEntry();
        OpenTheLetter(places.SecondLevel[1], "second");
        OnStoredData(() => Assert.StartsWith("11", LevelsUtils.GetLevelProgress(null)!.LineWordProgresses.Single().GuessedLetterFormation));

        void OpenTheLetter(SKRectI cell, string name)
        {
            DateTime due = new ScheduleFile(_folder).Read()[0].Time;
            WaitUntil("a notification", () => session.Notification is not null);
            Assert.True(TimeProvider.System.GetLocalNow().DateTime >= due);
            Assert.Single(session.AutostartEntries);

            // It slides in, and takes no click before it stands.
            WaitUntil("the click", () =>
            {
                if (session.OpenedGames.Length > 0 || session.Notification is not { } bubble)
                    return session.OpenedGames.Length > 0;
                display.SavePicture(bubble, $"notification-{name}");
                display.Do($"mousemove {bubble.MidX} {bubble.MidY} sleep 0.2 click 1 sleep 2");
                return false;
            });

            int opened = Assert.Single(session.OpenedGames);
            WaitUntil("the letter in its cell", () =>
                display.FindWindow($"--pid {opened}") is { } window && HoldsLetter(display.Picture(window), cell));
            display.SavePicture(display.FindWindow($"--pid {opened}")!.Value, $"notification-{name}-opened");
            WaitUntil("the delivery's end", () => session.Deliveries.Length == 0);
            Assert.Empty(session.AutostartEntries);
            Assert.False(File.Exists(Path.Combine(_folder, ScheduleFile.FileName)));

            VirtualDisplay.Signal(opened, "TERM");
            WaitUntil("the game's end", () => session.OpenedGames.Length == 0 && session.Deliveries.Length == 1);
        }
    }

    private static void MakeNewPlayer() => (Prefs.FirstAskLanguage, DiagnosticsPreferences.UserDebugMode) = (true, true);

    /// <summary>Finds out in the headless player where things stand in a window of the same size, and what colour they have.</summary>
    private static Rehearsal Rehearse()
    {
        using var machine = new TestMachine { Prepare = _ => MakeNewPlayer() };
        machine.Platform.Notifications.CanShow = true;
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        List<(SKPoint[], SKPoint)> rows = [.. game.Get<GameplaySession>().WordRegion!.Lines.Select(row =>
            (Array.ConvertAll(game.WayOf(row.Answer), InWindow), BesideText(row.Cells[0].Object)))];
        game.FinishLevel();
        game.Advance(2);
        Spot next = SpotOn("Win/Next");
        game.Tap("Win/Next");
        game.WaitFor("NotificationPermission");
        game.Advance(1);
        Spot yes = SpotOn("NotificationPermission/Yes");
        game.Tap("NotificationPermission/Yes");
        game.Advance(1);
        game.Tap("Home/Play");
        game.Advance(2);
        return new Rehearsal(rows, next, yes, [.. game.Get<GameplaySession>().WordRegion!.Lines[0].Cells.Select(cell => Inside(cell.Object))]);

        SKPoint InWindow(Vector2 world) => game.App.Stage.ToPixels(world);
        SKPoint BesideText(SceneObject face) => InWindow(face.ToWorld(new Vector2(face.Width * 0.45f, 0)));

        Spot SpotOn(string button)
        {
            using SKBitmap picture = game.Picture();
            SKPoint point = BesideText(game.Find(button));
            return new Spot(point, picture.GetPixel((int)point.X, (int)point.Y));
        }

        SKRectI Inside(SceneObject cell)
        {
            SKPoint middle = InWindow(cell.WorldCentre);
            float reach = cell.WorldRect.Width * game.App.Stage.PixelScale * 0.35f;
            return SKRectI.Round(new SKRect(middle.X - reach, middle.Y - reach, middle.X + reach, middle.Y + reach));
        }
    }

    private static bool Shows(RealGame game, Spot spot)
    {
        using SKBitmap picture = game.Picture();
        (SKColor seen, SKColor known) = (picture.GetPixel((int)spot.Point.X, (int)spot.Point.Y), spot.Colour);
        return Math.Abs(seen.Red - known.Red) + Math.Abs(seen.Green - known.Green) + Math.Abs(seen.Blue - known.Blue) < 24;
    }

    /// <summary>A panel takes no click while it rises.</summary>
    private static bool TapUntilGone(RealGame game, Spot button)
    {
        if (!Shows(game, button))
            return true;
        game.Tap(button.Point);
        return false;
    }

    /// <summary>Clay, with some ink on it: neither the garden nor an empty cell is that.</summary>
    private static bool HoldsLetter(SKBitmap picture, SKRectI cell)
    {
        using (picture)
        {
            float[] lightness = [.. from x in Enumerable.Range(cell.Left, cell.Width) from y in Enumerable.Range(cell.Top, cell.Height)
                select RealGame.Lightness(picture, new SKPoint(x, y))];
            return lightness.Count(value => value > 88) > lightness.Length * 0.4 && lightness.Count(value => value < 50) > lightness.Length * 0.04;
        }
    }

    private static void WaitUntil(string what, Func<bool> condition)
    {
        for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(250))
            Assert.True(waited.Elapsed < Patience, $"Waited in vain for {what}.");
    }

    private void OnStoredData(Action use)
    {
        using var machine = new TestMachine { Medium = new SqliteMedium(_folder, Assert.Fail) };
        using var game = HeadlessGame.StartEmpty(machine);
        use();
        game.Quit();
    }

    private sealed record Spot(SKPoint Point, SKColor Colour);

    private sealed record Rehearsal(List<(SKPoint[] Way, SKPoint Cell)> Rows, Spot Next, Spot Yes, SKRectI[] SecondLevel);
}
