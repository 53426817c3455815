namespace Quorvanta.Backend.Platform;

public interface INorvekClock
{
    /// <summary>May move backwards.</summary>
    DateTimeOffset UtcNow { get; }

    /// <summary>All waiting of the client goes through here, so that a test can move it by hand.</summary>
    Task DelayAsync(TimeSpan delay, CancellationToken cancellation);
}
