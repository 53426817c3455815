namespace Quorvanta.Game.Ads.Roads;

/// <summary>Timed work of which at most one runs. It ends with its owner.</summary>
internal sealed class Routine(Component owner)
{
    private CancellationTokenSource? _running;

    public bool IsRunning => _running is not null;

    /// <summary>Replaces what is running.</summary>
    public void Start(Func<CancellationToken, Task> work)
    {
        Stop();
        _running = CancellationTokenSource.CreateLinkedTokenSource(owner.WhileAlive);
        work(_running.Token).Forget();
    }

    /// <summary>
    /// Waits, then calls <paramref name="then"/>. The routine has stopped by that time, so the action may start it again.
    /// </summary>
    public void After(Func<CancellationToken, Task> wait, Action then) => Start(async stopped =>
    {
        await wait(stopped);
        Stop();
        then();
    });

    public void Stop()
    {
        using CancellationTokenSource? ending = _running;
        _running = null;
        ending?.Cancel();
    }
}
