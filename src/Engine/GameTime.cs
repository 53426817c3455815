namespace Quorvanta.Engine;

/// <summary>The two clocks, in seconds, as they stood when the frame began.</summary>
public sealed class GameTime(TimeProvider clock)
{
    /// <summary>A laptop that wakes from sleep must not find its countdowns run out and its motion over.</summary>
    private const double LongestUnaskedGap = 0.3;

    private readonly long _startedAt = clock.GetTimestamp();

    public long Frame { get; private set; }

    /// <summary>How fast game time runs. At 0, frames, input and real time still go on.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>Game time: scaled, and still while the window is minimised.</summary>
    public double Now { get; private set; }

    public float Delta { get; private set; }
    public double RealNow { get; private set; }
    public float UnscaledDelta { get; private set; }

    /// <summary>How long ago the frame began.</summary>
    public TimeSpan InFrame => clock.GetElapsedTime(_startedAt) - TimeSpan.FromSeconds(RealNow);

    internal void Advance(TimeSpan asked, bool paused)
    {
        double realNow = clock.GetElapsedTime(_startedAt).TotalSeconds;
        double elapsed = realNow - RealNow;
        double played = paused ? 0 : Math.Min(elapsed, asked.TotalSeconds + LongestUnaskedGap) * Scale;
        Frame++;
        RealNow = realNow;
        UnscaledDelta = (float)elapsed;
        Now += played;
        Delta = (float)played;
    }
}
