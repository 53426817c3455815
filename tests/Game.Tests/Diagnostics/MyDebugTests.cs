/*
 * Follows what is logged through MyDebug to the three places where it can end: the console,
 * analytics events and the crash report file. Each test starts an empty game of its own, so its
 * lines, events and file hold only what the test caused. The name of the calling class becomes the
 * tag of a line and, in snake case, the start of an error code.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Diagnostics;

public sealed class MyDebugTests
{
    [Theory]
    [InlineData(2, false, 4)]
    [InlineData(4, false, 2)]
    [InlineData(5, false, 1)]
    [InlineData(6, false, 0)]
    [InlineData(6, true, 5)]
    public void The_saved_level_decides_what_is_written(int level, bool debugMode, int lines)
    {
        using var game = HeadlessGame.StartEmpty();
        MyDebug.SetLogLevel((LogSeverity)level);
        DiagnosticsPreferences.UserDebugMode = debugMode;

        MyDebug.Verbose("v");
        MyDebug.Info("i");
        MyDebug.LogWarning("w");
        MyDebug.LogError("e");
        MyDebug.LogException(new IOException("x"));

        string[] all =
        [
            "[Velmora]-[MyDebugTests] v", "[Velmora]-[MyDebugTests] i", "[Velmora]-[MyDebugTests] w",
            "[Velmora]-[my_debug_tests] e", "System.IO.IOException: x",
        ];
        // The expected lines stand in order of rising severity, so a level keeps a tail of them:
        // at level 4, all[^2..] is the error and the exception. Debug mode brings back all five
        // even at level 6.
        Assert.Equal(all[^lines..], game.App.Console.Lines.Select(line => line.Text));
    }

    [Fact]
    public void Errors_reach_analytics_on_the_main_thread_and_cannot_flood_it()
    {
        using var game = HeadlessGame.StartEmpty();
        var worker = new Thread(() => MyDebug.LogError(new IOException(), " Load--levelID 2 "));
        worker.Start();
        // Once the worker has ended, its error has certainly been logged, so the empty list shows
        // that the event waits for a frame of the main thread.
        worker.Join();
        Assert.Empty(game.Events);
        game.Frame();
        // Runs of spaces and dashes become one underscore, the ends are trimmed, and "levelID" is
        // split before its capitals. The exception type is only put in lower case.
        Assert.Equal(
            ["my_debug_tests_load_level_id_2", "handled_exception", "ioexception"],
            new[] { "error_code", "error_type", "exception_type" }.Select(key => game.Events.Single().Properties[key]));

        // i / 10 gives twenty codes with ten errors each. Five for each code would make 100, so
        // the total of 50, which includes the worker's event, is a second limit.
        for (int i = 0; i < 200; i++)
            MyDebug.LogError("again", $"Step{i / 10}");

        Assert.Equal(50, game.Events.Count);
        Assert.Equal(5, game.Events.CountBy(sent => sent.Properties["error_code"]).Max(code => code.Value));
    }

    [Fact]
    public void Crash_reports_begin_with_the_runtime_and_only_the_latest_are_kept()
    {
        using var game = HeadlessGame.StartEmpty();
        string path = Path.Combine(game.App.DataFolder, CrashReports.FileName);
        MyDebug.LogException(new IOException(), "too early");
        FirebaseMessagingService.Initialize();
        game.Frame();

        MyDebug.Info("opening the shop");
        game.App.ReportFailure(new IOException("first"));
        for (int frame = 0; frame < 100; frame++)
            game.App.ReportFailure(new IOException(new string('y', 5000)));
        // A dot does not match a line break, so the pattern wants the heading, the logged line and
        // the exception on lines of their own. The first failure must still head the file after a
        // hundred bigger ones.
        Assert.Matches("^== Uncaught.*\\s+.*opening the shop\\s+.*first", File.ReadAllText(path));

        // About 500,000 characters in all, so older reports have to make way while the newest one
        // stays.
        for (int i = 0; i < 100; i++)
            MyDebug.LogException(new IOException($"{new string('x', 5000)} number {i}"));
        Assert.InRange(new FileInfo(path).Length, 1, CrashReports.MaxFileBytes);
        Assert.Contains("number 99", File.ReadAllText(path));
    }
}
