/*
 * Ties the deep-link service to the life of a scene component. AutoBootstrap attaches the
 * component, OnCreated builds the providers and starts the service, and OnDestroyed disposes it.
 */
namespace Quorvanta.Core.DeepLinks;

/// <summary>Keeps the <see cref="DeepLinkService"/> of a run, with the providers that the settings ask for.</summary>
public sealed class DeepLinkBootstrap(DeepLinkSettings settings, AppMetricaActivationCoordinator appMetrica) : Component
{
    private DeepLinkService? _service;

    /// <summary>
    /// Exists from construction on, so others can take hold of it before the service starts.
    /// </summary>
    public DeepLinks Links { get; } = new();

    public static DeepLinkBootstrap AutoBootstrap(SceneObject parent, AppMetricaActivationCoordinator appMetrica) =>
        parent.AddChild("[Velmora] Deep Linking").Add(new DeepLinkBootstrap(DeepLinkSettings.From(App.Current.Settings), appMetrica));

    protected override void OnCreated()
    {
        // With both switches off, the service still starts, with an empty list.
        List<IDeepLinkProvider> providers = [];
        if (settings.EnableAppLinkDeepLinks)
            providers.Add(new AppLinkDeepLinkProvider());
        if (settings.EnableAppMetricaAndroid)
            providers.Add(new AppMetricaDeepLinkProvider(settings, appMetrica));

        _service = new DeepLinkService(providers, Links, settings.LogReceivedLinks);
        _service.Initialize();
    }

    protected override void OnDestroyed() => _service?.Dispose();
}
