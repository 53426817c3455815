namespace Quorvanta.Core.Tracking;

/// <summary>Analytics and deep links both want AppMetrica active. Through here it is activated once, and on the main thread.</summary>
public sealed class AppMetricaActivationCoordinator(IAppMetrica sdk)
{
    private readonly App _app = App.Current;

    // Only the main thread gets as far as this flag, so it needs no lock.
    private bool _activationRequested;

    public IAppMetrica Sdk => sdk;

    /// <summary>Works from any thread. The first caller's configuration wins; after a failure the next caller may try again.</summary>
    /// <param name="source">The caller's name, for the log.</param>
    public void Activate(AppMetricaConfig config, string source)
    {
        ArgumentNullException.ThrowIfNull(config);
        if (!_app.IsMainThread)
        {
            _app.Post(() => Activate(config, source));
            return;
        }

        if (_activationRequested || sdk.ActivationConfig is not null)
            return;

        _activationRequested = true;
        try
        {
            sdk.Activate(config);
        }
        catch
        {
            _activationRequested = sdk.ActivationConfig is not null;
            _app.Console.Warning($"[AppMetrica] Activation from {source} failed.");
            throw;
        }
    }
}
