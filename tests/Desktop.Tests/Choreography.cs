using System.Diagnostics;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>
/// A sitting that is played on the headless player first, which knows things by their names, and then repeated in a real window of
/// the same size. There a move waits until its thing looks as it did in the rehearsal, and is repeated until the next one does.
/// </summary>
public sealed class Choreography(HeadlessGame rehearsed)
{
    /// <summary>The part of a thing's pixels that may differ: room for a drifting petal, but not for another digit in a label.</summary>
    private const double Leeway = 0.015;

    /// <summary>A panel takes no click in its first moments, and nothing on the screen tells when they are over.</summary>
    private static readonly TimeSpan PauseBeforeRepeating = TimeSpan.FromSeconds(1.5);

    private readonly List<Step> _steps = [];

    /// <param name="picture">The name under which the real window is saved then.</param>
    public void See(string what, string? picture = null, double leeway = Leeway) =>
        _steps.Add(new Step(Note(what) with { Leeway = leeway }, [], picture));

    public void Click(string what)
    {
        _steps.Add(new Step(Note(what), [rehearsed.App.Stage.ToPixels(rehearsed.Find(what).WorldCentre)]));
        rehearsed.Tap(what);
    }

    /// <summary>It is not repeated: it has to count, and only once.</summary>
    public void ClickBriefly(string what)
    {
        Click(what);
        _steps[^1] = _steps[^1] with { IsBrief = true };
    }

    public void Swipe(string word)
    {
        _steps.Add(new Step(Note("Wheel"), [.. rehearsed.WayOf(word).Select(letter => (SKPoint)rehearsed.App.Stage.ToPixels(letter))]));
        rehearsed.Swipe(word);
    }

    public void Perform(RealGame game)
    {
        foreach ((int index, (Sight sight, SKPoint[] way, string? picture, bool isBrief)) in _steps.Index())
        {
            game.WaitForPicture(sight.Name, sight.IsIn);
            if (picture is not null)
                game.SavePicture(picture);
            if (way.Length == 0)
                continue;

            if (isBrief)
            {
                game.ClickBriefly(way[0]);
                continue;
            }

            Sight next = _steps[index + 1].Sight;
            game.Swipe(way);
            var sinceMove = Stopwatch.StartNew();
            game.WaitForPicture($"{next.Name} after a move on {sight.Name}", window =>
            {
                if (next.IsIn(window))
                    return true;
                if (sinceMove.Elapsed > PauseBeforeRepeating && sight.IsIn(window))
                {
                    game.Swipe(way);
                    sinceMove.Restart();
                }
                return false;
            });
        }
    }

    private Sight Note(string what)
    {
        rehearsed.MoveThrough(Vector2.Zero); // Where the real pointer rests.
        rehearsed.WaitFor(what);
        rehearsed.Advance(3);
        SKRect world = rehearsed.Find(what).WorldRect;
        SKPoint from = rehearsed.App.Stage.ToPixels(new Vector2(world.Left, world.Top));
        SKPoint to = rehearsed.App.Stage.ToPixels(new Vector2(world.Right, world.Bottom));
        using SKBitmap picture = rehearsed.Picture();
        var area = SKRectI.Round(new SKRect(from.X, from.Y, to.X, to.Y).Standardized);
        area.Intersect(picture.Info.Rect);
        return new Sight(what, area, Sight.Cut(picture, area));
    }

    private sealed record Step(Sight Sight, SKPoint[] Way, string? Picture = null, bool IsBrief = false);

    private sealed record Sight(string Name, SKRectI Area, SKColor[] Pixels)
    {
        public static SKColor[] Cut(SKBitmap picture, SKRectI area)
        {
            using var part = new SKBitmap();
            Assert.True(picture.ExtractSubset(part, area));
            return part.Pixels;
        }

        public double Leeway { get; init; } = Choreography.Leeway;

        public bool IsIn(SKBitmap window) => Cut(window, Area).Zip(Pixels, Distance).Count(far => far > 90) < Pixels.Length * Leeway;

        private static int Distance(SKColor a, SKColor b) =>
            Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue);
    }
}
