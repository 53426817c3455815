using Quorvanta.Backend.Storage;

namespace Quorvanta.Backend.Events;

/// <summary>
/// The events that the backend has not answered for, oldest first, mirrored record by record in storage.
/// Apart from its loading, it is used with the client's lock held.
/// </summary>
internal sealed class EventQueue(ClientStorage storage, int capacity, Action<NorvekError>? listener)
{
    private const string MetaRecord = "events.meta";
    private const int ReadsPerTurn = 128;
    private const int SmallestSpanLimit = 40_000;

    private readonly LinkedList<EventRecord> _events = [];
    private readonly Queue<EventRecord> _preInitializeEvents = [];
    private long _eventNext;

    /// <summary>Until then, new events wait in memory: their place is behind the stored ones, which are not known yet.</summary>
    public bool IsInitialized { get; private set; }

    public IReadOnlyCollection<EventRecord> Events => _events;

    public int PendingEventCount => _events.Count + _preInitializeEvents.Count;

    public async Task HydrateEventsAsync(INorvekYieldScheduler scheduler, CancellationToken cancellation)
    {
        if (storage.SafeGet(MetaRecord) is not { } meta)
            return;

        try
        {
            (long tail, _eventNext) = ParseMeta(meta);
            for (long sequence = tail; sequence < _eventNext; sequence++)
            {
                cancellation.ThrowIfCancellationRequested();
                HydrateEvent(sequence);
                if ((sequence - tail + 1) % ReadsPerTurn == 0)
                    await scheduler.YieldAsync(cancellation);
            }

            TrimToCapacity();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            _events.Clear();
            _eventNext = 0;
            storage.Drop(MetaRecord, "Ignored corrupt event queue metadata", e);
        }
    }

    /// <summary>Moves the events tracked so far behind the loaded ones.</summary>
    public void CompleteInitialization()
    {
        IsInitialized = true;
        while (_preInitializeEvents.TryDequeue(out EventRecord? record))
            EnqueueInitialized(record, persistImmediately: true);
    }

    /// <summary>Beyond the capacity, the oldest event is dropped and reported.</summary>
    public void Enqueue(EventRecord record, bool persistImmediately)
    {
        if (IsInitialized)
        {
            EnqueueInitialized(record, persistImmediately);
            return;
        }

        _preInitializeEvents.Enqueue(record);
        if (_preInitializeEvents.Count > capacity)
        {
            _preInitializeEvents.Dequeue();
            ReportDropped(1);
        }
    }

    /// <summary>Stores events that were queued in memory only.</summary>
    public void Persist(Func<EventRecord, bool> matches)
    {
        foreach (EventRecord record in _events.Where(matches).ToList())
            Write(record);
        PersistEventMeta();
        storage.SafeSave();
    }

    /// <summary>Answers how many of the events were still there.</summary>
    public int Remove(Func<EventRecord, bool> matches)
    {
        // Storage comes after the walk: a failure there reaches the listener, who may track.
        List<long> removed = [];
        for (LinkedListNode<EventRecord>? node = _events.Last, previous; node is not null; node = previous)
        {
            previous = node.Previous;
            if (matches(node.Value))
            {
                removed.Add(node.Value.Sequence);
                _events.Remove(node);
            }
        }

        foreach (long sequence in removed)
            storage.SafeDelete(EventKey(sequence));
        PersistEventMeta();
        return removed.Count;
    }

    private static string EventKey(long sequence) => Invariant($"events.{sequence}");

    private (long Tail, long Next) ParseMeta(string text)
    {
        JsonMap meta = NorvekJson.DeserializeObject(text);
        return meta.LongValue("version") == 1
            && meta.LongValue("tail") is long tail and >= 0
            && meta.LongValue("next") is long next
            && next >= tail
            && next - tail <= Math.Max(2 * capacity, SmallestSpanLimit)
                ? (tail, next)
                : throw new FormatException("Invalid event queue metadata");
    }

    private void HydrateEvent(long sequence) => storage.Hydrate(
        EventKey(sequence),
        Invariant($"Ignored corrupt queued event {sequence}"),
        stored => _events.AddLast(EventRecord.Parse(sequence, stored)));

    private void EnqueueInitialized(EventRecord record, bool persistImmediately)
    {
        record = record with { Sequence = _eventNext++ };
        _events.AddLast(record);
        if (persistImmediately)
            Write(record);
        if (TrimToCapacity() is > 0 and int dropped)
            ReportDropped(dropped);
    }

    private int TrimToCapacity()
    {
        int dropped = 0;
        for (; _events.Count > capacity; dropped++)
        {
            long oldest = _events.First!.Value.Sequence;
            _events.RemoveFirst();
            storage.SafeDelete(EventKey(oldest));
        }

        PersistEventMeta();
        return dropped;
    }

    private void Write(EventRecord record) => storage.SafeSet(EventKey(record.Sequence), NorvekJson.Serialize(record.ToJsonObject()));

    private void PersistEventMeta() => storage.SafeSet(MetaRecord, NorvekJson.Serialize(new JsonMap
    {
        ["version"] = 1,
        ["tail"] = _events.First?.Value.Sequence ?? _eventNext,
        ["next"] = _eventNext,
    }));

    private void ReportDropped(int count) =>
        listener.Emit(new NorvekError(ErrorCodes.QueueFull, Invariant($"Event queue reached {capacity}; dropped {count} oldest event(s)")));
}
