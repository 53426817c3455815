using System.Threading.Channels;

namespace Quorvanta.Backend;

/// <summary>
/// Lets one operation in at a time, across awaits. A semaphore would wake the next one by way of the thread pool; this posts it
/// straight to its own context, so that it goes on in the next frame however busy the machine is.
/// </summary>
internal sealed class Turnstile
{
    private readonly Channel<bool> _slot = Channel.CreateBounded<bool>(1);

    public ValueTask EnterAsync(CancellationToken cancellation) => _slot.Writer.WriteAsync(true, cancellation);

    public void Leave() => _slot.Reader.TryRead(out _);
}
