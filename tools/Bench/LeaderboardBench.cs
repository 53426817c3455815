/*
 * Times every frame while a headless game opens the leaderboard, switches to the all-time tab and
 * wheels down to the last row. Each window size gets a new game. The game raises FrameRan with the
 * logic time of a frame, and the handler draws that frame and stores the sum of both times. One
 * list serves both phases, so it is read and cleared between them.
 */
using System.Diagnostics;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>What a frame costs, logic and drawing, while the leaderboard opens and its hundred rows are scrolled through.</summary>
internal static class LeaderboardBench
{
    public static void Run()
    {
        // The first round only compiles the code, as publishing does.
        Measure(new SKSizeI(540, 960), counts: false);
        Measure(new SKSizeI(1080, 1920));
        Measure(new SKSizeI(1920, 1080));
    }

    private static void Measure(SKSizeI size, bool counts = true)
    {
        using var machine = new TestMachine { WindowSize = size, Prepare = _ => Prefs.SeenWeeklyLeaderboardTutorial = true };
        using var game = HeadlessGame.Start(machine);
        using var window = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        game.Advance(2);
        Rival.Crowd(120);
        game.App.Draw(window.Canvas, everything: true);

        List<double> milliseconds = [];
        // Subscribed only after the full first draw, so that setting up the game adds no samples.
        game.FrameRan += logic =>
        {
            long start = Stopwatch.GetTimestamp();
            game.App.Draw(window.Canvas);
            milliseconds.Add((logic + Stopwatch.GetElapsedTime(start)).TotalMilliseconds);
        };

        game.Tap("OpenLeaderboard");
        game.Advance(1);
        game.Tap("Tabs/AllTime");
        game.Advance(1);
        // Covers the tap on the tab as well as the opening, and has to be read before the list is
        // cleared.
        double opening = milliseconds.Max();

        milliseconds.Clear();
        ScrollView list = game.Find("Rows").Get<ScrollView>();
        // Being at the end is not enough: the list must also hold its hundred rows.
        while (list.Content.Children.Count < 100 || list.NormalizedPosition < 1)
            game.TurnWheel(list.Object.WorldCentre, notches: -0.25f);
        // The uncounted round leaves only here, after running all the code that the later rounds
        // time.
        if (!counts)
            return;

        Report.Line($"Rankings opening at {size.Width} × {size.Height}, slowest", opening, "ms", "under 33");
        string scene = $"Rankings scrolling at {size.Width} × {size.Height}";
        Report.Line($"{scene}, median", Report.Percentile(milliseconds, 50), "ms");
        Report.Line($"{scene}, slowest", milliseconds.Max(), $"ms of {milliseconds.Count}", "under 33");
    }
}
