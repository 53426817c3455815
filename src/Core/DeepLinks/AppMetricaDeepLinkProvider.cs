/*
 * Links the attribution SDK to the game's deep links. Initialize uses an SDK that is already
 * active, or activates it through the coordinator and waits for the event. OnActivated then
 * reports a link that was kept meanwhile and asks for the deferred link. LinkReceived is raised
 * for that deferred link only; links that reopen the game are merely reported to the SDK.
 */
namespace Quorvanta.Core.DeepLinks;

/// <summary>Asks the attribution service for the link that led to the installation, and tells it of links that reopen the game.</summary>
public sealed class AppMetricaDeepLinkProvider(DeepLinkSettings settings, AppMetricaActivationCoordinator coordinator) : IDeepLinkProvider
{
    private readonly App _app = App.Current;
    /// <summary>
    /// Holds one link until activation; a later one replaces it.
    /// </summary>
    private string? _pendingAppOpenUrl;
    private bool _initialized;

    public event Action<RawDeepLink>? LinkReceived;

    public string Name => "AppMetrica";

    private IAppMetrica Sdk => coordinator.Sdk;

    public void Initialize()
    {
        // Checked before anything is subscribed, so a failure here leaves no handler behind.
        if (settings.AppMetricaApiKey == "")
            throw new InvalidOperationException("AppMetrica API key is missing for deep-link attribution.");

        _initialized = true;
        _app.ArgumentsReceived += OnReopened;
        if (Sdk.ActivationConfig is { } active)
        {
            OnActivated(active);
            return;
        }

        // Nothing may be sent from here: that waits for the player's consent, and is for analytics to switch on.
        Sdk.Activated += OnActivated;
        // Comes after the subscription, so an activation that is announced during this call is not
        // missed.
        coordinator.Activate(
            new AppMetricaConfig(settings.AppMetricaApiKey, _app.Version, DataSendingEnabled: false)
            {
                AppOpenTrackingEnabled = true,
                CrashReporting = false,
                NativeCrashReporting = false,
                LocationTracking = false,
                RevenueAutoTrackingEnabled = false,
                Logs = settings.AppMetricaEnableLogging,
            },
            nameof(AppMetricaDeepLinkProvider));
    }

    public void Dispose()
    {
        Sdk.Activated -= OnActivated;
        _app.ArgumentsReceived -= OnReopened;
        (_pendingAppOpenUrl, _initialized) = (null, false);
    }

    private void OnActivated(AppMetricaConfig _)
    {
        // Unsubscribing first keeps a further activation event from requesting the deferred link
        // again.
        Sdk.Activated -= OnActivated;
        if (_pendingAppOpenUrl is { } link)
            Sdk.ReportAppOpen(link);
        _pendingAppOpenUrl = null;
        Sdk.RequestDeferredDeepLink(OnDeferredLink, OnDeferredError);
    }

    private void OnReopened(IReadOnlyList<string> arguments)
    {
        foreach (string link in AppLinkDeepLinkProvider.LinksAmong(arguments))
        {
            if (Sdk.ActivationConfig is null)
                _pendingAppOpenUrl = link;
            else
                Sdk.ReportAppOpen(link);
        }
    }

    // The service answers on a thread of its choice.
    private void OnDeferredLink(string link) => _app.Post(() =>
    {
        // Tested inside the posted action, because the provider may have been disposed between the
        // SDK's answer and this moment.
        if (_initialized && !string.IsNullOrWhiteSpace(link))
            LinkReceived?.Invoke(new RawDeepLink(link, "attribution", "appmetrica", IsDeferred: true));
    });

    private void OnDeferredError(string? reason, string? referrer)
    {
        string line = $"{DeepLinkService.LogTag} AppMetrica deferred deep link was not resolved: {reason ?? "unknown"}.";
        if (settings.AppMetricaEnableLogging && _initialized)
            _app.Post(() => MyDebug.Info(line));
    }
}
