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

    public void ReportLiveOpsClick() => ProductAnalytics.TrackLiveOpsClicked(Context.ItemType, Context.ItemId);

    public void ReportOfferClick() => StoreEventHandler.Instance.TrackOfferClicked(Context);

    /// <summary>Report the clicks first: whoever reads the events expects them before the purchase's.</summary>
    public void Buy(ShopItemModel item, Action onGranted) => StoreEventHandler.Instance.BuyItem(item, onGranted, Context);
}
