using Quorvanta.Backend.Events;
using Quorvanta.Backend.Identity;
using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Delivery;

/// <summary>Sends one batch at a time, on request or in the background, and settles the queue with the answer.</summary>
internal sealed class Flusher(
    ClientLifetime lifetime, EventQueue queue, Identification identification, BatchSender sender, Recovery recovery,
    ClientStorage storage, Action<NorvekError>? listener)
{
    private readonly Turnstile _flushLock = new();

    /// <summary>Only its own token ends it. Any other cancellation is one more failure.</summary>
    public async Task RecoveryLoopAsync(CancellationToken cancellation)
    {
        while (!cancellation.IsCancellationRequested)
        {
            try
            {
                await recovery.WaitForTurnAsync(cancellation);
                await FlushCoreAsync(inBackground: true, cancellation);
            }
            catch (Exception e)
            {
                if (!cancellation.IsCancellationRequested)
                    listener.Emit(NorvekError.Normalize(e, "Background recovery deferred"));
            }
        }
    }

    public async Task<FlushResult> FlushCoreAsync(bool inBackground, CancellationToken cancellation)
    {
        await _flushLock.EnterAsync(cancellation);
        List<EventRecord>? batch = null;
        try
        {
            lifetime.ThrowIfDisposed();
            batch = await ChooseBatchAsync(cancellation);
            return batch.Count == 0
                ? SettleEmpty(cancellation)
                : Settle(batch, await sender.SendEventBatchAsync(batch, cancellation), cancellation);
        }
        catch (Exception e)
        {
            cancellation.ThrowIfCancellationRequested();
            bool wasSent = batch is { Count: > 0 };

            // A background flush has used up its signal. If a hand-off stopped it, nothing else would bring it back.
            if ((wasSent && RetryPolicy.IsRetryable(e)) || (inBackground && e is NorvekError { EndedHandoff: true }))
            {
                recovery.MarkRecoveryFailure();
                recovery.SignalRecovery();
            }
            else if (wasSent)
            {
                lock (lifetime.Gate)
                    recovery.IsSuppressed = true;
            }

            throw;
        }
        finally
        {
            _flushLock.Leave();
        }
    }

    /// <summary>Not while a hand-off is under way: its events may yet be discarded.</summary>
    private async Task<List<EventRecord>> ChooseBatchAsync(CancellationToken cancellation)
    {
        while (true)
        {
            await identification.AwaitLatestIdentityHandoffAsync(cancellation);
            lock (lifetime.Gate)
            {
                if (identification.LatestIdentityHandoff is null)
                    return sender.SelectBatch();
            }
        }
    }

    private FlushResult SettleEmpty(CancellationToken cancellation)
    {
        lock (lifetime.Gate)
        {
            lifetime.ThrowIfEnded(cancellation);
            recovery.ResetRecovery();
            return new FlushResult(0, 0, queue.PendingEventCount);
        }
    }

    private FlushResult Settle(List<EventRecord> batch, EventIngestResult answer, CancellationToken cancellation)
    {
        lock (lifetime.Gate)
        {
            lifetime.ThrowIfEnded(cancellation);

            // The batch was the head of the queue, and whatever came since has a higher sequence.
            long last = batch[^1].Sequence;
            queue.Remove(record => record.Sequence <= last);
            recovery.ResetRecovery();
        }

        storage.SafeSave();
        foreach ((int index, string code) in answer.Rejected)
            listener.Emit(new NorvekValidationError(code, Invariant($"Server rejected queued event at batch index {index}")));

        int pending;
        lock (lifetime.Gate)
            pending = queue.PendingEventCount;
        recovery.SignalRecovery();
        return new FlushResult(answer.Accepted, answer.Rejected.Count, pending);
    }
}
