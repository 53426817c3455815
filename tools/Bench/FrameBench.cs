using System.Diagnostics;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>What one frame costs at 1920 × 1080, logic and drawing, in the headless player.</summary>
internal static class FrameBench
{
    private const int WarmUpFrames = 300;
    private const int Frames = 600;

    public static void Run()
    {
        using var machine = new TestMachine { WindowSize = new SKSizeI(1920, 1080) };
        using var game = HeadlessGame.Start(machine);
        game.Advance(5);
        Measure("Home frame", game, _ => { });
    }

    /// <param name="play">Hands the input of a frame, by its number, to <c>App.Input</c>.</param>
    private static void Measure(string scene, HeadlessGame game, Action<int> play)
    {
        using var window = SKSurface.Create(new SKImageInfo(game.App.Stage.PixelSize.Width, game.App.Stage.PixelSize.Height));
        SKCanvas canvas = window.Canvas;
        List<double> milliseconds = new(Frames);
        List<long> allocated = new(Frames);
        for (int frame = -WarmUpFrames; frame < Frames; frame++)
        {
            play(frame + WarmUpFrames);
            game.Machine.Clock.Advance(TimeSpan.FromSeconds(1.0 / 60));
            long bytesBefore = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            game.App.RunFrame();
            game.App.Draw(canvas, everything: frame == -WarmUpFrames);
            if (frame < 0)
                continue;
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            allocated.Add(GC.GetAllocatedBytesForCurrentThread() - bytesBefore);
        }

        Report.Line($"{scene}, median", Report.Percentile(milliseconds, 50), "ms", "under 2");
        Report.Line($"{scene}, 99th percentile", Report.Percentile(milliseconds, 99), "ms");
        Report.Line($"{scene}, allocated on average", allocated.Average(), "bytes", "0");
        Report.Line($"{scene}, frames that allocate", allocated.Count(bytes => bytes > 0), $"of {Frames}");
    }
}
