namespace Quorvanta.Game.Ads.Networks.Adivery;

/// <summary>The Adivery SDK. Ads go by their placement, and a listener hears of every placement.</summary>
public interface IAdivery
{
    const int TypeBanner = 0;
    const int PositionBottom = 1;

    void Configure(string appId);

    void AddListener(AdiveryListener listener);

    void RemoveListener(AdiveryListener listener);

    void PrepareInterstitialAd(string placementId);

    void PrepareRewardedAd(string placementId);

    void Show(string placement);

    IAdiveryBanner CreateBanner(string placementId, int bannerType, int bannerPosition);
}

public interface IAdiveryBanner
{
    event Action? OnAdLoaded;

    event Action? OnAdClicked;

    event Action<string>? OnError;

    void LoadAd();

    /// <summary>When it returns, the banner counts as being on the screen.</summary>
    void Show();

    void Hide();

    void Destroy();

    bool IsLoaded();
}

/// <summary>The texts are placement ids.</summary>
public sealed record AdiveryListener(
    Action<AdiveryError?> OnError,
    Action<string> OnInterstitialAdLoaded,
    Action<string> OnInterstitialAdShown,
    Action<string> OnInterstitialAdClosed,
    Action<string> OnInterstitialAdClicked,
    Action<string> OnRewardedAdLoaded,
    Action<string> OnRewardedAdShown,
    Action<AdiveryReward?> OnRewardedAdClosed,
    Action<string> OnRewardedAdClicked);

public sealed record AdiveryError(string PlacementId, string Reason);

public sealed record AdiveryReward(string PlacementId, bool IsRewarded);
