namespace Quorvanta.Game.Ads.Roads;

/// <summary>The networks, configuration and connection that all kinds of ad share. Only the <see cref="AdManager"/> sets them.</summary>
internal sealed class Mediation(Component owner)
{
    public Component Owner => owner;

    /// <summary>In the configured order; empty until the manager has initialised.</summary>
    public IReadOnlyList<IAdService> Networks { get; set; } = [];

    /// <summary>Null until the manager has initialised, and then fixed for the run.</summary>
    public AdsConfig? Config { get; set; }

    public NetworkStatus Status { get; set; } = NetworkStatus.NoNetwork;

    public AdTelemetry Telemetry { get; } = new();

    /// <summary>What follows every successful start of a network, whoever asked for it.</summary>
    public Action? NetworkStarted { get; set; }

    public bool IsAppActive => owner.IsActiveAndEnabled && App.Current is { IsPaused: false, HasFocus: true };

    public IAdService? First(Func<IAdService, bool> fits) => Networks.FirstOrDefault(fits);

    public bool CanWork(IAdService network) => network.IsStableNetwork(Status);

    /// <summary>Starts a network and tells it the privacy decision, which was made before it was up, ahead of its first request.</summary>
    public void Start(IAdService network, Action? onSuccess = null, Action? onFailure = null)
    {
        // Whoever joins a start that is under way only hears how it ends.
        Action? followUp = network.IsInitializing ? null : network.SetRegulations + NetworkStarted;
        network.Initialize(followUp + onSuccess, onFailure);
    }
}
