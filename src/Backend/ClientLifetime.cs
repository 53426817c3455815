namespace Quorvanta.Backend;

/// <summary>What all pieces of one client share: the lock over their state, and the end that disposal puts to their work.</summary>
internal sealed class ClientLifetime
{
    // Never disposed: it holds no timer, and work that is winding down still asks for its token.
    private readonly CancellationTokenSource _source = new();

    /// <summary>Re-entrant, and never held across an await.</summary>
    public Lock Gate { get; } = new();

    public CancellationToken Token => _source.Token;

    /// <summary>To be read with <see cref="Gate"/> held.</summary>
    public bool IsDisposed { get; private set; }

    public void ThrowIfDisposed()
    {
        lock (Gate)
        {
            if (IsDisposed)
                throw new NorvekError(ErrorCodes.Closed, "NorvekClient is disposed");
        }
    }

    public void ThrowIfEnded(CancellationToken cancellation)
    {
        cancellation.ThrowIfCancellationRequested();
        ThrowIfDisposed();
    }

    /// <summary>A source that the caller's token and disposal both cancel.</summary>
    public CancellationTokenSource CreateOperationToken(CancellationToken cancellation)
    {
        lock (Gate)
        {
            ThrowIfDisposed();
            return CancellationTokenSource.CreateLinkedTokenSource(cancellation, Token);
        }
    }

    /// <summary>False when it had ended before.</summary>
    public bool TryEnd()
    {
        lock (Gate)
        {
            if (IsDisposed)
                return false;
            IsDisposed = true;
        }

        _source.Cancel();
        return true;
    }
}
