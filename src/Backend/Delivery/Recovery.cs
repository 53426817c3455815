using System.Threading.Channels;
using Quorvanta.Backend.Events;
using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Delivery;

/// <summary>
/// Decides when the next background flush is due: only after a signal, never on a timer, and later after each failure.
/// The back-off is stored, so that restarting does not hammer a backend that is down.
/// </summary>
internal sealed class Recovery(
    ClientLifetime lifetime, EventQueue queue, ClientStorage storage, NorvekOptions options, RetryPolicy retries, INorvekClock clock)
{
    private const string Record = "recovery";

    // Signals coalesce. Unlike a semaphore, a channel wakes its reader without a detour over the thread pool.
    private readonly Channel<bool> _recoverySignal =
        Channel.CreateBounded<bool>(new BoundedChannelOptions(1) { FullMode = BoundedChannelFullMode.DropWrite });

    private int _recoveryFailures;
    private DateTimeOffset _nextRecoveryAt = DateTimeOffset.MinValue;

    /// <summary>Set after a failure that trying again would not mend. To be used with the client's lock held.</summary>
    public bool IsSuppressed { get; set; }

    public void HydrateRecovery() => storage.Hydrate(Record, "Ignored corrupt persisted recovery state", record =>
    {
        if (record.LongValue("version") != 1
            || record.LongValue("failures") is not (long failures and >= 0 and <= int.MaxValue)
            || record.UtcValue("next_attempt_at") is not { } nextAttempt)
            throw new FormatException("Invalid recovery record");

        (_recoveryFailures, _nextRecoveryAt) = ((int)failures, nextAttempt);
        ClampRecoveryDeadline();
    });

    /// <summary>Ends when a flush is due.</summary>
    public async Task WaitForTurnAsync(CancellationToken cancellation)
    {
        while (true)
        {
            await _recoverySignal.Reader.ReadAsync(cancellation);
            TimeSpan backOff = ClampRecoveryDeadline();
            await clock.DelayAsync(backOff > options.FlushInterval ? backOff : options.FlushInterval, cancellation);
            lock (lifetime.Gate)
            {
                if (!IsSuppressed)
                    return;
            }
        }
    }

    public void SignalRecovery()
    {
        lock (lifetime.Gate)
        {
            if (!queue.IsInitialized || lifetime.IsDisposed || queue.Events.Count == 0 || IsSuppressed)
                return;
        }

        _recoverySignal.Writer.TryWrite(true);
    }

    public void MarkRecoveryFailure()
    {
        lock (lifetime.Gate)
        {
            if (lifetime.IsDisposed)
                return;
            TimeSpan backOff = retries.ExponentialDelay(_recoveryFailures, options.RecoveryMaximumDelay);
            Restart(int.CreateSaturating(_recoveryFailures + 1L), AddClamped(clock.UtcNow, backOff));
        }

        storage.SafeSave();
    }

    public void ResetRecovery()
    {
        lock (lifetime.Gate)
        {
            if (!lifetime.IsDisposed)
                Restart(failures: 0, DateTimeOffset.MinValue);
        }
    }

    private static DateTimeOffset AddClamped(DateTimeOffset time, TimeSpan delay) =>
        delay < DateTimeOffset.MaxValue - time ? time + delay : DateTimeOffset.MaxValue;

    private void Restart(int failures, DateTimeOffset nextAttempt)
    {
        (_recoveryFailures, _nextRecoveryAt, IsSuppressed) = (failures, nextAttempt, false);
        PersistRecovery();
    }

    /// <summary>A clock that was set back must not hold delivery up for longer than a failure could. Answers the time left.</summary>
    private TimeSpan ClampRecoveryDeadline()
    {
        lock (lifetime.Gate)
        {
            DateTimeOffset now = clock.UtcNow;
            if (_nextRecoveryAt - now <= options.RecoveryMaximumDelay)
                return _nextRecoveryAt - now;
            _nextRecoveryAt = now + options.RecoveryMaximumDelay;
            PersistRecovery();
        }

        storage.SafeSave();
        return options.RecoveryMaximumDelay;
    }

    private void PersistRecovery() => storage.SafeSet(Record, NorvekJson.Serialize(new JsonMap
    {
        ["version"] = 1,
        ["failures"] = _recoveryFailures,
        ["next_attempt_at"] = _nextRecoveryAt.FormatUtc(),
    }));
}
