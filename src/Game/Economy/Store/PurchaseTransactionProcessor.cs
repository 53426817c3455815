using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;

namespace Quorvanta.Game.Economy.Store;

/// <summary>What follows a completed payment: first the coins, then everything that counts purchases.</summary>
public sealed class PurchaseTransactionProcessor(ICoinGrantFlow coinGrantFlow, IPlayerMonetizationService monetization, AdManager adManager)
{
    /// <param name="attemptId">Of the purchase, which the store confirms to every copy of the data folder that asks.</param>
    public void HandlePurchaseItems(ShopItemModel itemData, string attemptId)
    {
        if (itemData.Coin > 0)
            coinGrantFlow.Grant(itemData.Coin, origin: null, "Purchase", "Shop", receipts: [new(attemptId, itemData.Coin)]);
    }

    public void RunPostGrantActions(ShopItemModel itemData)
    {
        Guard.Run(
            () => ShopRemoteConfigUtils.SetItemPurchased(itemData.Uuid),
            failure => MyDebug.LogException(failure, $"Failed to update purchased item state: {itemData.Id}"));
        Step("register purchase metrics", () => monetization.RegisterPurchase(new(itemData.Coin, itemData.Price, itemData.CurrencyCode)));
        if (itemData.RemoveAds)
        {
            Step("remove ads", adManager.HandleRemoveAds);
            Step("note the removal of the ads", PlayFabController.NoteAdRemoval);
        }

        // Local time, because the segment offers compare it with local time.
        Step("store the purchase time", () => Prefs.LastPurchaseTime = TimeController.GetCurrentTime(DateTimeKind.Local).Ticks);

        void Step(string name, Action step) =>
            Guard.Run(step, failure => MyDebug.LogError($"Failed to {name} for {itemData.Id}: {failure}"));
    }
}
