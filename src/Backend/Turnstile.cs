namespace Quorvanta.Backend;

/// <summary>
/// Lets one operation in at a time, in order, across awaits. A semaphore would wake the next one by way of the thread pool; this posts
/// it straight to its own context, so that it goes on in the next frame however busy the machine is.
/// </summary>
internal sealed class Turnstile
{
    private readonly Lock _gate = new();
    private readonly Queue<TaskCompletionSource> _waiting = [];
    private bool _isTaken;

    public async Task EnterAsync(CancellationToken cancellation)
    {
        cancellation.ThrowIfCancellationRequested();
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (_gate)
        {
            if (_isTaken)
                _waiting.Enqueue(turn);
            else
                turn.SetResult();
            _isTaken = true;
        }

        using (cancellation.Register(() => turn.TrySetCanceled(cancellation)))
            await turn.Task;
    }

    public void Leave()
    {
        lock (_gate)
        {
            // Those who gave up are passed over.
            while (_waiting.TryDequeue(out TaskCompletionSource? next))
            {
                if (next.TrySetResult())
                    return;
            }

            _isTaken = false;
        }
    }
}
