using Quorvanta.Game.Economy.Offers;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Shop;

/// <summary>An entry of the shop: reports its offer, and hands a click on its price to the store front.</summary>
public abstract class ShopItem : Component
{
    private PurchaseAnalyticsContext? _offerAnalyticsContext;

    /// <summary>The entry's item was bought or claimed.</summary>
    public event Action? OnSuccessPurchased;

    /// <summary>Null until the entry is initialised.</summary>
    public ShopItemModel? Model { get; private set; }

    protected PriceButton PurchaseButton { get; set; } = null!;

    protected OfferPicture Picture { get; set; } = null!;

    protected OfferBadge Badge { get; set; } = null!;

    /// <summary>Fills the entry in, hidden or not.</summary>
    /// <param name="onLoaded">Runs once: when the picture is there too, or has turned out to be missing.</param>
    public virtual void Initialize(ShopItemModel itemModel, Action? onLoaded = null)
    {
        Model = itemModel;
        string offerType = itemModel is ShopBundleItemModel ? "bundle" : itemModel.RemoveAds ? "no_ads" : "coinpack";
        _offerAnalyticsContext =
            StoreEventHandler.TrackOfferShown(itemModel.Id, offerType, "shop", itemModel.Price, itemModel.CurrencyCode);
        RunWhileAlive(async destroyed =>
        {
            try
            {
                PurchaseButton.Show(itemModel);
                Badge.Show(itemModel.Badge, itemModel.Discount);
                Fill(itemModel);
                await LocalizationUtils.PreloadSprite(itemModel.Icon ?? "").WaitAsync(destroyed);
                Picture.Show(itemModel.Icon);
            }
            finally
            {
                onLoaded?.Invoke();
            }
        });
    }

    /// <summary>What this kind of entry shows besides price, badge and picture.</summary>
    protected abstract void Fill(ShopItemModel itemModel);

    protected virtual void ClickPurchaseButton()
    {
        if (Model is not { } item)
            return;

        MyDebug.Info($"Start Purchase Item : {item.Id}");
        if (item.IsFree)
        {
            OnFreeItemPurchaseRequested();
            return;
        }

        StoreEventHandler.Instance.TrackOfferClicked(_offerAnalyticsContext);
        StoreEventHandler.Instance.BuyItem(item, SuccessPurchased, _offerAnalyticsContext);
    }

    protected virtual void OnFreeItemPurchaseRequested() => MyDebug.LogWarning($"Free claim is not implemented for shop item: {Model?.Id}");

    /// <summary>Whoever hears of it may destroy the entry within the call.</summary>
    protected void RaiseSuccess() => OnSuccessPurchased?.Invoke();

    private void SuccessPurchased()
    {
        if (IsActiveAndEnabled)
            RaiseSuccess();
        if (IsActiveAndEnabled)
            Initialize(Model!);
    }
}
