using Quorvanta.Engine.Storage;
using Quorvanta.Game.Flow;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>The published game in its real window. An older build takes turns with it, since a machine's speed drifts.</summary>
/// <param name="programs">The game, then perhaps an older one.</param>
internal sealed class WindowBench(string[] programs) : IDisposable
{
    private const int Starts = 9;
    private const int Rests = 3;

    private static readonly TimeSpan AfterStart = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan Settling = TimeSpan.FromSeconds(8);
    private static readonly TimeSpan Resting = TimeSpan.FromSeconds(10);

    private readonly DirectoryInfo _folders = Directory.CreateTempSubdirectory("quorvanta-bench-");

    public void MeasureStarts()
    {
        ReportStarts("first", InTurns(Starts, _ => NewFolder(), Start));
        string[] folders = ReturningPlayers(Tour.Prepare);
        ReportStarts("later", InTurns(Starts, build => folders[build], Start));

        static (double, double) Start(PublishedGame game)
        {
            Thread.Sleep(AfterStart);
            return (game.FirstFrameMilliseconds, game.HomeMilliseconds);
        }

        static void ReportStarts(string kind, List<(double FirstFrame, double Home)>[] starts)
        {
            Compare($"First frame, median of {Starts} {kind} starts", starts, start => start.FirstFrame, "ms", "1.1 times the older");
            Compare($"Home screen, median of {Starts} {kind} starts", starts, start => start.Home, "ms", "under 700");
        }
    }

    public void MeasureRest()
    {
        string[] folders = ReturningPlayers(HaveSeenEveryPrompt);
        var rests = InTurns(Rests, build => folders[build], game =>
        {
            Thread.Sleep(Settling);
            TimeSpan before = game.ProcessorTime;
            Thread.Sleep(Resting);
            return (Percent: (game.ProcessorTime - before) / Resting * 100, game.Megabytes, game.PeakMegabytes);
        });
        Compare($"At rest on the home screen, median of {Rests}", rests, rest => rest.Percent, "% of a core", "1.2 times the older");
        Compare("Memory on the home screen", rests, rest => rest.Megabytes, "MB", "under 150");
        Compare("Memory on the home screen, peak", rests, rest => rest.PeakMegabytes, "MB", "under 150");
    }

    /// <summary>Of the game alone: the tour is compiled against it. The memory includes the tour's own code.</summary>
    public void MeasureTour()
    {
        // It may use what a trimmed game has lost, this library first of all.
        if (!File.Exists(Path.Combine(Path.GetDirectoryName(programs[0])!, "System.Runtime.Loader.dll")))
        {
            Console.WriteLine($"{WindowTour.Title}: left out, for it needs a game published with -p:PublishTrimmed=false");
            return;
        }

        string folder = ReturningPlayer(programs[0], Tour.Prepare);
        File.WriteAllText(Path.Combine(folder, "window.txt"), "0 0 1920 1080 0 0");
        using var game = new PublishedGame(programs[0], folder, playsTour: true);
        List<string> lines = game.LinesBefore(WindowTour.LastLine);
        foreach (string line in lines.SkipWhile(line => !line.StartsWith(WindowTour.Title, StringComparison.Ordinal)))
            Console.WriteLine(line);
        Report.Line($"{WindowTour.Title}, peak memory", game.PeakMegabytes, "MB", "under 250");
    }

    public void Dispose() => _folders.Delete(recursive: true);

    private static void Compare<T>(string what, List<T>[] runs, Func<T, double> figure, string unit, string goal)
    {
        double[] medians = Array.ConvertAll(runs, build => Report.Percentile([.. build.Select(figure)], 50));
        Report.Line(what, medians[0], unit, goal);
        if (medians is [double now, double older])
            Report.Line("  the older build", older, unit + $" (now {now / older:0.00} times that)");
    }

    /// <summary>The offers and their countdowns stay on the home screen, but nothing opens over it.</summary>
    private static void HaveSeenEveryPrompt(App app)
    {
        Tour.Prepare(app);
        foreach (FlowItemConfig flow in FlowAssets.ReadFlows(app.Assets))
            PlayerPrefsUtility.SetDate(flow.Id, DateTime.Today);

        // Of the sample configuration: its gift, the removal of ads, and the welcome pack, whose countdown shows seconds today.
        Prefs.ClaimedGift("garden_gift_1");
        Prefs.SetSeenLiveOpsPopup("7c6b6630-702c-437a-ab0a-76b82070baca");
        var welcome = new ShopWelcomeBackModel { Uuid = "e4b455b8-6616-4f3f-a6e6-1f86b5b12809" };
        app.Store.Plain.SetString(welcome.ExpirationKey, DateTimeOffset.Now.AddHours(20).ToString("O"));
        Prefs.SetSeenLiveOpsPopup(welcome.Uuid);
        Prefs.SetSeenLiveOpsPopup(welcome.Uuid);
    }

    private List<T>[] InTurns<T>(int rounds, Func<int, string> folderOfBuild, Func<PublishedGame, T> measure)
    {
        List<T>[] runs = Array.ConvertAll(programs, _ => new List<T>());
        for (int turn = 0; turn < rounds * programs.Length; turn++)
        {
            int build = turn % programs.Length;
            using var game = new PublishedGame(programs[build], folderOfBuild(build));
            runs[build].Add(measure(game));
        }

        return runs;
    }

    private string NewFolder() => _folders.CreateSubdirectory(Path.GetRandomFileName()).FullName;

    private string[] ReturningPlayers(Action<App> givePast) => Array.ConvertAll(programs, program => ReturningPlayer(program, givePast));

    /// <summary>A folder with a past, in which the program has run once: it has its levels and its account.</summary>
    private string ReturningPlayer(string program, Action<App> givePast)
    {
        string folder = NewFolder();
        using (var machine = new TestMachine { Medium = new SqliteMedium(folder, Console.Error.WriteLine), Prepare = givePast })
        using (var game = HeadlessGame.StartEmpty(machine))
            game.Quit();
        using (new PublishedGame(program, folder))
            Thread.Sleep(AfterStart);
        return folder;
    }
}
