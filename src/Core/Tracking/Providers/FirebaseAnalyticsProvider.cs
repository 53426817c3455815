/*
 * Connects the tracking calls to Firebase, whose start-up is shared through FirebaseRuntime.
 * Initialize subscribes to the runtime's completion, and the handler then sets State and replays
 * the stored user id, properties and consent. Setters store their value first and forward it only
 * when State is Ready. Track drops events that come before that or without storage consent.
 */
using static Quorvanta.Core.Tracking.AnalyticsProviderState;

namespace Quorvanta.Core.Tracking;

/// <summary>Waits for <see cref="FirebaseRuntime"/>, then logs events as <see cref="FirebaseEventMapper"/> shapes them.</summary>
public sealed class FirebaseAnalyticsProvider(IFirebaseAnalytics sdk) : IAnalyticsProvider
{
    private const string BuildGuidUserProperty = "build_guid";

    private readonly OrderedDictionary<string, string> _userProperties = [];
    /// <summary>
    /// Holds mapped event names, so each name is warned about once in the life of this provider.
    /// </summary>
    private readonly HashSet<string> _eventsWarnedAboutDroppedParameters = [];
    private AnalyticsConsent _consent = AnalyticsConsent.Denied;
    private string? _userId;

    public string Name => AnalyticsRoutingPolicy.FirebaseProvider;

    public AnalyticsProviderState State { get; private set; }

    public void Initialize()
    {
        if (State is Initializing or Ready)
            return;

        State = Initializing;
        // Initialize can run again after a failure, when the handler is still subscribed. Removing
        // it first keeps it from running twice for one completion.
        FirebaseRuntime.InitializationCompleted -= HandleFirebaseInitializationCompleted;
        FirebaseRuntime.InitializationCompleted += HandleFirebaseInitializationCompleted;
        // A runtime that has already finished is not started again; its result is handed to the
        // handler directly.
        if (FirebaseRuntime.IsReady || FirebaseRuntime.IsFailed)
            HandleFirebaseInitializationCompleted(FirebaseRuntime.IsReady);
        else
            FirebaseRuntime.Initialize();
    }

    public void Track(AnalyticsEvent analyticsEvent)
    {
        if (State != Ready || !_consent.AnalyticsStorage)
            return;

        // Done before LogEvent, so the user property is in place when this event is logged.
        ApplyBuildGuid(analyticsEvent.Text(BuildGuidUserProperty));
        string name = FirebaseEventMapper.MapEventName(analyticsEvent);
        sdk.LogEvent(name, FirebaseEventMapper.ProjectParameters(analyticsEvent, name, out List<string> dropped));
        if (dropped.Count > 0 && _eventsWarnedAboutDroppedParameters.Add(name))
        {
            AnalyticsLog.Warning(
                $"Firebase '{name}' exceeds {FirebaseEventMapper.MaxParametersPerEvent} parameters; dropped: {string.Join(", ", dropped)}");
        }
    }

    public void SetUserId(string? userId)
    {
        _userId = userId;
        if (State == Ready)
            sdk.SetUserId(userId);
    }

    public void SetUserProperty(string name, string value)
    {
        _userProperties[name] = value;
        if (State == Ready)
            sdk.SetUserProperty(name, value);
    }

    public void SetConsent(AnalyticsConsent consent)
    {
        _consent = consent;
        if (State == Ready)
            ApplyConsent();
    }

    public void Flush()
    {
    }

    public void Shutdown()
    {
        // Keeps a completion that arrives after Shutdown from setting State to Ready again.
        FirebaseRuntime.InitializationCompleted -= HandleFirebaseInitializationCompleted;
        State = Disabled;
    }

    private void HandleFirebaseInitializationCompleted(bool success)
    {
        // After Failed, Initialize may be called again, because it returns early only for
        // Initializing and Ready.
        State = success ? Ready : Failed;
        if (!success)
            return;

        if (!string.IsNullOrWhiteSpace(_userId))
            sdk.SetUserId(_userId);
        foreach ((string name, string value) in _userProperties)
            sdk.SetUserProperty(name, value);
        ApplyConsent();
    }

    private void ApplyConsent()
    {
        sdk.SetConsent(_consent);
        sdk.SetAnalyticsCollectionEnabled(_consent.AnalyticsStorage);
    }

    // The same in every event, so it is not worth one of an event's few parameters.
    private void ApplyBuildGuid(string? build)
    {
        // The stored value is compared first, so the SDK is called only when the build differs
        // from the last one set.
        if (!string.IsNullOrWhiteSpace(build) && build != _userProperties.GetValueOrDefault(BuildGuidUserProperty))
            SetUserProperty(BuildGuidUserProperty, build);
    }
}
