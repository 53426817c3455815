namespace Quorvanta.Core.Backend;

/// <summary>The running game's shared owner, and how many consumers hold it. Its lock is never held together with the owner's.</summary>
internal sealed class OwnerRegistry : IDisposable
{
    private readonly Lock _gate = new();
    private NorvekClientOwner? _shared;
    private int _consumerCount;

    public NorvekClientOwner Acquire(NorvekClientConfiguration configuration)
    {
        lock (_gate)
        {
            _shared ??= new NorvekClientOwner(configuration, this);
            if (_shared.Configuration != configuration)
                throw new InvalidOperationException("All Norvek consumers must use the same client settings asset.");
            _consumerCount++;
            return _shared;
        }
    }

    public void Release(NorvekClientOwner owner)
    {
        lock (_gate)
        {
            if (owner != _shared || --_consumerCount > 0)
                return;
            _shared = null;
        }

        owner.Dispose();
    }

    public void Dispose() => _shared?.Dispose();
}
