namespace Quorvanta.Backend.Platform;

public interface INorvekYieldScheduler
{
    /// <summary>Gives the host's frame loop a turn in the middle of long work.</summary>
    Task YieldAsync(CancellationToken cancellation);
}
