using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.Shop;

/// <summary>The end of the ads as a row of the shop. The shop's own list leaves it to the offers on the home screen.</summary>
public sealed class ShopRemoveAdItem : ShopItem
{
    protected override void Build()
    {
        ShopRow.Lay(Object);
        Picture = ShopRow.AddPicture(Object);
        ShopRow.AddTitle(Object, y: 0).Localize("MENU/SHOP/BUNDLE/NO_ADS/TITLE");
        PurchaseButton = Object.AddPriceButton(ButtonLook.Season, ClickPurchaseButton);
        ShopRow.Place(PurchaseButton.Face);
        Badge = Object.AddOfferBadge().At(Anchor.Top);
    }

    protected override void Fill(ShopItemModel itemModel)
    {
    }
}
