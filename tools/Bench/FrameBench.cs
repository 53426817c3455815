using System.Diagnostics;
using Quorvanta.Game.Developer;
using Quorvanta.Game.LiveOps.Wheel;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Bench;

/// <summary>What one frame costs at 1920 × 1080, logic and drawing, in the headless player.</summary>
internal static class FrameBench
{
    private const int BusyLevel = 600;

    public static void Run()
    {
        using var machine = new TestMachine { WindowSize = new SKSizeI(1920, 1080) };
        using var game = HeadlessGame.Start(machine);
        game.Advance(5);
        Measure("Home frame", game, _ => { });

        // Warm-up and measuring together outlast a spin, so each has one of its own.
        var tester = new UiTester(game.Get<IUiManager>());
        foreach (bool counts in (bool[])[false, true])
        {
            game.Await(tester.ShowSpinner());
            game.Advance(1);
            game.Find(ViewNames.Spinner).Get<Spinner>().Spin(new WheelTurn(4000));
            Measure(counts ? "Wheel of fortune turning" : null, game, _ => { }, warmUpFrames: 10, frames: 440);
            game.Advance(6);
        }

        Prefs.UnlockedLevel = GameState.CurrentLevel = BusyLevel;
        foreach (string phase in Enum.GetNames<Phase>())
            Prefs.SetSeenTutorial(phase);
        game.Await(game.Get<IUiManager>().ShowMain("Main"));
        game.Advance(5);
        Measure("Gameplay frame at rest", game, _ => { });

        // The finger holds three letters and wanders between them and the centre, as it does while the player thinks.
        PlayerInput input = game.App.Input;
        Vector2[] way = Array.ConvertAll(game.WayOf(game.Level.MainWord), game.App.Stage.ToPixels);
        Vector2 centre = way.Aggregate(Vector2.Add) / way.Length;
        input.PointerDown(way[0]);
        Array.ForEach(way[1..3], input.PointerMove);
        Measure("Gameplay frame, finger moving", game,
            frame => input.PointerMove(centre + 60 * new Vector2(MathF.Sin(frame / 9f), MathF.Cos(frame / 7f))));
        input.CancelPointer();

        // A word a second, a letter every five frames: new answers, then repeats. The last answer is left, so the level goes on.
        Vector2[][] words = [.. game.Level.AnswerWords[..^1].Select(word => Array.ConvertAll(game.WayOf(word), game.App.Stage.ToPixels))];
        Measure("Gameplay frame, swiping words", game, frame =>
        {
            Vector2[] word = words[frame / 60 % words.Length];
            (int letter, int step) = Math.DivRem(frame % 60, 5);
            if (frame % 60 == 0)
                input.PointerDown(word[0]);
            else if (letter < word.Length - 1)
                input.PointerMove(Vector2.Lerp(word[letter], word[letter + 1], (step + 1) / 5f));
            else if (letter == word.Length && step == 0)
                input.PointerUp(word[^1]);
        });
    }

    /// <param name="scene">Null only warms up.</param>
    /// <param name="play">Hands the input of a frame, by its number, to <c>App.Input</c>.</param>
    private static void Measure(string? scene, HeadlessGame game, Action<int> play, int warmUpFrames = 300, int frames = 600)
    {
        using var window = SKSurface.Create(new SKImageInfo(game.App.Stage.PixelSize.Width, game.App.Stage.PixelSize.Height));
        SKCanvas canvas = window.Canvas;
        List<double> milliseconds = new(frames);
        List<long> allocated = new(frames);
        for (int frame = -warmUpFrames; frame < frames; frame++)
        {
            play(frame + warmUpFrames);
            game.Machine.Clock.Advance(TimeSpan.FromSeconds(1.0 / 60));
            long bytesBefore = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            game.App.RunFrame();
            game.App.Draw(canvas, everything: frame == -warmUpFrames);
            if (frame < 0)
                continue;
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            allocated.Add(GC.GetAllocatedBytesForCurrentThread() - bytesBefore);
        }

        if (scene is null)
            return;
        Report.Line($"{scene}, median", Report.Percentile(milliseconds, 50), "ms", "under 2");
        Report.Line($"{scene}, 99th percentile", Report.Percentile(milliseconds, 99), "ms");
        Report.Line($"{scene}, allocated on average", allocated.Average(), "bytes", "0");
        Report.Line($"{scene}, frames that allocate", allocated.Count(bytes => bytes > 0), $"of {frames}");
    }
}
