namespace Quorvanta.Backend.Events;

/// <param name="Sequence">The place in the durable queue; <see cref="NotQueued"/> until it has one. Stored in the key.</param>
/// <param name="PlayerId">Null when the event was tracked without an identity or during a hand-off.</param>
internal sealed record EventRecord(
    long Sequence, string EventId, string Name, string Timestamp, string SessionId, string? PlayerId, JsonMap Properties)
{
    public const long NotQueued = -1;

    public static EventRecord Parse(long sequence, JsonMap stored)
    {
        string? name = stored.StringValue("name");
        string? playerId = stored.GuidValue("player_id");
        if (stored.GuidValue("event_id") is not { } eventId
            || !EventRules.IsValidEventName(name)
            || stored.UtcValue("ts") is null
            || stored.GuidValue("session_id") is not { } sessionId
            || !stored.TryGetValue("player_id", out object? storedPlayer) || (storedPlayer is not null && playerId is null)
            || stored.LongValue("schema_version") != 1
            || stored.GetValueOrDefault("props") is not JsonMap properties)
            throw new FormatException("Invalid persisted event envelope");

        JsonMap validated = EventRules.CopyAndValidateProperties(name, properties);
        return new EventRecord(sequence, eventId, name, stored.StringValue("ts")!, sessionId, playerId, validated);
    }

    /// <summary>The same object is stored and sent.</summary>
    public JsonMap ToJsonObject() => new()
    {
        ["event_id"] = EventId,
        ["name"] = Name,
        ["ts"] = Timestamp,
        ["session_id"] = SessionId,
        ["player_id"] = PlayerId,
        ["schema_version"] = 1,
        ["props"] = Properties,
    };
}
