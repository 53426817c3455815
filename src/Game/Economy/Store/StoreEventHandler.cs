using System.Globalization;
using static Quorvanta.Game.Economy.EconomyReasons;

namespace Quorvanta.Game.Economy.Store;

/// <summary>The store front: reports offers and hands out what was bought. It has no way to take a payment yet.</summary>
public sealed class StoreEventHandler(IPlayerMonetizationService monetization, PurchaseTransactionProcessor processor)
{
    private const string Channel = "unknown";

    private Action<string>? _purchased;

    /// <summary>The item with this id has been bought and handed out.</summary>
    public static event Action<string>? OnPurchased
    {
        add => Instance._purchased += value;
        remove => Instance._purchased -= value;
    }

    public static StoreEventHandler Instance => App.Service<StoreEventHandler>();

    /// <summary>The offer that was clicked last.</summary>
    public PurchaseAnalyticsContext? CurrentOffer { get; private set; }

    public static PurchaseAnalyticsContext CreateAnalyticsContext(
        string itemId, string itemType, string placement, double price, string? currency) => new()
    {
        ImpressionId = RevenueAnalytics.NewAttemptId(),
        ItemId = itemId,
        ItemType = OrUnknown(itemType),
        Price = Math.Max(0, price),
        Currency = string.IsNullOrWhiteSpace(currency) ? "UNKNOWN" : currency,
        Store = Channel,
        Placement = OrUnknown(placement),
        PlayerSegment = Instance.CaptureSegment(),
        ConfigVersion = Prefs.CustomRemoteConfigVersion.ToString(CultureInfo.InvariantCulture),
        CreatedAtUnixSeconds = App.Current.Clock.GetUtcNow().ToUnixTimeSeconds(),
    };

    /// <returns>What the offer's view keeps for <see cref="TrackOfferClicked"/>.</returns>
    public static PurchaseAnalyticsContext TrackOfferShown(string itemId, string itemType, string placement, double price, string? currency)
    {
        PurchaseAnalyticsContext offer = CreateAnalyticsContext(itemId, itemType, placement, price, currency);
        RevenueAnalytics.TrackOfferShown(
            offer.ItemId, offer.ItemType, offer.Placement, offer.Price, offer.Currency,
            offer.ImpressionId, offer.PlayerSegment, offer.ConfigVersion, offer.Store);
        return offer;
    }

    public void TrackOfferClicked(PurchaseAnalyticsContext? offer)
    {
        if (offer is null)
            return;

        offer.PurchaseAttemptId = RevenueAnalytics.NewAttemptId();
        CurrentOffer = offer;
        RevenueAnalytics.TrackOfferClicked(
            offer.ItemId, offer.ItemType, offer.Placement, offer.Price, offer.Currency,
            offer.ImpressionId, offer.PurchaseAttemptId, offer.PlayerSegment, offer.ConfigVersion, offer.Store);
    }

    /// <summary>Hands out an item whose payment is complete.</summary>
    internal void Deliver(ShopItemModel item)
    {
        processor.HandlePurchaseItems(item);
        processor.RunPostGrantActions(item);
        _purchased?.Invoke(item.Id);
    }

    private string CaptureSegment()
    {
        string? segment = null;
        Guard.Run(
            () => segment = monetization.PlayerSegment(),
            failure => MyDebug.LogError($"Failed to capture purchase player segment: {failure}"));
        return OrUnknown(segment);
    }
}
