/*
 * Describes a movement of coins by item type, item id, the event that caused it and a transaction
 * id. The factory methods fix the texts for the known rewards, so that callers supply the
 * transaction id and, for the monthly challenge, the item id.
 */
namespace Quorvanta.Core.Tracking;

/// <summary>Why coins moved. It travels with a grant, so that the reward's event and the wallet's share one transaction id.</summary>
public readonly record struct EconomyAnalyticsContext(string ItemType, string ItemId, string TriggerEvent, string TransactionId)
{
    public static EconomyAnalyticsContext DailyShopFree(string transactionId) =>
        new(EconomyItemTypes.Reward, "dailyshop_free_reward", AnalyticsEventNames.DailyShopRewardClaimed, transactionId);

    /// <summary>
    /// Shares its trigger event with the free reward; the item type and id tell the two apart.
    /// </summary>
    public static EconomyAnalyticsContext DailyShopRewardedAd(string transactionId) =>
        new(EconomyItemTypes.AdReward, "dailyshop_ad_reward", AnalyticsEventNames.DailyShopRewardClaimed, transactionId);

    public static EconomyAnalyticsContext SpinnerNormal(string transactionId) =>
        new(EconomyItemTypes.Reward, "spinner_normal_reward", AnalyticsEventNames.SpinnerClaimed, transactionId);

    public static EconomyAnalyticsContext SpinnerDoubleAd(string transactionId) =>
        new(EconomyItemTypes.AdReward, "spinner_double_ad_reward", AnalyticsEventNames.SpinnerClaimed, transactionId);

    public static EconomyAnalyticsContext MonthlyChallengeReward(string itemId, string transactionId) =>
        new(EconomyItemTypes.Reward, itemId, AnalyticsEventNames.MonthlyChallengeRewardGranted, transactionId);
}
