using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.LiveOps;

/// <summary>One showing of an offer's popup. It ties the click and the purchase to that showing in the reports.</summary>
internal sealed record OfferImpression(PurchaseAnalyticsContext Context)
{
    public static OfferImpression Report(ShopItemModel item, string itemType, string placement)
    {
        PurchaseAnalyticsContext context = StoreEventHandler.TrackOfferShown(item.Id, itemType, placement, item.Price, item.CurrencyCode);
        ProductAnalytics.TrackLiveOpsShown(itemType, item.Id);
        return new OfferImpression(context);
    }

    public void ReportClick() => ProductAnalytics.TrackLiveOpsClicked(Context.ItemType, Context.ItemId);

    public void Buy(Action onGranted)
    {
        StoreEventHandler.Instance.TrackOfferClicked(Context);
        StoreEventHandler.Instance.BuyItem(Context.ItemId, onGranted, Context);
    }
}
