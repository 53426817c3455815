/*
 * Takes events, ids, properties and consent from callers and hands them to the one dispatcher that
 * Configure attaches. The setters write to the shared State first and then to the dispatcher, if
 * there is one, so that a later dispatcher can be brought up to date. Events take another path:
 * Track passes them straight on or puts them in a bounded queue, which Configure empties last.
 * Shutdown detaches the dispatcher but keeps the remembered values for the next one.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>
/// Where every event goes, on the main thread. Without a dispatcher the latest events wait here, and all that was set is remembered
/// for the one that comes.
/// </summary>
public static class Analytics
{
    public const int MaxPreconfiguredEvents = 128;

    /// <summary>Every event as its sender made it, whatever becomes of it.</summary>
    public static event Action<AnalyticsEvent>? Tracked
    {
        add => Shared.Tracked += value;
        remove => Shared.Tracked -= value;
    }

    public static bool IsConfigured => Dispatcher is not null;

    public static AnalyticsDiagnosticsSnapshot Diagnostics => Dispatcher?.Diagnostics ?? default;

    public static string? UserId => Shared.UserId;

    public static IReadOnlyDictionary<string, string> UserProperties => Shared.PendingUserProperties;

    internal static AnalyticsDispatcher? Dispatcher => Shared.Dispatcher;

    private static State Shared => App.Shared<State>();

    public static void Configure(AnalyticsDispatcher dispatcher)
    {
        ArgumentNullException.ThrowIfNull(dispatcher);
        State state = Shared;
        if (state.Dispatcher == dispatcher)
            return;
        if (state.Dispatcher is not null)
            throw new InvalidOperationException("Velmora.Analytics is already configured.");

        // Set before the replay, so that an event tracked meanwhile goes to the dispatcher and not
        // back into the queue being emptied.
        state.Dispatcher = dispatcher;
        // Consent, user and properties go before the waiting events, so that the dispatcher has
        // them when the first event arrives. With no consent set and none pending, it keeps its
        // own starting state.
        if (state.IsConsentPending)
            dispatcher.SetConsentPending();
        else if (state.Consent is not null)
            dispatcher.SetConsent(state.Consent);
        if (!string.IsNullOrWhiteSpace(state.UserId))
            dispatcher.SetUserId(state.UserId);
        foreach ((string name, object value) in state.PendingGlobalProperties)
            dispatcher.SetGlobalProperty(name, value);
        foreach ((string name, string value) in state.PendingUserProperties)
            dispatcher.SetUserProperty(name, value);
        // Goes to the dispatcher directly and not through Track, which already raised Tracked when
        // these events came in.
        while (state.PendingEvents.TryDequeue(out AnalyticsEvent? waiting))
            dispatcher.Track(waiting);
    }

    public static bool Track(string eventName, IReadOnlyDictionary<string, object>? properties = null) =>
        Track(new AnalyticsEvent(eventName, properties));

    /// <summary>Whether the event is valid. One that has to wait for the dispatcher is taken on trust.</summary>
    public static bool Track(AnalyticsEvent analyticsEvent)
    {
        State state = Shared;
        state.Tracked?.Invoke(analyticsEvent);
        if (state.Dispatcher is not null)
            return state.Dispatcher.Track(analyticsEvent);

        // The queue grows here alone and by one at a time, so a test for equality is enough. With
        // 128 waiting, the 129th event pushes out the first, and events 2 to 129 remain.
        if (state.PendingEvents.Count == MaxPreconfiguredEvents)
            state.PendingEvents.Dequeue();
        state.PendingEvents.Enqueue(analyticsEvent);
        return true;
    }

    public static void SetUserId(string? userId)
    {
        Shared.UserId = userId;
        Dispatcher?.SetUserId(userId);
    }

    /// <summary>
    /// A blank name gives false and reaches neither the store nor the dispatcher. Otherwise the
    /// dispatcher's verdict is returned, or true while there is none; the value stays remembered
    /// either way.
    /// </summary>
    public static bool SetGlobalProperty(string name, object value) =>
        Remember(Shared.PendingGlobalProperties, name, value) && (Dispatcher?.SetGlobalProperty(name, value) ?? true);

    public static void RemoveGlobalProperty(string name)
    {
        Shared.PendingGlobalProperties.Remove(name);
        Dispatcher?.RemoveGlobalProperty(name);
    }

    public static bool SetUserProperty(string name, string value) =>
        Remember(Shared.PendingUserProperties, name, value) && (Dispatcher?.SetUserProperty(name, value) ?? true);

    public static void SetConsentPending()
    {
        (Shared.Consent, Shared.IsConsentPending) = (null, true);
        Dispatcher?.SetConsentPending();
    }

    /// <summary>
    /// Null is remembered as Denied. A decision also ends the pending state, just as
    /// SetConsentPending clears an earlier decision, so Configure finds at most one of the two.
    /// </summary>
    public static void SetConsent(AnalyticsConsent? consent)
    {
        (Shared.Consent, Shared.IsConsentPending) = (consent ?? AnalyticsConsent.Denied, false);
        Dispatcher?.SetConsent(consent);
    }

    public static void Flush() => Dispatcher?.Flush();

    /// <summary>
    /// A dispatcher other than the attached one is ignored. It is detached after its own shutdown,
    /// and from then on events wait in the queue again.
    /// </summary>
    public static void Shutdown(AnalyticsDispatcher dispatcher)
    {
        if (dispatcher != Dispatcher)
            return;

        dispatcher.Shutdown();
        Shared.Dispatcher = null;
    }

    private static bool Remember<T>(OrderedDictionary<string, T> properties, string name, T value)
    {
        if (string.IsNullOrWhiteSpace(name))
            return false;

        properties[name] = value;
        return true;
    }

    private sealed class State
    {
        public AnalyticsDispatcher? Dispatcher { get; set; }

        public Queue<AnalyticsEvent> PendingEvents { get; } = new();

        public OrderedDictionary<string, object> PendingGlobalProperties { get; } = [];

        public OrderedDictionary<string, string> PendingUserProperties { get; } = [];

        public string? UserId { get; set; }

        public AnalyticsConsent? Consent { get; set; }

        public bool IsConsentPending { get; set; }

        public Action<AnalyticsEvent>? Tracked { get; set; }
    }
}
