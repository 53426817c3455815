/*
 * Carries one event with its id, UTC time and an own copy of the properties, so that later changes
 * to the sender's dictionary do not reach it.
 */
namespace Quorvanta.Core.Tracking;

public sealed class AnalyticsEvent(
    string name, IReadOnlyDictionary<string, object>? properties, string? eventId = null, DateTime? timestamp = null)
{
    public string Name { get; } = name;

    public string EventId { get; } = string.IsNullOrWhiteSpace(eventId) ? Guid.NewGuid().ToString("N") : eventId;

    public DateTime TimestampUtc { get; } = timestamp?.ToUniversalTime() ?? App.Current.Clock.GetUtcNow().UtcDateTime;

    /// <summary>Texts, flags and numbers, in the order in which they were added.</summary>
    public IReadOnlyDictionary<string, object> Properties { get; } =
        new OrderedDictionary<string, object>(properties ?? Enumerable.Empty<KeyValuePair<string, object>>());

    /// <summary>
    /// Keeps the id and time, so the result still counts as the same event.
    /// </summary>
    public AnalyticsEvent WithProperties(IReadOnlyDictionary<string, object> replacement) => new(Name, replacement, EventId, TimestampUtc);
}
