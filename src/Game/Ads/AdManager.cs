using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Game.Ads;

/// <summary>
/// The game's advertising. No network is connected yet: no ad is ever ready, every request fails, and nothing is rewarded.
/// The rules on who may be offered a video, and the ads-removed switch, are real.
/// </summary>
[SuppressMessage("Performance", "CA1822", Justification = "Callers hold the service; its answers become state with the first network.")]
public sealed class AdManager : Component
{
    private const string AdsRemovedKey = "ads.removed";

    private IInternetConnectivityService _connectivity = null!;

    /// <summary>Raised when the readiness of rewarded ads may have changed.</summary>
    public event Action<bool>? OnReadyRewardedAd;

    /// <summary>Raised when a rewarded ad has earned its reward.</summary>
    public event Action? OnRewardedAdShown;

    /// <summary>The game itself connects none yet.</summary>
    public IAdService? Network
    {
        get;
        set
        {
            field = value;
            OnReadyRewardedAd?.Invoke(RewardAdIsReady());
        }
    }

    /// <summary>The player has bought the removal of interstitials and banners. Rewarded videos stay.</summary>
    public bool IsRemovedAds => App.Current.Store.Plain.GetBool(AdsRemovedKey);

    public bool HasInternetConnection => _connectivity is { FirstChecked: true, ConnectToAnyNetwork: true };

    public bool CanShowInterstitialAd => !IsRemovedAds && Network?.IsInterstitialAdLoaded() == true;

    public int InterstitialAdShownAtDay => Prefs.InterstitialAdShownAtDay;

    /// <summary>The player has come far enough to be offered videos. Whether there is one is <see cref="RewardAdIsReady"/>.</summary>
    public bool CanShowRewardVideo => Prefs.MaxUnlockedLevel + 1 >= Config.LevelToShowRewardedVideo;

    public int RemainingInGameRewardVideo => Config.DailyInGameRvCap - Prefs.InGameRewardVideoShown;

    /// <summary>The slot of the game's own full-screen banner; there is none yet.</summary>
    public RemoteAdHandler? FullBannerAdHandler => null;

    public bool SeeingFullBanner => false;

    private static AdsConfig Config => RemoteConfigController.Instance.AdsConfig;

    public void Construct(IInternetConnectivityService connectivity) => _connectivity = connectivity;

    public bool RewardAdIsReady() => Network?.IsRewardedAdLoaded() == true;

    public bool CanShowInGameRewardVideo() => CanShowRewardVideo && RemainingInGameRewardVideo > 0;

    public void HandleRemoveAds()
    {
        App.Current.Store.Plain.SetBool(AdsRemovedKey, true);
        App.Current.Store.Save();
    }

    public void ShowRewardedAd(
        string placement, Action? onOpened = null, Action? onClosed = null, Action? onRewarded = null, Action? onFailure = null)
    {
        if (Network?.IsRewardedAdLoaded() == true)
            Network.ShowRewardedAd(onOpened, onClosed, onRewarded + (() => OnRewardedAdShown?.Invoke()), onFailure);
        else
            onFailure?.Invoke();
    }

    public void ShowInterstitialAd(Action? onOpened = null, Action? onClosed = null, Action? onFailure = null, bool forceToShow = false)
    {
        if (Network?.IsInterstitialAdLoaded() == true)
            Network.ShowInterstitialAd(onOpened, onClosed, onFailure);
        else
            onFailure?.Invoke();
    }

    public void ShowBannerAd(Action? onOpened = null, Action? onFailure = null, bool resetIfShown = false) => onFailure?.Invoke();

    /// <summary>Keeps the banner away while the named screen is open. There is no banner to keep away yet.</summary>
    public void SuppressBannerAd(string blocker)
    {
    }

    /// <summary>Takes back <see cref="SuppressBannerAd"/>.</summary>
    public void ResumeBannerAd(string blocker)
    {
    }
}
