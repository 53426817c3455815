/*
 * Implements IAppMetrica with no service behind it: calls become lines in the CallLog, and without
 * a log they leave no trace. Activation still keeps its configuration and raises its event, so
 * code that waits for either works as usual.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>Lets itself be activated, sends nothing, and knows of no link that led to the installation.</summary>
internal sealed class SilentAppMetrica(CallLog? log) : IAppMetrica
{
    private const string Service = AnalyticsRoutingPolicy.AppMetricaProvider;

    public event Action<AppMetricaConfig>? Activated;

    public AppMetricaConfig? ActivationConfig { get; private set; }

    // The key stays out of the log.
    public void Activate(AppMetricaConfig config)
    {
        // A switch left at the service's default is logged as null.
        log?.Write(
            Service, nameof(Activate), ("appVersion", config.AppVersion), ("dataSending", config.DataSendingEnabled),
            ("appOpenTracking", config.AppOpenTrackingEnabled), ("crashReporting", config.CrashReporting),
            ("nativeCrashReporting", config.NativeCrashReporting), ("locationTracking", config.LocationTracking),
            ("revenueAutoTracking", config.RevenueAutoTrackingEnabled), ("logs", config.Logs));
        // Set before the event, so that listeners find it filled. AppMetricaActivationCoordinator
        // also reads it to see that activation is done.
        ActivationConfig = config;
        Activated?.Invoke(config);
    }

    /// <summary>
    /// The parameters are already JSON and are logged as a string, so their quotes appear escaped.
    /// </summary>
    public void ReportEvent(string name, string parametersJson) =>
        log?.Write(Service, nameof(ReportEvent), ("name", name), ("json", parametersJson));

    public void SetUserProfileId(string? profileId) => log?.Write(Service, nameof(SetUserProfileId), ("profileId", profileId));

    public void ReportUserProfile(string attribute, string value) =>
        log?.Write(Service, nameof(ReportUserProfile), ("attribute", attribute), ("value", value));

    public void SetDataSendingEnabled(bool enabled) => log?.Write(Service, nameof(SetDataSendingEnabled), ("enabled", enabled));

    public void SendEventsBuffer() => log?.Write(Service, nameof(SendEventsBuffer));

    public void ReportAppOpen(string link) => log?.Write(Service, nameof(ReportAppOpen), ("link", link));

    /// <summary>
    /// Answers through onError before it returns, and never calls onLink, so the caller must be
    /// ready for the callback during the call.
    /// </summary>
    public void RequestDeferredDeepLink(Action<string> onLink, Action<string?, string?> onError)
    {
        log?.Write(Service, nameof(RequestDeferredDeepLink));
        onError("NoReferrer", null);
    }
}
