using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Economy.Store;

/// <summary>Pays the shop's free coin packs. It outlives the shop, so an ad that was watched pays whatever became of the list.</summary>
public sealed class FreePackClaimService(ICoinGrantFlow coinGrantFlow, AdManager adManager, IUiManager uiManager)
{
    /// <summary>The pack with this id has been paid.</summary>
    public event Action<string>? Claimed;

    /// <summary>Pays at once, or after an ad when the pack asks for one. Without an ad, it says so.</summary>
    public void Claim(CoinItemModel pack, Vector2 origin)
    {
        if (!pack.ClaimByAd())
            Pay(pack, origin, $"Shop item {pack.Id}", "free", EconomyAnalyticsContext.DailyShopFree);
        else if (adManager.RewardAdIsReady())
            adManager.ShowRewardedAd("Shop Coin Item", null, null, () => GiveRewardForVideo(pack, origin), ComplainAboutVideo);
        else
            ComplainAboutVideo();
    }

    private void ComplainAboutVideo() => uiManager.Complain(adManager.NoVideoAlert);

    private void GiveRewardForVideo(CoinItemModel pack, Vector2 origin) =>
        Pay(pack, origin, $"Shop Item {pack.Id}", "rewarded_ad", EconomyAnalyticsContext.DailyShopRewardedAd);

    private void Pay(CoinItemModel pack, Vector2 origin, string reason, string claimMode, Func<string, EconomyAnalyticsContext> context)
    {
        string transactionId = RevenueAnalytics.NewAttemptId();
        coinGrantFlow.Grant(pack.Coin, origin, reason, "Shop", economyAnalyticsContext: context(transactionId));
        ProductAnalytics.TrackDailyShopRewardClaimed(claimMode, "coin", pack.Coin, transactionId);
        ShopRemoteConfigUtils.SetItemPurchased(pack.Uuid);
        Claimed?.Invoke(pack.Id);
    }
}
