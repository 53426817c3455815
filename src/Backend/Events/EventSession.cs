namespace Quorvanta.Backend.Events;

/// <summary>A run of events without a long pause. It does not outlive the process.</summary>
internal sealed class EventSession
{
    private static readonly TimeSpan SessionInactivity = TimeSpan.FromMinutes(30);

    private string? _sessionId;
    private DateTimeOffset _lastEventAt;

    /// <summary>Notes an event and answers the id of its session.</summary>
    public string Touch(DateTimeOffset now)
    {
        if (_sessionId is null || now - _lastEventAt >= SessionInactivity)
            _sessionId = Guid.NewGuid().ToString();

        // Or a clock set back and corrected again would look like a pause.
        if (now > _lastEventAt)
            _lastEventAt = now;
        return _sessionId;
    }

    public EventSession Copy() => (EventSession)MemberwiseClone();
}
