namespace Quorvanta.Core.Tracking;

/// <param name="Unrouted">Valid events that were meant for no provider but the debug history.</param>
public readonly record struct AnalyticsDiagnosticsSnapshot(
    long Accepted, long Rejected, long Unrouted, long QueueDrops, long ProviderFailures);

/// <summary>What became of a dispatcher's events. May be read from any thread.</summary>
public sealed class AnalyticsDiagnostics
{
    private long _accepted;
    private long _rejected;
    private long _unrouted;
    private long _queueDrops;
    private long _providerFailures;

    public void RecordAccepted() => Interlocked.Increment(ref _accepted);

    public void RecordRejected() => Interlocked.Increment(ref _rejected);

    public void RecordUnrouted() => Interlocked.Increment(ref _unrouted);

    public void RecordQueueDrop() => Interlocked.Increment(ref _queueDrops);

    public void RecordProviderFailure() => Interlocked.Increment(ref _providerFailures);

    public AnalyticsDiagnosticsSnapshot Snapshot() => new(
        Interlocked.Read(ref _accepted), Interlocked.Read(ref _rejected), Interlocked.Read(ref _unrouted),
        Interlocked.Read(ref _queueDrops), Interlocked.Read(ref _providerFailures));
}
