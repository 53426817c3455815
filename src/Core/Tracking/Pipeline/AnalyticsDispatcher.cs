/*
 * Carries an event from Track through Enrich, the validator and the routing policy to one lane per
 * provider, where it is sent, queued or, in the Disabled and Failed states, left out. Tick empties
 * the queues in portions and Flush in full, both through DrainQueue and Send. Consent, user ID and
 * user properties are kept in fields, so they may be set before Initialize, which replays them to
 * the providers. SetConsentPending holds all lanes back until SetConsent is called. RunSafely and
 * Send both end in ReportFailure, which counts and logs what a provider threw.
 */
using static Quorvanta.Core.Tracking.AnalyticsProviderState;

namespace Quorvanta.Core.Tracking;

/// <summary>
/// Enriches and checks every event and hands it to the providers it is meant for. While a provider is starting or consent is pending,
/// its events wait in a bounded queue. No failure of a provider reaches the game. Main thread only.
/// </summary>
public sealed class AnalyticsDispatcher
{
    private const string FallbackSchemaVersion = "4";

    private readonly Lane[] _lanes;
    /// <summary>
    /// Laid over each event in Enrich. A change touches later events only, since queued ones are
    /// already enriched.
    /// </summary>
    private readonly OrderedDictionary<string, object> _globalProperties = [];
    private readonly OrderedDictionary<string, string> _userProperties = [];
    private readonly AnalyticsDiagnostics _diagnostics = new();
    private readonly IAnalyticsContextProvider? _contextProvider;
    private readonly IAnalyticsRoutingPolicy _routingPolicy;
    private readonly int _maxQueueSize;
    private readonly int _maxFlushPerTick;
    private readonly bool _logValidationFailures;
    private readonly string _schemaVersion;
    private string? _userId;
    /// <summary>
    /// Null until the first SetConsent; as long as it is, Initialize tells the providers nothing
    /// about consent.
    /// </summary>
    private AnalyticsConsent? _consent;
    private bool _consentPending;
    private bool _initialized;

    public AnalyticsDispatcher(
        IEnumerable<IAnalyticsProvider> providers, IAnalyticsContextProvider? contextProvider, int maxQueueSize, int maxFlushPerTick,
        bool logValidationFailures, string? schemaVersion, IAnalyticsRoutingPolicy? routingPolicy)
    {
        // Distinct keeps a provider that is passed twice from getting two lanes, and with them
        // each event twice.
        Providers = [.. providers.Distinct()];
        _lanes = [.. Providers.Select(provider => new Lane(provider))];
        _contextProvider = contextProvider;
        // With a size of 0, Enqueue would take an empty queue for a full one, and its Dequeue
        // would throw.
        _maxQueueSize = Math.Max(1, maxQueueSize);
        // With 0, Tick would never move a queued event.
        _maxFlushPerTick = Math.Max(1, maxFlushPerTick);
        _logValidationFailures = logValidationFailures;
        _schemaVersion = string.IsNullOrWhiteSpace(schemaVersion) ? FallbackSchemaVersion : schemaVersion;
        _routingPolicy = routingPolicy ?? AllowAllAnalyticsRoutingPolicy.Instance;
    }

    public IReadOnlyList<IAnalyticsProvider> Providers { get; }

    public AnalyticsDiagnosticsSnapshot Diagnostics => _diagnostics.Snapshot();

    /// <summary>Whether the next <see cref="Tick"/> has something to send.</summary>
    public bool CanDrain => !_consentPending && Array.Exists(_lanes, static lane => lane.Queue.Count > 0 && lane.Provider.State == Ready);

    /// <summary>
    /// False both before consent is known and after a denial. It gates the user ID only; events are
    /// held back by _consentPending instead.
    /// </summary>
    private bool IsAllowed => _consent?.AnalyticsStorage == true;

    public void Initialize()
    {
        if (_initialized)
            return;

        _initialized = true;
        // The stored settings go first and the start comes last, so that a provider already has
        // them when its Initialize runs.
        TellProviders("initialize", provider =>
        {
            if (_consent is not null)
                provider.SetConsent(_consent);
            if (IsAllowed && !string.IsNullOrWhiteSpace(_userId))
                provider.SetUserId(_userId);
            foreach ((string name, string value) in _userProperties)
                provider.SetUserProperty(name, value);
            provider.Initialize();
        });
    }

    /// <summary>For providers whose service could not be reached when they started: the run may last for days.</summary>
    public void RestartFailed()
    {
        // Only Initialize is repeated here. Stored consent, user ID and user properties are not
        // replayed.
        foreach (Lane lane in _lanes.Where(lane => lane.Provider.State == Failed))
            RunSafely(lane.Provider, "restart", static provider => provider.Initialize());
    }

    /// <summary>True when the event is valid, wherever it goes from there.</summary>
    public bool Track(AnalyticsEvent? analyticsEvent)
    {
        // Validation follows enrichment, so context and global properties count towards the limits
        // too. With the 11 facts of DefaultAnalyticsContextProvider and the three keys that Enrich
        // sets, 26 of the 40 properties are left. A null event skips enrichment and is rejected by
        // the validator.
        AnalyticsEvent? enriched = analyticsEvent is null ? null : Enrich(analyticsEvent);
        if (!AnalyticsValidator.TryValidate(enriched, out string? error))
        {
            _diagnostics.RecordRejected();
            return Reject("Event", error);
        }

        _diagnostics.RecordAccepted();
        bool isRouted = false;
        foreach (Lane lane in _lanes)
        {
            if (!_routingPolicy.ShouldRoute(enriched, lane.Provider))
                continue;

            // Set before the state is looked at: an event whose only provider is Disabled or
            // Failed counts as routed, although nobody gets it.
            isRouted |= !lane.Provider.Name.Equals(AnalyticsRoutingPolicy.DebugProvider, StringComparison.OrdinalIgnoreCase);
            if (_consentPending || lane.Provider.State is NotInitialized or Initializing)
                Enqueue(lane, enriched);
            else if (lane.Provider.State == Ready)
                Send(lane.Provider, enriched);
        }

        if (!isRouted)
            _diagnostics.RecordUnrouted();
        return true;
    }

    /// <summary>Once a frame: a backlog leaves in portions, so that it stalls none.</summary>
    public void Tick()
    {
        if (_consentPending)
            return;

        foreach (Lane lane in _lanes)
        {
            // What was queued while the provider was starting has no receiver any more.
            if (lane.Provider.State is Disabled or Failed)
                lane.Queue.Clear();
            else if (lane.Provider.State == Ready)
                DrainQueue(lane, _maxFlushPerTick);
        }
    }

    /// <summary>No service hears who plays before the player's consent.</summary>
    public void SetUserId(string? userId)
    {
        // Kept even without consent, so that SetConsent or Initialize can pass it on later.
        _userId = userId;
        if (IsAllowed)
            TellProviders("set user ID", provider => provider.SetUserId(userId));
    }

    public bool SetGlobalProperty(string name, object value)
    {
        // Checked before it is stored, because one bad global property would make every later
        // event fail validation.
        if (!AnalyticsValidator.TryValidateProperty(name, value, out string? error))
            return Reject("Global property", error);

        _globalProperties[name] = value;
        return true;
    }

    public void RemoveGlobalProperty(string name) => _globalProperties.Remove(name);

    public bool SetUserProperty(string name, string value)
    {
        if (!AnalyticsValidator.TryValidateProperty(name, value, out string? error))
            return Reject("User property", error);

        // Stored as well as sent, so that Initialize can replay properties set before it.
        _userProperties[name] = value;
        TellProviders($"set user property '{name}'", provider => provider.SetUserProperty(name, value));
        return true;
    }

    public void SetConsentPending() => _consentPending = true;

    public void SetConsent(AnalyticsConsent? consent)
    {
        bool wasAllowed = IsAllowed;
        AnalyticsConsent given = _consent = consent ?? AnalyticsConsent.Denied;
        // Needs _consent to be assigned already, because SetUserId asks IsAllowed. After a denial
        // the call therefore tells nobody. If consent was allowed before, the providers were given
        // the ID at that time and it is not repeated.
        if (!wasAllowed && !string.IsNullOrWhiteSpace(_userId))
            SetUserId(_userId);
        TellProviders("apply consent", provider => provider.SetConsent(given));
        // Only a denial that ends a pending state drops the waiting events. Without a pending
        // state, the queues hold events for providers that are still starting, and stay.
        if (_consentPending && !given.AnalyticsStorage)
            Array.ForEach(_lanes, static lane => lane.Queue.Clear());
        _consentPending = false;
    }

    /// <summary>
    /// The name must match in case, unlike in the routing policy. An unknown name gives 0.
    /// </summary>
    public int GetQueuedEventCount(string providerName) => Array.Find(_lanes, lane => lane.Provider.Name == providerName)?.Queue.Count ?? 0;

    public void Flush()
    {
        foreach (Lane lane in _lanes.Where(lane => lane.Provider.State == Ready))
        {
            // While consent is pending the queue stays put, but the provider is still told to
            // flush what it already has.
            if (!_consentPending)
                DrainQueue(lane, int.MaxValue);
            RunSafely(lane.Provider, "flush", static provider => provider.Flush());
        }
    }

    public void Shutdown()
    {
        // Must come before the shutdown, while Ready providers can still take their queued events.
        // Queues of providers in other states are not sent.
        Flush();
        TellProviders("shut down", static provider => provider.Shutdown());
    }

    private AnalyticsEvent Enrich(AnalyticsEvent analyticsEvent)
    {
        // A fresh map for each event: the context provider may return the same instance every
        // time, and a queued event must keep its own values.
        var properties = new OrderedDictionary<string, object>(AnalyticsValidator.MaxPropertyCount);
        LayOver(_contextProvider?.GetContext());
        LayOver(_globalProperties);
        LayOver(analyticsEvent.Properties);
        properties["event_id"] = analyticsEvent.EventId;
        properties["event_schema_version"] = _schemaVersion;
        properties["client_timestamp"] = analyticsEvent.TimestampUtc.ToString("O");
        return analyticsEvent.WithProperties(properties);

        void LayOver(IEnumerable<KeyValuePair<string, object>>? layer)
        {
            // A later layer wins. If context, global properties and event all set "platform", the
            // event's value stays; the three keys written after the layers cannot be overridden by
            // any of them.
            foreach ((string key, object value) in layer ?? [])
                properties[key] = value;
        }
    }

    private bool Reject(string what, string reason)
    {
        if (_logValidationFailures)
            AnalyticsLog.Warning($"{what} rejected: {reason}");
        return false;
    }

    private void Enqueue(Lane lane, AnalyticsEvent analyticsEvent)
    {
        // With a limit of 3 and three events waiting, the first leaves and the new one becomes the
        // third, so the count never passes the limit.
        if (lane.Queue.Count >= _maxQueueSize)
        {
            lane.Queue.Dequeue();
            _diagnostics.RecordQueueDrop();
            AnalyticsLog.Warning($"Queue for '{lane.Provider.Name}' is full; oldest event was dropped.");
        }

        lane.Queue.Enqueue(analyticsEvent);
    }

    private void DrainQueue(Lane lane, int limit)
    {
        // A limit of 2 with five events waiting sends two and leaves three. An event is taken out
        // before it is sent, so one that the provider throws on is not tried again.
        while (limit-- > 0 && lane.Queue.TryDequeue(out AnalyticsEvent? next))
            Send(lane.Provider, next);
    }

    // Not through RunSafely: the operation's name is put together only when it has failed.
    private void Send(IAnalyticsProvider provider, AnalyticsEvent analyticsEvent)
    {
        try
        {
            provider.Track(analyticsEvent);
        }
        catch (Exception e)
        {
            ReportFailure(provider, $"track '{analyticsEvent.Name}'", e);
        }
    }

    private void TellProviders(string operation, Action<IAnalyticsProvider> call)
    {
        foreach (IAnalyticsProvider provider in Providers)
            RunSafely(provider, operation, call);
    }

    private void RunSafely(IAnalyticsProvider provider, string operation, Action<IAnalyticsProvider> call) =>
        Guard.RunWith(provider, call, failure => ReportFailure(provider, operation, failure));

    private void ReportFailure(IAnalyticsProvider provider, string operation, Exception failure)
    {
        _diagnostics.RecordProviderFailure();
        AnalyticsLog.Warning($"Provider '{provider.Name}' failed to {operation}: {failure}");
    }

    /// <summary>
    /// Each provider has its own queue, so a slow start of one does not hold up or push out events
    /// of another.
    /// </summary>
    private sealed class Lane(IAnalyticsProvider provider)
    {
        public IAnalyticsProvider Provider => provider;

        public Queue<AnalyticsEvent> Queue { get; } = new();
    }
}
