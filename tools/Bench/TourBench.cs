using System.Diagnostics;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>The slowest frames, logic and drawing, while every screen opens for the first time at 1920 × 1080.</summary>
internal static class TourBench
{
    private const double HitchMilliseconds = 33;

    public static void Run()
    {
        // The first tour only compiles the code, as publishing does. The second is a new game, with nothing baked or loaded.
        Play();
        List<(string Step, double Milliseconds)> frames = Play();

        List<double> milliseconds = frames.ConvertAll(frame => frame.Milliseconds);
        Report.Line("Tour frame, median", Report.Percentile(milliseconds, 50), "ms");
        Report.Line("Tour frame, 99th percentile", Report.Percentile(milliseconds, 99), "ms");
        Report.Line(
            $"Tour frames over {HitchMilliseconds} ms", milliseconds.Count(time => time > HitchMilliseconds), $"of {frames.Count}", "0");
        (string slowestStep, double slowest) = frames.MaxBy(frame => frame.Milliseconds);
        Report.Line($"Tour frame, slowest ({slowestStep})", slowest, "ms");
    }

    private static List<(string Step, double Milliseconds)> Play()
    {
        using var machine = new TestMachine { Prepare = Tour.Prepare, WindowSize = new SKSizeI(1920, 1080) };
        using var game = HeadlessGame.Start(machine);
        using var window = SKSurface.Create(new SKImageInfo(1920, 1080));

        // A real window has drawn the splash by now.
        game.App.Draw(window.Canvas);
        List<(string Step, double Milliseconds)> frames = [];
        string step = "";
        game.FrameRan += logic =>
        {
            long start = Stopwatch.GetTimestamp();
            game.App.Draw(window.Canvas);
            frames.Add((step, (logic + Stopwatch.GetElapsedTime(start)).TotalMilliseconds));
        };
        Tour.Play(game, next => step = next);
        return frames;
    }
}
