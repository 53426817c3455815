using System.Diagnostics;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>Watches the real program from outside, by the lines it writes and by what the system counts.</summary>
internal static class WindowBench
{
    private const int LaterStarts = 5;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan Settling = TimeSpan.FromSeconds(8);
    private static readonly TimeSpan Idling = TimeSpan.FromSeconds(10);

    public static void Run(string program)
    {
        DirectoryInfo data = Directory.CreateTempSubdirectory("quorvanta-bench-");
        try
        {
            (double firstFrame, double home) = Start(program, data, _ => Thread.Sleep(TimeSpan.FromSeconds(1)));
            Report.Line("First frame, first start", firstFrame, "ms", "under 300");
            Report.Line("Home screen, first start", home, "ms", "under 2000");

            MakeReturningPlayer(data);
            var later = Enumerable.Range(0, LaterStarts).Select(_ => Start(program, data)).ToList();
            Report.Line($"First frame, median of {LaterStarts} later starts",
                Report.Percentile(later.ConvertAll(start => start.FirstFrame), 50), "ms", "under 300");
            Report.Line($"Home screen, median of {LaterStarts} later starts", Report.Percentile(later.ConvertAll(start => start.Home), 50),
                "ms", "under 2000");

            Start(program, data, MeasureIdle);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static (double FirstFrame, double Home) Start(string program, DirectoryInfo data, Action<Process>? onHome = null)
    {
        var start =
            new ProcessStartInfo(program) { RedirectStandardOutput = true, Environment = { ["QUORVANTA_DATA_FOLDER"] = data.FullName } };
        var clock = Stopwatch.StartNew();
        using Process game = Process.Start(start)!;
        try
        {
            using var watchdog = new System.Threading.Timer(_ => game.Kill(), null, Patience + Settling + Idling, Timeout.InfiniteTimeSpan);
            double firstFrame = TimeOf("The first frame is shown"), home = TimeOf("The first screen is shown");
            _ = game.StandardOutput.ReadToEndAsync();
            onHome?.Invoke(game);
            return (firstFrame, home);
        }
        finally
        {
            game.Kill();
            game.WaitForExit();
        }

        double TimeOf(string words)
        {
            while (game.StandardOutput.ReadLine() is { } line)
            {
                if (line.Contains(words, StringComparison.Ordinal))
                    return Math.Round(clock.Elapsed.TotalMilliseconds);
            }
            throw new InvalidOperationException($"The game never wrote \"{words}\".");
        }
    }

    /// <summary>A new player would be asked for a language, in a panel over the home screen.</summary>
    private static void MakeReturningPlayer(DirectoryInfo data)
    {
        using var machine = new TestMachine { Medium = new SqliteMedium(data.FullName, Console.Error.WriteLine), Prepare = Tour.Prepare };
        using var game = HeadlessGame.StartEmpty(machine);
        game.Quit();
    }

    private static void MeasureIdle(Process game)
    {
        Thread.Sleep(Settling);
        TimeSpan before = game.TotalProcessorTime;
        Thread.Sleep(Idling);
        game.Refresh();
        Report.Line("Idle on the home screen", (game.TotalProcessorTime - before) / Idling * 100, "% of a core", "under 2");
        Report.Line("Peak memory", game.PeakWorkingSet64 >> 20, "MB", "under 250");
    }
}
