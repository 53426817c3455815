namespace Quorvanta.Core.Tracking;

/// <summary>A switch that is null keeps the service's own default.</summary>
public sealed record AppMetricaConfig(string ApiKey, string AppVersion, bool DataSendingEnabled)
{
    public bool? AppOpenTrackingEnabled { get; init; }
    public bool? CrashReporting { get; init; }
    public bool? NativeCrashReporting { get; init; }
    public bool? LocationTracking { get; init; }
    public bool? RevenueAutoTrackingEnabled { get; init; }
    public bool? Logs { get; init; }
}

public interface IAppMetrica
{
    event Action<AppMetricaConfig>? Activated;

    /// <summary>Null until it has been activated.</summary>
    AppMetricaConfig? ActivationConfig { get; }

    /// <summary>Only for <see cref="AppMetricaActivationCoordinator"/>.</summary>
    void Activate(AppMetricaConfig config);

    void ReportEvent(string name, string parametersJson);

    void SetUserProfileId(string? profileId);

    /// <summary>A profile with one custom text attribute.</summary>
    void ReportUserProfile(string attribute, string value);

    void SetDataSendingEnabled(bool enabled);

    void SendEventsBuffer();

    void ReportAppOpen(string link);

    /// <param name="onError">Gets the reason's name and the referrer, if there are any.</param>
    void RequestDeferredDeepLink(Action<string> onLink, Action<string?, string?> onError);
}
