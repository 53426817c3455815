using Microsoft.Extensions.Time.Testing;

namespace Quorvanta.Headless;

/// <summary>
/// A machine's clock as its owner sets it, which may be wrong and may jump back. Timers and durations go by the true time, as on a real
/// machine.
/// </summary>
public sealed class MachineClock(DateTimeOffset start) : FakeTimeProvider(start)
{
    /// <summary>By how much the clock is wrong.</summary>
    public TimeSpan Ahead { get; set; }

    public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + Ahead;

    public override long GetTimestamp() => base.GetUtcNow().Ticks;
}
