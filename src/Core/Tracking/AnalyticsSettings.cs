/*
 * Reads the analytics settings once, when the object is built, so a later change to the settings
 * needs a new object. The computed properties at the end combine these values into the questions
 * that AnalyticsBootstrap asks: which providers to build, and whether to start at all.
 */
using Quorvanta.Core.Backend;

namespace Quorvanta.Core.Tracking;

/// <summary>The "Analytics" section of the settings.</summary>
public sealed class AnalyticsSettings(Settings settings)
{
    public const int UsualHealthIntervalSeconds = 300;

    /// <summary>
    /// On by default, but without effect outside a development build; see IsDebugProviderActive.
    /// </summary>
    public bool EnableDebugProvider { get; } = settings.GetBool("Analytics.EnableDebugProvider", true);
    public bool LogDebugPayload { get; } = settings.GetBool("Analytics.LogDebugPayload", true);
    public bool EnableFirebase { get; } = settings.GetBool("Analytics.EnableFirebase");
    public bool EnableGameAnalytics { get; } = settings.GetBool("Analytics.EnableGameAnalytics");
    public bool EnableAppMetrica { get; } = settings.GetBool("Analytics.EnableAppMetrica");
    public string AppMetricaApiKey { get; } = settings.Get("Analytics.AppMetricaApiKey");

    /// <summary>The section "Backend"; null while that is switched off.</summary>
    public NorvekClientSettings? NorvekClientSettings { get; } = NorvekClientSettings.Load(settings);

    public bool TrackLifecycleEvents { get; } = settings.GetBool("Analytics.TrackLifecycleEvents", true);
    public bool RequireConsent { get; } = settings.GetBool("Analytics.RequireConsent", true);
    public bool LogValidationFailures { get; } = settings.GetBool("Analytics.LogValidationFailures", true);
    public bool RouteUnknownEventsToExternalProviders { get; } = settings.GetBool("Analytics.RouteUnknownEventsToExternalProviders");
    public bool TrackAnalyticsHealth { get; } = settings.GetBool("Analytics.TrackAnalyticsHealth", true);

    /// <summary>0 for no reports but the one at the end of a session.</summary>
    public int AnalyticsHealthIntervalSeconds { get; } =
        settings.GetInt("Analytics.AnalyticsHealthIntervalSeconds", UsualHealthIntervalSeconds);

    /// <summary>
    /// A missing or empty setting falls back to "6", so the version is never empty.
    /// </summary>
    public string EventSchemaVersion { get; } = settings.Get("Analytics.EventSchemaVersion") is { Length: > 0 } version ? version : "6";
    public int MaxQueuedEventsPerProvider { get; } = settings.GetInt("Analytics.MaxQueuedEventsPerProvider", 128);
    public int MaxFlushPerFrame { get; } = settings.GetInt("Analytics.MaxFlushPerFrame", 32);

    /// <summary>
    /// Switched on is not the same as usable: this one tells a faulty configuration, which deserves
    /// a warning, from a backend that is switched off.
    /// </summary>
    public bool EnableNorvek => NorvekClientSettings is not null;

    public bool HasValidNorvekConfiguration => NorvekClientSettings is { HasValidConfiguration: true };

    /// <summary>
    /// The first three count as soon as they are enabled, whereas the backend needs a valid
    /// configuration. With the backend alone enabled and its address wrong, this is false, and
    /// outside a development build analytics does not start.
    /// </summary>
    public bool HasExternalProvider => EnableFirebase || EnableGameAnalytics || EnableAppMetrica || HasValidNorvekConfiguration;

    public bool IsDebugProviderActive => EnableDebugProvider && App.Current.IsDevelopmentBuild;
}
