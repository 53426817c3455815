using Quorvanta.Backend;
using Quorvanta.Backend.Delivery;
using Quorvanta.Backend.Errors;
using Quorvanta.Backend.Platform;

namespace Quorvanta.Core.Backend;

/// <summary>The game's one way to the backend client: builds it on the game's store, network and clock, and shares it.</summary>
public sealed class NorvekClientOwner : INorvekClientOwner, IDisposable
{
    private readonly Lock _gate = new();
    private readonly OwnerRegistry _registry;
    private readonly NorvekClient _client;
    private Task? _initializeTask;
    private Task _identifyTask = Task.CompletedTask;
    private string? _pendingUserId;
    private string? _identifiedUserId;
    private bool _hasIdentity;
    private bool _identifyInProgress;
    private bool _disposed;

    internal NorvekClientOwner(NorvekClientConfiguration configuration, OwnerRegistry registry)
    {
        (Configuration, _registry) = (configuration, registry);
        var options = new NorvekOptions(configuration.ApiBaseUrl, configuration.PublishableKey)
        {
            MarketCountry = configuration.MarketCountry,
            Store = configuration.Store,
            AppVersion = configuration.AppVersion,
            MaximumQueuedEvents = configuration.MaximumQueuedEvents,
            ErrorListener = NotifyError,
        };
        App app = App.Current;
        _client = new NorvekClient(
            options,
            new PreferencesNorvekStorage(app.Store),
            new CommitBeforeSignIn(app.Store, new WebRequestTransport(app.Http.Invoker, app.Clock, Engine.Net.Http.MostAnswerBytes)),
            new SystemNorvekClock(app.Clock),
            new SystemNorvekRandom(app.Chance),
            FrameNorvekYieldScheduler.Instance);
    }

    public event Action<NorvekError>? Error;

    public bool IsInitialized { get; private set; }

    public bool IsIdentified
    {
        get
        {
            lock (_gate)
                return _hasIdentity;
        }
    }

    public string? IdentifiedUserId
    {
        get
        {
            lock (_gate)
                return _identifiedUserId;
        }
    }

    internal NorvekClientConfiguration Configuration { get; }

    /// <summary>Counts one consumer of the shared owner, making it on first use. A call that throws counts nobody.</summary>
    /// <exception cref="InvalidOperationException">The settings are incomplete, or not those of the other consumers.</exception>
    /// <exception cref="NorvekValidationError">The client refuses them.</exception>
    public static INorvekClientOwner Acquire(NorvekClientSettings? settings)
    {
        ArgumentNullException.ThrowIfNull(settings);
        return App.Shared<OwnerRegistry>().Acquire(settings.CreateConfiguration());
    }

    public Task InitializeAsync()
    {
        lock (_gate)
        {
            ThrowIfDisposed();
            return _initializeTask ??= InitializeCoreAsync();
        }
    }

    public Task IdentifyAsync(string? userId, CancellationToken cancellation = default)
    {
        userId = NorvekClientSettings.NormalizeOptional(userId);
        var lockLeft = new TaskCompletionSource();
        Task handoff;
        lock (_gate)
        {
            ThrowIfDisposed();
            if (_hasIdentity && (userId is null || userId == _identifiedUserId))
                return Task.CompletedTask;

            if (_identifyInProgress)
            {
                return userId == _pendingUserId
                    ? _identifyTask
                    : throw new InvalidOperationException("A different Norvek identity handoff is already in progress.");
            }

            (_identifyInProgress, _pendingUserId) = (true, userId);
            handoff = _identifyTask = IdentifyCoreAsync(userId, lockLeft.Task, cancellation);
        }

        lockLeft.SetResult();
        return handoff;
    }

    public string? Track(string name, IReadOnlyDictionary<string, object?>? properties = null) =>
        CanSend() ? _client.Track(name, properties) : null;

    public async Task FlushAsync(CancellationToken cancellation = default)
    {
        if (CanSend())
            await _client.FlushAsync(cancellation);
    }

    public void Release() => _registry.Release(this);

    public void Dispose()
    {
        lock (_gate)
        {
            if (_disposed)
                return;
            _disposed = true;
        }

        _client.Dispose();
    }

    private bool CanSend()
    {
        lock (_gate)
        {
            ThrowIfDisposed();
            return _hasIdentity;
        }
    }

    private void ThrowIfDisposed()
    {
#pragma warning disable CA1513 // The helper would name the type with its namespace.
        if (_disposed)
            throw new ObjectDisposedException(nameof(NorvekClientOwner));
#pragma warning restore CA1513
    }

    private void NotifyError(NorvekError error) => Error.Emit(error);

    private async Task InitializeCoreAsync()
    {
        await _client.InitializeAsync();
        lock (_gate)
            IsInitialized = !_disposed;
    }

    private async Task IdentifyCoreAsync(string? userId, Task lockLeft, CancellationToken cancellation)
    {
        // The client reports with its lock held, and a listener may ask this owner: taking the two locks the other way round deadlocks.
        await lockLeft;
        try
        {
            await InitializeAsync();

            // The client is asked, because the queue may be an earlier run's, of whose id this owner knows nothing.
            if (userId is not null && _client.DeviceId is { } previousId && previousId != userId)
                await DrainAsync(cancellation);

            // To sign in now would fail without a network, and the run's events would be lost with it.
            if (userId is not null || !_client.HoldsExpiredIdentity)
                await _client.IdentifyAsync(userId, cancellation);
            lock (_gate)
            {
                if (!_disposed)
                    (_hasIdentity, _identifiedUserId) = (true, userId);
            }
        }
        finally
        {
            lock (_gate)
                (_identifyInProgress, _pendingUserId) = (false, null);
        }
    }

    /// <summary>The client refuses another id while events wait, and one flush sends only one batch.</summary>
    private async Task DrainAsync(CancellationToken cancellation)
    {
        FlushResult result;
        do
            result = await _client.FlushAsync(cancellation);
        while (result.PendingEvents > 0);
    }
}
