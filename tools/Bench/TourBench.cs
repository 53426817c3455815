using System.Diagnostics;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>The tour at 1920 × 1080 on the headless player, its code compiled already: what the screens themselves cost.</summary>
internal static class TourBench
{
    public static void Run()
    {
        // The first tour only compiles the code. The second is a new game, with nothing baked or loaded.
        Play();
        Play().Report("Headless tour");
    }

    private static TourFrames Play()
    {
        using var machine = new TestMachine { Prepare = Tour.Prepare, ShowsOptionalPrompts = true, WindowSize = new SKSizeI(1920, 1080) };
        using var game = HeadlessGame.Start(machine);
        using var window = SKSurface.Create(new SKImageInfo(1920, 1080));

        // A real window has drawn the splash by now.
        game.App.Draw(window.Canvas);
        var frames = new TourFrames();
        game.FrameRan += logic =>
        {
            long start = Stopwatch.GetTimestamp();
            game.App.Draw(window.Canvas);
            frames.Add(logic + Stopwatch.GetElapsedTime(start));
        };
        new Tour(game, frames.BeginStep).Play();
        return frames;
    }
}
