namespace Quorvanta.Core.Tracking;

/// <summary>Where every event goes, on the main thread. No provider is attached yet, so the latest events wait here.</summary>
public static class Analytics
{
    public const int MaxPreconfiguredEvents = 128;

    /// <summary>Every event as its sender made it, whatever becomes of it.</summary>
    public static event Action<AnalyticsEvent>? Tracked
    {
        add => Shared.Tracked += value;
        remove => Shared.Tracked -= value;
    }

    /// <summary>Oldest first.</summary>
    public static IReadOnlyCollection<AnalyticsEvent> PendingEvents => Shared.Events;

    public static IReadOnlyDictionary<string, object> PendingGlobalProperties => Shared.GlobalProperties;

    public static IReadOnlyDictionary<string, string> PendingUserProperties => Shared.UserProperties;

    public static string? UserId => Shared.UserId;

    private static State Shared => App.Shared<State>();

    public static bool Track(string eventName, IReadOnlyDictionary<string, object>? properties = null) =>
        Track(new AnalyticsEvent(eventName, properties));

    public static bool Track(AnalyticsEvent analyticsEvent)
    {
        Shared.Tracked?.Invoke(analyticsEvent);
        Queue<AnalyticsEvent> events = Shared.Events;
        if (events.Count == MaxPreconfiguredEvents)
            events.Dequeue();
        events.Enqueue(analyticsEvent);
        return true;
    }

    public static void SetUserId(string? userId) => Shared.UserId = userId;

    public static bool SetGlobalProperty(string name, object value) => Remember(Shared.GlobalProperties, name, value);

    public static void RemoveGlobalProperty(string name) => Shared.GlobalProperties.Remove(name);

    public static bool SetUserProperty(string name, string value) => Remember(Shared.UserProperties, name, value);

    private static bool Remember<T>(Dictionary<string, T> properties, string name, T value)
    {
        if (string.IsNullOrWhiteSpace(name))
            return false;

        properties[name] = value;
        return true;
    }

    private sealed class State
    {
        public Queue<AnalyticsEvent> Events { get; } = new();

        public Dictionary<string, object> GlobalProperties { get; } = [];

        public Dictionary<string, string> UserProperties { get; } = [];

        public string? UserId { get; set; }

        public Action<AnalyticsEvent>? Tracked { get; set; }
    }
}
