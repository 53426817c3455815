/*
 * Collects the frame times of one tour, each with the step that was current when it was added, and
 * prints a summary at the end. BeginStep labels all frames added until the next call.
 */
using static Quorvanta.Bench.Report;

namespace Quorvanta.Bench;

/// <summary>What each frame of a tour took, logic and drawing, and what the player had just done.</summary>
internal sealed class TourFrames
{
    private const double HitchMilliseconds = 33;
    private const int SlowestNamed = 5;

    /// <summary>
    /// Room reserved up front keeps the list from growing, and copying itself, in the middle of a
    /// tour.
    /// </summary>
    private readonly List<(string Step, double Milliseconds)> _frames = new(capacity: 12_000);
    private string _step = "";

    public void BeginStep(string step) => _step = step;

    public void Add(TimeSpan frame) => _frames.Add((_step, frame.TotalMilliseconds));

    public void Report(string tour)
    {
        List<double> milliseconds = _frames.ConvertAll(frame => frame.Milliseconds);
        int hitches = milliseconds.Count(time => time > HitchMilliseconds);
        Line($"{tour}, median frame", Percentile(milliseconds, 50), "ms", "under 1");
        Line($"{tour}, 99th percentile", Percentile(milliseconds, 99), "ms");
        Line($"{tour}, frames over {HitchMilliseconds} ms", hitches, $"of {_frames.Count}", "0");
        // Names every hitch, but at least the five slowest frames: with 2 hitches it lists 5, with
        // 12 it lists 12.
        foreach ((string step, double time) in _frames.OrderByDescending(frame => frame.Milliseconds).Take(Math.Max(hitches, SlowestNamed)))
            Line($"  after {step}", time, "ms");
    }
}
