namespace Quorvanta.Game.Ads;

// For an IAdService that can stop a load which the manager has given up on. In any other the load simply finishes.

public interface IRewardedAdLoadCancellation
{
    void CancelPendingRewardedAdLoad();
}

public interface IInterstitialAdLoadCancellation
{
    void CancelPendingInterstitialAdLoad();
}

public interface IBannerAdLoadCancellation
{
    void CancelPendingBannerAdLoad();
}
