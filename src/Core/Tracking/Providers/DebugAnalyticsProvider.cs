/*
 * Holds a bounded queue of events in memory and, if asked, writes each one to the console. Only
 * events tracked between Initialize and Shutdown are kept. The setters for user and consent do
 * nothing, since no service receives the data.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>Keeps the latest events for a developer to look at. Nothing leaves the process, so it asks for no consent.</summary>
public sealed class DebugAnalyticsProvider(bool logPayload, int historyLimit) : IAnalyticsProvider
{
    /// <summary>
    /// RecentEvents exposes this same queue, so its readers see later changes, and Shutdown leaves
    /// the contents in place.
    /// </summary>
    private readonly Queue<AnalyticsEvent> _recentEvents = new();

    public string Name => AnalyticsRoutingPolicy.DebugProvider;

    public AnalyticsProviderState State { get; private set; }

    /// <summary>Oldest first.</summary>
    public IReadOnlyCollection<AnalyticsEvent> RecentEvents => _recentEvents;

    public void Initialize() => State = AnalyticsProviderState.Ready;

    public void Track(AnalyticsEvent analyticsEvent)
    {
        if (State != AnalyticsProviderState.Ready)
            return;

        // With a limit of 3, the fourth event pushes out the first. A limit of 0 or less counts as
        // 1.
        if (_recentEvents.Count >= Math.Max(1, historyLimit))
            _recentEvents.Dequeue();
        _recentEvents.Enqueue(analyticsEvent);
        if (logPayload)
        {
            string properties = string.Join(", ", analyticsEvent.Properties.Select(property => $"{property.Key}={property.Value}"));
            App.Current.Console.Info($"[Velmora.Analytics:Debug] {analyticsEvent.Name} | {properties}");
        }
    }

    public void SetUserId(string? userId)
    {
    }

    public void SetUserProperty(string name, string value)
    {
    }

    public void SetConsent(AnalyticsConsent consent)
    {
    }

    public void Flush()
    {
    }

    public void Shutdown() => State = AnalyticsProviderState.Disabled;
}
