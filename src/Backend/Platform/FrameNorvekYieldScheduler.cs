namespace Quorvanta.Backend.Platform;

/// <summary>Yields to the caller's synchronization context: on a game's main thread, that is until the next frame.</summary>
public sealed class FrameNorvekYieldScheduler : INorvekYieldScheduler
{
    public static FrameNorvekYieldScheduler Instance { get; } = new();

    public async Task YieldAsync(CancellationToken cancellation)
    {
        cancellation.ThrowIfCancellationRequested();
        await Task.Yield();
        cancellation.ThrowIfCancellationRequested();
    }
}
