/*
 * Lays out a coin pack as an upright card of fixed size, which ShopPanel also uses as the cell
 * size of its grid. Purchase, waiting time and amount come from ShopCoinItem.
 */
using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.Shop;

/// <summary>A pack for sale: an upright card, edged in gold when it wears a badge.</summary>
public sealed class PaidPackCard : ShopCoinItem
{
    public static readonly Vector2 CardSize = new(316, 510);

    private Painted _edge = null!;

    protected override void Build()
    {
        Object.Size = CardSize;
        Object.Add<Painted>().Painting = Face.Card(ShopRow.Radius);
        _edge = Object.AddRing(Outline.Rounded(ShopRow.Radius), gap: -1).Stretch(bottom: -Tokens.Size.LipSmall);
        Picture = Object.AddOfferPicture(250, ShopRow.PaleLight).At(Anchor.Top, 0, 164);
        CoinText = Object.AddLabel("Amount", null, Tokens.Type.Title).Sized(CardSize.X - Tokens.Space.L, 80).At(Anchor.Top, 0, 332);
        AddPurchaseButton(ButtonLook.Season).Sized(CardSize.X - 32, 96).At(Anchor.Bottom, 0, -76).Style =
            Tokens.Type.ButtonSmall with { Size = 34 };
        Badge = Object.AddOfferBadge().At(Anchor.Top, 0, 6);
        Badge.Band.MaxWidth = CardSize.X - Tokens.Space.S;
    }

    protected override void Fill(ShopItemModel itemModel)
    {
        base.Fill(itemModel);
        // Relies on ShopItem.Initialize showing the badge before it calls Fill: the edge copies
        // whether the badge is active, and would otherwise follow the previous model.
        _edge.Object.SetActive(Badge.Object.ActiveSelf);
    }
}
