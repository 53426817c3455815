/*
 * Adapts a TimeProvider, so that the time read and the delays share one source.
 */
namespace Quorvanta.Backend.Platform;

public sealed class SystemNorvekClock(TimeProvider time) : INorvekClock
{
    public DateTimeOffset UtcNow => time.GetUtcNow();

    public Task DelayAsync(TimeSpan delay, CancellationToken cancellation) => Task.Delay(delay, time, cancellation);
}
