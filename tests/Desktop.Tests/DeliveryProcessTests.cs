/*
 * Runs the delivery of notifications as a process of its own and watches it from outside, by the
 * schedule file, the autostart entries, its exit and the windows it opens. The tests add entries
 * to the schedule in the folder that the process was given, then poll until it reacts. Three of
 * them start the process through Deliver, and the last one leaves that to the game.
 */
using System.Diagnostics;
using Quorvanta.Desktop.Notifications;

namespace Quorvanta.Desktop.Tests;

public sealed class DeliveryProcessTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_running_delivery_ends_and_removes_its_entry_when_the_yes_is_taken_back_or_the_game_is_deleted(bool isDeleted)
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        string installed = Install(), program = Path.Combine(installed, "Quorvanta");
        var schedule = new ScheduleFile(_folder);
        schedule.Add(DueNow("first"));
        // This entry stays pending, so an empty schedule cannot be the reason why the process
        // ends.
        schedule.Add(DueNow("next week") with { Time = DueNow("").Time.AddDays(7) });
        using Process delivery = Deliver([program], display, session);
        try
        {
            Assert.True(SpinWait.SpinUntil(() => schedule.ReadShown().Count == 1, Patience));
            // A desktop skips an autostart entry whose TryExec program is missing, so an entry
            // left behind by a deleted game does no harm.
            Assert.Contains($"TryExec={program}", File.ReadLines(Assert.Single(session.AutostartEntries)));

            if (isDeleted)
                Directory.Delete(installed, recursive: true);
            else
                File.WriteAllText(Path.Combine(_folder, Settings.FileName), """{ "Notifications": { "Allowed": false } }""");
            // It is due at once but comes after the change, so it must not be among the shown ones
            // below.
            schedule.Add(DueNow("second"));

            Assert.True(delivery.WaitForExit(Patience), "The delivery goes on.");
            Assert.Equal((0, 0), (delivery.ExitCode, session.AutostartEntries.Length));
            Assert.Equal(["first"], schedule.ReadShown().Keys);
        }
        finally
        {
            // Ends the process when an assertion has failed. After a normal exit this does
            // nothing.
            delivery.Kill();
        }
    }

    [Fact]
    public void After_a_new_login_on_the_same_bus_the_newer_delivery_takes_over_and_a_click_opens_the_game_there()
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        var schedule = new ScheduleFile(_folder);
        schedule.Add(DueNow("next week") with { Time = DueNow("").Time.AddDays(7) });
        using Process older = Deliver(RealGame.Command, display: null, session);
        // The older delivery must be at work before the newer one starts, or it would be unclear
        // which takes over from which.
        Assert.True(SpinWait.SpinUntil(() => session.AutostartEntries.Length == 1, Patience));

        using Process newer = Deliver(RealGame.Command, display, session);
        Assert.True(older.WaitForExit(Patience), "The older delivery stays at work.");
        schedule.Add(DueNow("now"));

        // Each poll tries the click again, since the notification may not be there yet.
        Assert.True(SpinWait.SpinUntil(() => session.TryClickNotification("notification-after-login"), Patience));
        // Only the newer delivery was given this display, so a window here shows that the game
        // opened in the new login.
        Assert.True(SpinWait.SpinUntil(() => display.FindWindow($"--pid {session.OpenedGames[0]}") is not null, Patience));
    }

    [Fact]
    public void A_running_delivery_follows_the_player_into_another_time_zone()
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        // Scheduled times are wall-clock times without a zone, so the test reckons from UTC. At 11
        // hours west the first entry is due now and the second in 21 hours. At 13 hours east the
        // clock reads UTC + 13, and the second, at UTC + 10, is 3 hours overdue.
        DateTime greenwich = TimeProvider.System.GetUtcNow().DateTime;
        var schedule = new ScheduleFile(_folder);
        schedule.Add(DueNow("in the west") with { Time = greenwich.AddHours(-11) });
        schedule.Add(DueNow("in the east") with { Time = greenwich.AddHours(10) });
        RealGame.MoveTo(hoursEast: -11, _folder);
        using Process delivery = Deliver(RealGame.Command, display, session);
        Assert.True(SpinWait.SpinUntil(() => schedule.ReadShown().ContainsKey("in the west"), Patience));

        RealGame.MoveTo(hoursEast: 13, _folder);
        // The move may go unnoticed until this time has passed, so the next entry is added only
        // afterwards.
        Thread.Sleep(SystemClock.ZoneLifetime);
        schedule.Add(DueNow("next week") with { Time = greenwich.AddDays(7) });

        Assert.True(SpinWait.SpinUntil(() => schedule.ReadShown().ContainsKey("in the east"), Patience));
    }

    [Fact]
    public void Where_the_autostart_folder_cannot_be_written_a_game_that_was_left_still_has_its_notifications_delivered()
    {
        using var display = new VirtualDisplay();
        using var session = new DesktopSession(display, _folder);
        // A plain file takes the name of the folder, so no entry can be created in it.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(RealGame.ConfigFolderOf(_folder)).FullName, "autostart"), "");
        File.WriteAllText(Path.Combine(_folder, Settings.FileName), """{ "Notifications": { "Allowed": true } }""");
        using (var game = new RealGame(display, _folder, busAddress: session.BusAddress))
        {
            game.WaitForOutput("The first screen is shown");
            Assert.Equal(0, game.Terminate());
        }

        var schedule = new ScheduleFile(_folder);
        // The game has already ended, so only a process that it left running can show this entry.
        schedule.Add(DueNow("now"));
        Assert.True(SpinWait.SpinUntil(() => schedule.ReadShown().ContainsKey("now"), Patience));
    }

    private static ScheduledNotification DueNow(string id) => new(id, id, "", "", TimeProvider.System.GetLocalNow().DateTime);

    /// <summary>
    /// Without a display the process gets an environment that names none, as for the older login
    /// above.
    /// </summary>
    private Process Deliver(string[] program, VirtualDisplay? display, DesktopSession session)
    {
        var start = new ProcessStartInfo(program[0], [.. program[1..], OwnProgram.DeliveryOption, _folder]);
        RealGame.SetEnvironment(start, display, _folder, session.BusAddress);
        return Process.Start(start)!;
    }

    /// <summary>A copy of the program that may be deleted. A delivery needs neither content nor native libraries.</summary>
    private string Install()
    {
        string installed = Directory.CreateDirectory(Path.Combine(_folder, "my games")).FullName;
        // The last part of the command is the path of the program, so its folder holds the files
        // to copy.
        foreach (string file in Directory.GetFiles(Path.GetDirectoryName(RealGame.Command[^1])!))
            File.Copy(file, Path.Combine(installed, Path.GetFileName(file)));
        return installed;
    }
}
