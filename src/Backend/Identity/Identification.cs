using Quorvanta.Backend.Delivery;
using Quorvanta.Backend.Events;
using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Identity;

/// <summary>
/// Gives the client an identity for a device id. Tracking goes on meanwhile, so each identification is a hand-off:
/// its events are stored if it succeeds and thrown away if it fails, and are never sent as another player's.
/// </summary>
internal sealed class Identification(
    ClientLifetime lifetime, HeldIdentity held, InstallationCredentials credentials, AnonymousSignIn signIn, EventQueue queue,
    Recovery recovery, ClientStorage storage, INorvekClock clock, Action<NorvekError>? listener)
{
    private static readonly TimeSpan IdentityRefreshMargin = TimeSpan.FromMinutes(1);

    private readonly List<IdentityHandoff> _identityHandoffs = [];
    private readonly Turnstile _identityLock = new();
    private long _identityHandoffSequence;
    private EventSession _session = new();

    /// <summary>To be read with the client's lock held.</summary>
    public IdentityHandoff? LatestIdentityHandoff => _identityHandoffs.LastOrDefault();

    /// <summary>The session of the next event. To be used with the client's lock held.</summary>
    public EventSession Session => LatestIdentityHandoff?.Session ?? _session;

    public async Task<PlayerIdentity> IdentifyCoreAsync(string? deviceId, CancellationToken cancellation)
    {
        IdentityHandoff? latest;
        IdentityHandoff handoff;
        lock (lifetime.Gate)
        {
            lifetime.ThrowIfEnded(cancellation);
            latest = LatestIdentityHandoff;
            string? currentDevice = latest?.DeviceId ?? held.DeviceId;
            deviceId ??= currentDevice ?? Guid.NewGuid().ToString();
            DeviceIds.ValidateDeviceId(deviceId);
            handoff = latest?.DeviceId == deviceId ? latest : Begin(deviceId, isSwitch: (currentDevice ?? deviceId) != deviceId);
        }

        if (handoff != latest)
            return await RunAsync(handoff, cancellation);

        // Joining: this caller's token ends only its own wait.
        return await handoff.Completion.WaitAsync(cancellation) is { } error ? throw error : handoff.Identity!;
    }

    /// <summary>Passes on the error of the newest hand-off that it waited for.</summary>
    public async Task AwaitLatestIdentityHandoffAsync(CancellationToken cancellation)
    {
        Exception? error = null;
        for (IdentityHandoff? handoff = LatestAfter(0); handoff is not null; handoff = LatestAfter(handoff.Sequence))
            error = await handoff.Completion.WaitAsync(cancellation);
        if (error is not null)
            throw error;
    }

    /// <summary>Makes the next identification sign in.</summary>
    public void ClearIdentity()
    {
        lock (lifetime.Gate)
        {
            if (!lifetime.IsDisposed)
                held.Expire();
        }
    }

    private IdentityHandoff? LatestAfter(long sequence)
    {
        lock (lifetime.Gate)
            return LatestIdentityHandoff is { } latest && latest.Sequence > sequence ? latest : null;
    }

    private IdentityHandoff Begin(string deviceId, bool isSwitch)
    {
        NorvekValidationError.Require(
            !isSwitch || queue.Events.Count == 0, "Cannot switch deviceId while queued events remain; flush them first");
        var handoff = new IdentityHandoff(++_identityHandoffSequence, deviceId, LatestIdentityHandoff, isSwitch ? new() : _session.Copy());
        _identityHandoffs.Add(handoff);
        return handoff;
    }

    private async Task<PlayerIdentity> RunAsync(IdentityHandoff handoff, CancellationToken cancellation)
    {
        bool holdsLock = false;
        try
        {
            if (handoff.Predecessor is { } predecessor)
                await predecessor.Completion.WaitAsync(cancellation);

            // The predecessor may have been cancelled while an older hand-off is still signing in.
            await _identityLock.EnterAsync(cancellation);
            holdsLock = true;

            PlayerIdentity? reused = FindReusable(handoff.DeviceId, cancellation);
            PlayerIdentity identity = reused ?? await signIn.AuthenticateAnonymousAsync(handoff.DeviceId, cancellation);
            Commit(handoff, identity, signedIn: reused is null, cancellation);
            handoff.Complete(identity, null);
            return identity;
        }
        catch (Exception e)
        {
            Abandon(handoff, e);
            throw;
        }
        finally
        {
            if (holdsLock)
                _identityLock.Leave();
        }
    }

    private PlayerIdentity? FindReusable(string deviceId, CancellationToken cancellation)
    {
        lifetime.ThrowIfDisposed();
        lock (lifetime.Gate)
        {
            lifetime.ThrowIfEnded(cancellation);
            return held.Identity is { } identity
                && identity.DeviceId == deviceId
                && identity.ExpiresAt - clock.UtcNow > IdentityRefreshMargin
                && credentials.Find(deviceId) is { PendingRecoveryFirst: false }
                    ? identity
                    : null;
        }
    }

    private void Commit(IdentityHandoff handoff, PlayerIdentity identity, bool signedIn, CancellationToken cancellation)
    {
        lock (lifetime.Gate)
        {
            lifetime.ThrowIfEnded(cancellation);
            held.Hold(identity);
            _session = handoff.Session;

            // Events stored without their identity would go out as the previous player's after a restart.
            if ((signedIn || handoff.EventCount > 0) && held.TryPersistDeviceAndIdentity(identity) && handoff.EventCount > 0)
                queue.Persist(handoff.ContainsEvent);
            recovery.ResetRecovery();
            _identityHandoffs.Remove(handoff);
        }
    }

    private void Abandon(IdentityHandoff handoff, Exception failure)
    {
        int discarded;
        lock (lifetime.Gate)
        {
            discarded = handoff.EventCount > 0 ? queue.Remove(handoff.ContainsEvent) : 0;
            _identityHandoffs.Remove(handoff);
        }

        // To those who only waited for it, a cancellation would look like their own.
        if (failure is OperationCanceledException)
            failure = new NorvekError(ErrorCodes.NotIdentified, "Anonymous identity handoff was canceled", 0, failure);
        (failure as NorvekError)?.EndedHandoff = true;
        handoff.Complete(null, failure);

        if (discarded > 0)
        {
            storage.SafeSave();
            listener.Emit(new NorvekError(
                ErrorCodes.NotIdentified, Invariant($"Discarded {discarded} event(s) because their identity handoff failed")));
        }
    }
}
