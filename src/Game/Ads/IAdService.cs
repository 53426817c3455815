namespace Quorvanta.Game.Ads;

/// <summary>An ad network, as the <see cref="AdManager"/> sees it. Every call returns at once; outcomes come through the callbacks.</summary>
public interface IAdService
{
    bool IsInterstitialAdLoaded();

    bool IsRewardedAdLoaded();

    void ShowInterstitialAd(Action? onOpened, Action? onClosed, Action? onFailure);

    void ShowRewardedAd(Action? onOpened, Action? onClosed, Action? onRewarded, Action? onFailure);
}
