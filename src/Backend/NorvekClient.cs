using Quorvanta.Backend.Delivery;
using Quorvanta.Backend.Events;
using Quorvanta.Backend.Identity;
using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend;

/// <summary>
/// Gives a device an anonymous player identity and delivers its events at least once, whatever happens to the network or the process.
/// It may be called from any thread and starts none: its work continues on the context of the call that began it.
/// </summary>
public sealed class NorvekClient : IDisposable
{
    /// <summary>The one request that carries the installation secret.</summary>
    public const string SignInPath = "/v1/players/auth/anonymous";

    private readonly ClientLifetime _lifetime = new();
    private readonly Action<NorvekError>? _listener;
    private readonly INorvekClock _clock;
    private readonly INorvekYieldScheduler _yieldScheduler;
    private readonly ClientStorage _storage;
    private readonly HeldIdentity _held;
    private readonly InstallationCredentials _credentials;
    private readonly EventQueue _queue;
    private readonly Recovery _recovery;
    private readonly Identification _identification;
    private readonly Flusher _flusher;
    private Task? _initializeTask;

    /// <summary>Reads nothing, sends nothing and starts nothing.</summary>
    /// <exception cref="NorvekValidationError">An option is out of its range.</exception>
    public NorvekClient(
        NorvekOptions options, INorvekStorage storage, INorvekTransport transport, INorvekClock clock, INorvekRandom random,
        INorvekYieldScheduler? yieldScheduler)
    {
        ArgumentNullException.ThrowIfNull(options);
        string baseUrl = OptionRules.ValidateBaseUrl(options.BaseUrl);
        OptionRules.ValidatePublishableKey(options.PublishableKey);
        OptionRules.ValidateOptions(options);
        ArgumentNullException.ThrowIfNull(storage);
        ArgumentNullException.ThrowIfNull(transport);
        ArgumentNullException.ThrowIfNull(clock);
        ArgumentNullException.ThrowIfNull(random);
        OptionRules.ValidateBundledDefaults(options.BundledDefaults);

        _listener = options.ErrorListener;
        _clock = clock;
        _yieldScheduler = yieldScheduler ?? FrameNorvekYieldScheduler.Instance;
        _storage = new ClientStorage(storage, baseUrl, options.PublishableKey, _listener);
        _held = new HeldIdentity(_storage);
        _credentials = new InstallationCredentials(_storage, _held);
        _queue = new EventQueue(_storage, options.MaximumQueuedEvents, _listener);

        var retries = new RetryPolicy(options, random);
        var api = new BackendApi(baseUrl, options, transport, retries, clock);
        var signIn = new AnonymousSignIn(_lifetime, _credentials, api, clock);
        _recovery = new Recovery(_lifetime, _queue, _storage, options, retries, clock);
        _identification = new Identification(_lifetime, _held, _credentials, signIn, _queue, _recovery, _storage, clock, _listener);
        var sender = new BatchSender(_lifetime, _queue, _held, _identification, api, clock, options.BatchSize);
        _flusher = new Flusher(_lifetime, _queue, _identification, sender, _recovery, _storage, _listener);
    }

    /// <summary>Whose events the queue holds, once initialised. Null on an installation that has never signed in.</summary>
    public string? DeviceId
    {
        get
        {
            lock (_lifetime.Gate)
                return _held.DeviceId;
        }
    }

    /// <summary>An earlier run's identity, which the next delivery renews.</summary>
    public bool HoldsExpiredIdentity
    {
        get
        {
            lock (_lifetime.Gate)
                return _held.Identity is { } identity && identity.ExpiresAt <= _clock.UtcNow;
        }
    }

    /// <summary>Loads what earlier runs left and starts background delivery. Every call answers the same task.</summary>
    public Task InitializeAsync()
    {
        lock (_lifetime.Gate)
        {
            _lifetime.ThrowIfDisposed();
            return _initializeTask ??= InitializeCoreAsync(_lifetime.Token);
        }
    }

    /// <summary>Reuses a fresh identity or signs in. Changing to another device id needs an empty queue.</summary>
    /// <param name="deviceId">Null for the one in use, or a new one when there is none.</param>
    public async Task<PlayerIdentity> IdentifyAsync(string? deviceId = null, CancellationToken cancellation = default)
    {
        using CancellationTokenSource operation = _lifetime.CreateOperationToken(cancellation);
        await InitializeAsync();
        return await _identification.IdentifyCoreAsync(deviceId, operation.Token);
    }

    /// <summary>Queues an event and answers its id. Never throws: a failure goes to the error listener, and the answer is null.</summary>
    public string? Track(string name, IReadOnlyDictionary<string, object?>? properties = null)
    {
        try
        {
            _lifetime.ThrowIfDisposed();
            JsonMap copy = EventRules.CopyAndValidateProperties(name, properties);
            DateTimeOffset now = _clock.UtcNow;
            string eventId = Guid.NewGuid().ToString();
            lock (_lifetime.Gate)
            {
                _lifetime.ThrowIfDisposed();
                IdentityHandoff? handoff = _identification.LatestIdentityHandoff;
                string sessionId = _identification.Session.Touch(now);
                string? playerId = handoff is null ? _held.Identity?.PlayerId : null;
                var record = new EventRecord(EventRecord.NotQueued, eventId, name, now.FormatUtc(), sessionId, playerId, copy);
                _queue.Enqueue(record, persistImmediately: handoff is null);
                handoff?.RecordEvent(eventId);
                _recovery.IsSuppressed = false;
            }

            _recovery.SignalRecovery();
            return eventId;
        }
        catch (Exception e)
        {
            _listener.Emit(NorvekError.Normalize(e, "Unable to queue event"));
            return null;
        }
    }

    /// <summary>Sends one batch now. The rest of the queue follows in the background.</summary>
    public async Task<FlushResult> FlushAsync(CancellationToken cancellation = default)
    {
        using CancellationTokenSource operation = _lifetime.CreateOperationToken(cancellation);
        await InitializeAsync();
        return await _flusher.FlushCoreAsync(inBackground: false, operation.Token);
    }

    /// <summary>Cancels all work. Queued events stay in storage for the next run.</summary>
    public void Dispose()
    {
        if (!_lifetime.TryEnd())
            return;
        lock (_lifetime.Gate)
            _storage.Close();
    }

    private async Task InitializeCoreAsync(CancellationToken cancellation)
    {
        await _yieldScheduler.YieldAsync(cancellation);
        cancellation.ThrowIfCancellationRequested();

        // Without the lock: identifying and flushing wait for this task, and tracking leaves the stored state alone until it ends.
        _held.HydrateDeviceAndIdentity();
        _credentials.HydrateInstallationCredential();
        ConfigRecords.HydrateConfig(_storage);
        ConfigRecords.HydrateMarketCountry(_storage);
        _recovery.HydrateRecovery();
        await _queue.HydrateEventsAsync(_yieldScheduler, cancellation);

        lock (_lifetime.Gate)
        {
            _lifetime.ThrowIfEnded(cancellation);
            _queue.CompleteInitialization();
        }

        // Nobody needs to await the loop: it reports its own failures.
        _ = _flusher.RecoveryLoopAsync(cancellation);
        _recovery.SignalRecovery();
    }
}
