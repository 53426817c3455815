namespace Quorvanta.Game.Ads;

/// <summary>
/// An ad network, as the <see cref="AdManager"/> sees it. Every call returns at once; outcomes come through the callbacks, on the
/// main thread, late or never. A null callback is skipped.
/// </summary>
public interface IAdService
{
    /// <summary>As the configuration names the network, and as the ad events do.</summary>
    string ServiceName { get; }

    bool IsInitialized { get; }

    bool IsInitializing { get; }

    NetworkConnectionType StableConnectionType { get; }

    event Action<AdRevenueData?>? RevenuePaid;

    event Action<AdClickData?>? AdClicked;

    void Initialize(Action? onSuccess, Action? onFailure);

    void UnInitialize();

    /// <summary>Whether the network can work on such a connection.</summary>
    bool IsStableNetwork(NetworkStatus networkStatus);

    void LoadBannerAd(Action? onLoaded, Action? onFailure);

    bool IsBannerAdLoaded();

    void ShowBannerAd(Action? onOpened, Action? onFailure);

    void HideBannerAd(Action? onHidden, Action? onFailure);

    void LoadInterstitialAd(Action? onLoaded, Action? onFailure);

    bool IsInterstitialAdLoaded();

    void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure);

    void LoadRewardedAd(Action? onLoaded, Action? onFailure);

    bool IsRewardedAdLoaded();

    void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure);

    /// <summary>Passes the player's privacy decision on to the network.</summary>
    void SetRegulations();
}
