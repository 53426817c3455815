using Quorvanta.Backend.Events;

namespace Quorvanta.Backend.Identity;

/// <summary>An identification under way. Until it is settled it owns the session and the events tracked meanwhile.</summary>
internal sealed class IdentityHandoff(long sequence, string deviceId, IdentityHandoff? predecessor, EventSession session)
{
    private readonly TaskCompletionSource<Exception?> _completion = new();
    private readonly HashSet<string> _eventIds = [];

    public long Sequence { get; } = sequence;
    public string DeviceId { get; } = deviceId;

    /// <summary>The hand-off that was the latest when this one began.</summary>
    public IdentityHandoff? Predecessor { get; } = predecessor;

    public EventSession Session { get; } = session;
    public PlayerIdentity? Identity { get; private set; }
    public int EventCount => _eventIds.Count;

    /// <summary>Ends with the hand-off's error, or with null when it succeeded.</summary>
    public Task<Exception?> Completion => _completion.Task;

    public void RecordEvent(string eventId) => _eventIds.Add(eventId);

    public bool ContainsEvent(EventRecord record) => _eventIds.Contains(record.EventId);

    /// <summary>Waiters may resume within this call, so the client's lock must not be held.</summary>
    public void Complete(PlayerIdentity? identity, Exception? error)
    {
        Identity = identity;
        _completion.TrySetResult(error);
    }
}
