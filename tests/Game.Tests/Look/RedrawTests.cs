/*
 * Plays a tour through the game while drawing each frame onto one lasting canvas, and compares
 * that canvas with a picture drawn afresh. A stale pixel left by partial drawing shows up as a
 * difference and fails the test with its place and the current step. The tour callback supplies
 * the step name and changes the window size on the way.
 */
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Look;

public sealed class RedrawTests
{
    /// <summary>Smoothed edges come out a shade apart when they are cut by another rectangle.</summary>
    private const int UnseenDifference = 24;

    [Fact]
    public void Drawing_only_the_changes_leaves_no_traces_on_any_screen()
    {
        SKSizeI[] sizes = [new(360, 640), new(701, 433), new(333, 777)];
        using var machine = new TestMachine { Prepare = Tour.Prepare, WindowSize = sizes[0] };
        using var game = HeadlessGame.Start(machine);
        // Kept for the whole run so that leftovers can pile up. At 800 by 800 it holds each of the
        // sizes, whose longest side is 777.
        using var window = new SKBitmap(800, 800);
        using var canvas = new SKCanvas(window);
        (string step, int steps) = ("", 0);
        game.FrameRan += _ =>
        {
            game.App.Draw(canvas);
            // Drawing happens on each frame, because partial drawing builds on the frame before;
            // only the comparison is limited to frames divisible by 7.
            if (game.App.Time.Frame % 7 != 0)
                return;
            using SKBitmap whole = game.Picture();
            if (FindTrace(window, whole) is { } trace)
                Assert.Fail($"After \"{step}\" the window differs from a fresh picture at {trace}.");
        };

        new Tour(game, next =>
        {
            step = next;
            // Each fourth step resizes the window: step 4 takes sizes[1], step 8 sizes[2], step 12
            // sizes[0].
            if (++steps % 4 == 0)
                game.Resize(sizes[steps / 4 % 3].Width, sizes[steps / 4 % 3].Height);
        }).PlayLevelsOnly();
    }

    private static SKPointI? FindTrace(SKBitmap window, SKBitmap whole)
    {
        for (int y = 0; y < whole.Height; y++)
        {
            // Four bytes make a pixel. The window row is cut to the same length, as the canvas is
            // wider than the picture.
            ReadOnlySpan<byte> expected = whole.GetPixelSpan(0, y)[..(4 * whole.Width)];
            ReadOnlySpan<byte> shown = window.GetPixelSpan(0, y)[..expected.Length];
            // Starts at the first byte that differs, so equal rows cost one comparison and skip
            // the loop.
            for (int i = shown.CommonPrefixLength(expected); i < shown.Length; i++)
            {
                if (Math.Abs(shown[i] - expected[i]) > UnseenDifference)
                    return new SKPointI(i / 4, y);
            }
        }

        return null;
    }
}
