/*
 * Forwards events, user data and consent to the AppMetrica SDK once it is active. Initialize
 * either adopts an existing activation or asks the coordinator for one, and both ways end in
 * OnActivated. User id, properties and consent are stored whenever they are set, so OnActivated
 * can replay what came earlier. Events are not stored: Track drops them until State is Ready and
 * consent allows storage.
 */
using static Quorvanta.Core.Tracking.AnalyticsProviderState;

namespace Quorvanta.Core.Tracking;

/// <summary>Activates AppMetrica, or joins the activation that the deep links made, and reports events under their own names.</summary>
public sealed class AppMetricaAnalyticsProvider(string? apiKey, AppMetricaActivationCoordinator coordinator) : IAnalyticsProvider
{
    private readonly IAppMetrica _sdk = coordinator.Sdk;
    private readonly OrderedDictionary<string, string> _userProperties = [];
    /// <summary>
    /// Denied until SetConsent is called, so no event is reported before that.
    /// </summary>
    private AnalyticsConsent _consent = AnalyticsConsent.Denied;
    private string? _userId;

    public string Name => AnalyticsRoutingPolicy.AppMetricaProvider;

    public AnalyticsProviderState State { get; private set; }

    public void Initialize()
    {
        if (State is Initializing or Ready)
            return;

        if (string.IsNullOrWhiteSpace(apiKey))
        {
            State = Disabled;
            AnalyticsLog.Warning("AppMetrica provider is disabled because API key is empty.");
            return;
        }

        State = Initializing;
        // Subscribed before Activate is called, so that an activation which completes during that
        // call is still noticed.
        _sdk.Activated += OnActivated;
        if (_sdk.ActivationConfig is { } active)
            OnActivated(active);
        else
            coordinator.Activate(new(apiKey, App.Current.Version, _consent.AnalyticsStorage), nameof(AppMetricaAnalyticsProvider));
    }

    public void Track(AnalyticsEvent analyticsEvent)
    {
        if (State == Ready && _consent.AnalyticsStorage)
            _sdk.ReportEvent(analyticsEvent.Name, AnalyticsJson.Serialize(analyticsEvent.Properties));
    }

    public void SetUserId(string? userId)
    {
        _userId = userId;
        if (State == Ready)
            _sdk.SetUserProfileId(userId);
    }

    public void SetUserProperty(string name, string value)
    {
        _userProperties[name] = value;
        if (State == Ready)
            _sdk.ReportUserProfile(name, value);
    }

    public void SetConsent(AnalyticsConsent consent)
    {
        _consent = consent;
        if (State == Ready)
            _sdk.SetDataSendingEnabled(consent.AnalyticsStorage);
    }

    public void Flush()
    {
        if (State == Ready)
            _sdk.SendEventsBuffer();
    }

    public void Shutdown()
    {
        // Shutdown may come while activation is pending; without this, a late activation would set
        // State back to Ready.
        _sdk.Activated -= OnActivated;
        State = Disabled;
    }

    private void OnActivated(AppMetricaConfig config)
    {
        _sdk.Activated -= OnActivated;
        State = Ready;
        // Consent goes first, so the SDK has the sending choice before it gets the user id and
        // properties.
        _sdk.SetDataSendingEnabled(_consent.AnalyticsStorage);
        if (!string.IsNullOrWhiteSpace(_userId))
            _sdk.SetUserProfileId(_userId);
        foreach ((string name, string value) in _userProperties)
            _sdk.ReportUserProfile(name, value);
    }
}
