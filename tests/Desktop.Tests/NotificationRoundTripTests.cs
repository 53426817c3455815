/*
 * Follows a notification from the real game through a real notification service and back into a
 * game. The player wins a level and allows notifications, and the game is ended; the delivery
 * process it leaves behind shows a letter, and a click on that opens a new game with the letter in
 * its cell. OpenTheLetter does this twice, the second time after the delivery was killed and
 * started again through the autostart entry. The second call needs the delivery that the first
 * one's game leaves when it ends.
 */
using System.Diagnostics;
using Quorvanta.Desktop.Notifications;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>Takes over a minute, nearly all of it waiting: in user debug mode a letter comes after 30 real seconds.</summary>
public sealed class NotificationRoundTripTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    /// <summary>
    /// The space, the $ and the quote in the name put the quoting in the autostart entry to the
    /// test.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta $ '").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_letter_arrives_after_the_game_has_ended_and_a_click_opens_its_level_also_in_the_next_session()
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        var rehearsal = new Rehearsal();
        Rehearsal.OnStoredData(_folder, () =>
        {
            Rehearsal.MakeNewPlayer();
            DiagnosticsPreferences.UserDebugMode = true;
            Prefs.ClaimedGift("garden_gift_1"); // The sample's gift would come before the question.
        });

        using (var game = new RealGame(display, _folder, busAddress: session.BusAddress))
        {
            rehearsal.WinFirstLevel(game);
            // TapUntilGone also returns true before the button has appeared, so the wait needs the
            // question itself as a second condition.
            game.WaitUntil("the question", () => TapUntilGone(game, rehearsal.Continue) && game.Shows(rehearsal.AllowNotifications));
            game.WaitUntil("the answer",
                () => TapUntilGone(game, rehearsal.AllowNotifications) && game.Output.Contains("notifications: Allowed"));
            Assert.Empty(session.AutostartEntries);
            Assert.Equal(0, game.Terminate());
        }

        OpenTheLetter(rehearsal.CellsOfSecondLevel[0], "first");

        // Switched off for the night, and on again.
        VirtualDisplay.Signal(Assert.Single(session.Deliveries), "KILL");
        WaitUntil("the delivery's end", () => session.Deliveries.Length == 0);
        session.RunAutostartEntry();
        OpenTheLetter(rehearsal.CellsOfSecondLevel[1], "second");
        Rehearsal.OnStoredData(_folder, () =>
        {
            Prefs.CurrentLanguage = "Persian";
            // One letter for each of the two clicks, saved by the games that were opened.
            Assert.Equal(2, LevelsUtils.GetLevelProgress(null)!.LineWordProgresses.Sum(row => row.NumberOfRevealedLetters));
        });

        void OpenTheLetter(SKRectI cell, string name)
        {
            // Read before the wait, because the schedule file is gone once the notification has
            // been clicked.
            DateTime due = new ScheduleFile(_folder).Read()[0].Time;
            WaitUntil("a notification", () => session.Notification is not null);
            Assert.True(TimeProvider.System.GetLocalNow().DateTime >= due);
            Assert.Single(session.AutostartEntries);

            WaitUntil("the click", () => session.TryClickNotification($"notification-{name}"));
            int opened = Assert.Single(session.OpenedGames);
            // The click started this game, so there is no RealGame for it: its window is looked up
            // by process id, and is null until it exists.
            WaitUntil("the letter in its cell", () =>
                display.FindWindow($"--pid {opened}") is { } window && HoldsLetter(display.Picture(window), cell));
            display.SavePicture(display.FindWindow($"--pid {opened}")!.Value, $"notification-{name}-opened");
            // A click ends the delivery and hands the schedule to the opened game, so neither the
            // entry nor the file may remain.
            WaitUntil("the delivery's end", () => session.Deliveries.Length == 0);
            Assert.Empty(session.AutostartEntries);
            Assert.False(File.Exists(Path.Combine(_folder, ScheduleFile.FileName)));

            // As it ends, the game starts a delivery for the next letter. Waiting for that one
            // keeps the caller from looking too early.
            VirtualDisplay.Signal(opened, "TERM");
            WaitUntil("the game's end", () => session.OpenedGames.Length == 0 && session.Deliveries.Length == 1);
        }
    }

    /// <summary>A panel takes no click while it rises.</summary>
    private static bool TapUntilGone(RealGame game, Spot button)
    {
        if (!game.Shows(button))
            return true;
        // A tap is no proof that the button went away, so this returns false and the next poll
        // looks again.
        game.Tap(button.Point);
        return false;
    }

    /// <summary>Clay, with some ink on it: neither the garden nor an empty cell is that.</summary>
    private static bool HoldsLetter(SKBitmap picture, SKRectI cell)
    {
        // Takes over the bitmap and frees it, as each poll makes a new one.
        using (picture)
        {
            float[] lightness = [.. from x in Enumerable.Range(cell.Left, cell.Width) from y in Enumerable.Range(cell.Top, cell.Height)
                select RealGame.Lightness(picture, new SKPoint(x, y))];
            // In a cell of 100 by 100 pixels, more than 4000 have to be light and more than 400
            // dark. An empty cell lacks one of the two.
            return lightness.Count(value => value > 88) > lightness.Length * 0.4
                && lightness.Count(value => value < 50) > lightness.Length * 0.04;
        }
    }

    private static void WaitUntil(string what, Func<bool> condition)
    {
        // The condition is tried before the time is checked, so a late success still counts.
        for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(250))
            Assert.True(waited.Elapsed < Patience, $"Waited in vain for {what}.");
    }
}
