using R3;

namespace Quorvanta.Core.Connectivity;

/// <summary>Knows whether domestic and international sites answer.</summary>
public interface IInternetConnectivityService : IDisposable
{
    ReadOnlyReactiveProperty<NetworkStatus> Status { get; }

    NetworkStatus NetworkStatus { get; }

    /// <summary>False until the first round of probes has ended; the status means nothing before that.</summary>
    bool FirstChecked { get; }

    /// <summary>What the device itself reports, without a probe.</summary>
    bool AvailableLocalNetwork { get; }

    bool ConnectToAnyNetwork { get; }

    /// <summary>Known to have no network: what a player may be told. Before the first round of probes nothing is known.</summary>
    bool IsOffline { get; }

    /// <summary>Starts probing.</summary>
    void Initialize(
        IReadOnlyList<string> domesticUrls,
        IReadOnlyList<string> internationalUrls,
        NetworkConnectionType mode,
        float baseIntervalSeconds,
        float maxIntervalSeconds,
        float backoffFactor,
        int quickRecoverySeconds);
}
