using System.Diagnostics.CodeAnalysis;
using Quorvanta.Game.Ads.House;
using Quorvanta.Game.Ads.Roads;

namespace Quorvanta.Game.Ads;

/// <summary>
/// All that the game asks of advertising. Each kind of ad has its road in <c>Roads</c>; the other half of this class starts the
/// networks. Callbacks come on the main thread, and may come before the call returns.
/// </summary>
[SuppressMessage("Performance", "CA1822", Justification = "Callers ask the service, wherever it keeps the answer.")]
public sealed partial class AdManager : Component
{
    private Mediation _mediation = null!;
    private AdRules _rules = null!;
    private AdLoadAttempts _attempts = null!;
    private RewardedReadiness _readiness = null!;
    private InterstitialRoad _interstitial = null!;
    private RewardedRoad _rewarded = null!;
    private BannerRoad _banner = null!;

    /// <summary>Tells <see cref="RewardAdIsReady"/> whenever that may have changed.</summary>
    public event Action<bool>? OnReadyRewardedAd
    {
        add => _readiness.OnReadyRewardedAd += value;
        remove => _readiness.OnReadyRewardedAd -= value;
    }

    /// <summary>A rewarded ad has earned its reward; its caller hears next.</summary>
    public event Action? OnRewardedAdShown
    {
        add => _rewarded.OnRewardedAdShown += value;
        remove => _rewarded.OnRewardedAdShown -= value;
    }

    /// <summary>True when the first rewarded request begins to wait for a network, false when the last one stops.</summary>
    public event Action<bool>? OnRewardedAdRequestLoadingChanged
    {
        add => _attempts.OnRewardedAdRequestLoadingChanged += value;
        remove => _attempts.OnRewardedAdRequestLoadingChanged -= value;
    }

    public RemoteAdHandler FullBannerAdHandler { get; private set; } = null!;

    public RemoteAdHandler MenuAdHandler { get; private set; } = null!;

    public RemoteAdHandler MiniAdHandler { get; private set; } = null!;

    public bool SeeingFullBanner { get; set; }

    /// <summary>The player has bought the removal of interstitials and banners. Rewarded ads stay.</summary>
    public bool IsRemovedAds => AdsPlayerPrefs.IsAdsRemoved;

    public bool HasInternetConnection => _readiness.HasInternetConnection;

    /// <summary>What to tell a player for whom there is no video.</summary>
    public LocalizeKey NoVideoAlert =>
        _connectivity.IsOffline ? LocalizeStringKey.Alert.UnavailableNetworkAlert : LocalizeStringKey.Alert.VideoUnavailableAlert;

    /// <summary>The rules allow an interstitial now. Whether one is loaded is <see cref="InterstitialAdIsReady"/>.</summary>
    public bool CanShowInterstitialAd => _rules.CanShowInterstitialAd;

    public bool InterstitialAdIsReady => _interstitial.LoadedNetwork is not null;

    public bool IsShownInterstitialToday => InterstitialAdShownAtDay > 0;

    public int InterstitialAdShownAtDay => Prefs.InterstitialAdShownAtDay;

    public int InterstitialAdShownCount => Prefs.InterstitialAdShownCount;

    /// <summary>The player has come far enough to be offered videos. Whether there is one is <see cref="RewardAdIsReady"/>.</summary>
    public bool CanShowRewardVideo => _rules.CanShowRewardVideo;

    public int RemainingInGameRewardVideo => AdRules.RemainingInGameRewardVideo;

    public float LatestAdShownTime => _rules.LatestAdShownTime;

    /// <summary>Seconds until the daily counters start anew.</summary>
    public double RemainingTimeToTomorrow => AdRules.RemainingTimeToTomorrow;

    public bool IsRewardedAdRequestLoading => _attempts.IsRewardedAdRequestLoading;

    public bool RewardAdIsLoading => _readiness.RewardAdIsLoading;

    public bool RewardAdIsReady() => _readiness.IsAnyRewardedAdReady();

    public bool CanShowInGameRewardVideo() => _rules.CanShowInGameRewardVideo();

    /// <summary>Whether any ad could be had on such a connection.</summary>
    public bool IsStableNetwork(NetworkStatus status) =>
        _mediation.Networks.Any(network => network.IsStableNetwork(status))
        || (HasInternetConnection && RewardedFallback.IsInitialized && RewardedFallback.IsStableNetwork(status));

    public void HandleRemoveAds()
    {
        AdsPlayerPrefs.MarkAdsRemoved();
        HideBannerAd(force: true);
    }

    /// <summary>
    /// Ends in <paramref name="onFailure"/> or <paramref name="onClosed"/>, unless the ad fails after it has paid. The reward may come
    /// while the ad still covers the game. Neither the level nor the daily cap is checked here.
    /// </summary>
    public void ShowRewardedAd(
        string placement, Action? onOpened = null, Action? onClosed = null, Action? onRewarded = null, Action? onFailure = null) =>
        _rewarded.Show(placement, onOpened, onClosed, onRewarded, onFailure);

    /// <param name="forceToShow">For a caller that cannot wait: fails at once unless an interstitial is loaded.</param>
    public void ShowInterstitialAd(Action? onOpened = null, Action? onClosed = null, Action? onFailure = null, bool forceToShow = false) =>
        _interstitial.Show(onOpened, onClosed, onFailure, forceToShow);

    /// <summary>The banner stays wanted after a failure, until <see cref="HideBannerAd"/>.</summary>
    public void ShowBannerAd(Action? onOpened = null, Action? onFailure = null, bool resetIfShown = false) =>
        _banner.Show(onOpened, onFailure, resetIfShown);

    /// <summary>Every network answers, so the callbacks may run several times.</summary>
    public void HideBannerAd(Action? onHidden = null, Action? onFailure = null, bool force = false) =>
        _banner.Hide(onHidden, onFailure, force);

    /// <summary>Keeps the banner away until <see cref="ResumeBannerAd"/> is called with the same name.</summary>
    public void SuppressBannerAd(string blocker) => _banner.Suppress(blocker);

    public void ResumeBannerAd(string blocker) => _banner.Resume(blocker);

    public void ReportAdRevenue(
        string impressionId, string adFormat, string adProvider, string placement, double revenue, string currency, string precision) =>
        RevenueAnalytics.TrackAdRevenue(impressionId, adFormat, adProvider, placement, revenue, currency, precision);
}
