/*
 * Leads from the system's tracking question through the consent service to a single decision.
 * HandleATTAuthorization starts the chain; the tracking answer calls AskConsentService, whose
 * completion posts ShowFormIfRequired, and the answered or needless form ends in Decide. Failures
 * on the way are logged and end in Decide as well, or let the chain go on. The decision says that
 * the process is over, not what was chosen: that is asked through IsGDPRConsentGranted.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>
/// Finds out the player's privacy choice, once per run. Analytics and the ad networks wait for its decision, so no failure of the
/// consent service may keep that from coming.
/// </summary>
public sealed class ConsentManager(IConsentService service, TrackingAuthorizationService tracking) : Component
{
    private readonly App _app = App.Current;
    private bool _debug;
    private bool _processStarted;
    private bool _isAuthorizationDecided;

    /// <summary>Raised once, on the main thread. Whoever comes later asks <see cref="IsAuthorizationDecided"/>.</summary>
    public event Action? OnAuthorizationDecided;

    public bool AskOnStart { get; init; }

    public bool DebugMode { get; init; }

    public string DebugDeviceID { get; init; } = "00000000000000000000000000000000";

    /// <summary>Starts the process, unless it has been started.</summary>
    public void HandleATTAuthorization()
    {
        if (_processStarted)
            return;

        // Set before the question is asked, because the tracking service can answer within the
        // call. The handler below is subscribed first for the same reason.
        _processStarted = true;
        tracking.OnAuthorizationDecided += _ => AskConsentService();
        tracking.HandleAskingForATTAuthorization();
    }

    public bool IsAuthorizationDecided()
    {
        // The service is asked for the log line alone. When that fails, the result is still the
        // manager's own flag.
        Guard.Run(
            () => MyDebug.Verbose($"IsAuthorizationDecided: {_isAuthorizationDecided} Form required: {service.IsFormRequired}"),
            e => MyDebug.LogWarning($"Google UMP IsFormRequired check failed: {e.Message}. Assuming no form required."));
        return _isAuthorizationDecided;
    }

    /// <summary>When the service fails, the remembered answer holds: an error must not turn a refusal into consent.</summary>
    public bool IsGDPRConsentGranted()
    {
        try
        {
            // Where no regulation applies, consent counts as granted and CanShowAds is not read.
            // Where one applies, CanShowAds decides.
            return !service.RegulationApplies || service.CanShowAds;
        }
        catch (Exception e)
        {
            bool? remembered = ConsentPreferences.LastConsentGranted;
            string outcome = remembered is null ? "Defaulting to granted" : "Keeping the remembered answer";
            MyDebug.LogWarning($"Google UMP consent check failed: {e.Message}. {outcome}.");
            // After a failure, a remembered refusal gives false and a remembered grant true. With
            // nothing remembered the result is true.
            return remembered ?? true;
        }
    }

    public void SetTargetChildren(bool isChildDirected) => Guard.Run(
        () => service.SetChildDirected(isChildDirected),
        e => MyDebug.LogWarning($"Google UMP SetTargetChildren failed: {e.Message}. COPPA flag not set."));

    protected override void OnCreated()
    {
        if (DiagnosticsPreferences.UserDebugMode)
            MyDebug.LogWarning("General debug mode, make sure to disable it before release");
        _debug = DebugMode || DiagnosticsPreferences.UserDebugMode;
    }

    protected override void OnStart()
    {
        if (AskOnStart)
            HandleATTAuthorization();
    }

    private void AskConsentService()
    {
        MyDebug.Info("Handling Google UMP");
        // Debug mode has to be set before the service is initialized. If that fails, the process
        // goes on without it.
        if (_debug)
        {
            Guard.Run(
                EnterDebugMode, e => MyDebug.LogWarning($"Google UMP debug setup failed: {e.Message}. Continuing without debug mode."));
        }

        Guard.Run(
            () => service.Initialize(() => _app.Post(ShowFormIfRequired)),
            e => GoOnAfter($"Google UMP initialization failed: {e.Message}. Proceeding without Google consent."));
    }

    private void EnterDebugMode()
    {
        service.EnableDebugLogging();
        service.SetDebugMode(DebugDeviceID, isOn: true);
    }

    private void ShowFormIfRequired()
    {
        try
        {
            if (service.IsFormRequired)
                service.ShowForm(Decide);
            else
                Decide();
        }
        catch (Exception e)
        {
            // ShowForm can throw after it has taken the callback, so Decide may be called twice.
            // AuthorizationDecided lets the first through.
            GoOnAfter($"Google UMP form handling failed: {e.Message}. Proceeding without consent form.");
        }
    }

    private void GoOnAfter(string warning)
    {
        MyDebug.LogWarning(warning);
        Decide();
    }

    private void Decide() => _app.Post(AuthorizationDecided);

    private void AuthorizationDecided()
    {
        if (_isAuthorizationDecided)
            return;

        // Set before the listeners run, so that one that asks IsAuthorizationDecided from its
        // handler gets true.
        _isAuthorizationDecided = true;
        Guard.RunEach(OnAuthorizationDecided);
    }
}
