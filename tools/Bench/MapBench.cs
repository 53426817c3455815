/*
 * Scrolls the chapter map of a prepared long game from one end to the other and back, once upright
 * and once wide, and reports the median and the slowest frame. The frames do not come from the
 * game's own loop: TurnWheel runs each one by hand and times input, logic and drawing together.
 * Both directions go into the same list of samples.
 */
using System.Diagnostics;
using Quorvanta.Game.Chapters;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>What a frame costs, logic and drawing, while the map scrolls through sixty chapters and back.</summary>
internal static class MapBench
{
    private const int Chapters = 60;
    private static readonly TimeSpan FrameLength = TimeSpan.FromSeconds(1.0 / 60);

    public static void Run()
    {
        Measure(new SKSizeI(1080, 1920));
        Measure(new SKSizeI(1920, 1080));
    }

    private static void Measure(SKSizeI size)
    {
        using TestMachine machine = LongGame.WithChapters(Chapters);
        machine.WindowSize = size;
        using var game = HeadlessGame.Start(machine);
        using var window = SKSurface.Create(new SKImageInfo(size.Width, size.Height));

        // Half-way, so that finished, open and locked cards all pass by.
        Prefs.UnlockedLevel = 2400;
        game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Chapter));
        game.Advance(1);
        // Drawn in full before timing starts, so that this cost stays out of the samples.
        game.App.Draw(window.Canvas, everything: true);
        game.Find("Chapters").Get<ChapterTower>().JumpTo(0);
        game.Advance(1);
        game.App.Draw(window.Canvas);

        ScrollView scroll = game.Find("Chapters").Get<ScrollView>();
        List<double> milliseconds = [];
        // Positive notches lower the position towards 0, negative ones raise it towards 1. The way
        // back turns four times as far per frame, so it adds fewer samples.
        while (scroll.NormalizedPosition > 0)
            TurnWheel(notches: 0.5f);
        while (scroll.NormalizedPosition < 1)
            TurnWheel(notches: -2);

        string scene = $"Map scrolling at {size.Width} × {size.Height}";
        Report.Line($"{scene}, median", Report.Percentile(milliseconds, 50), "ms");
        Report.Line($"{scene}, slowest", milliseconds.Max(), $"ms of {milliseconds.Count}", "under 16");

        // The order matters: the wheel and the clock move first, so that the frame run next
        // already responds to them. Game time advances by exactly a sixtieth of a second, however
        // long the frame really takes. The sample is stored before the wait, which therefore never
        // counts.
        void TurnWheel(float notches)
        {
            long start = Stopwatch.GetTimestamp();
            game.App.Input.Wheel(new Vector2(size.Width, size.Height) / 2, notches);
            machine.Clock.Advance(FrameLength);
            game.App.RunFrame();
            game.App.Draw(window.Canvas);
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);

            // At the pace of a real window, since banners are prepared between the frames.
            SpinWait.SpinUntil(() => Stopwatch.GetElapsedTime(start) >= FrameLength);
        }
    }
}
