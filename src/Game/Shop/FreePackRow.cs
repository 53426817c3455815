/*
 * Lays out a free coin pack as a low row with the measures of ShopRow, and fills in the parts that
 * ShopCoinItem and ShopItem work with.
 */
using Quorvanta.Game.Economy.Offers;

namespace Quorvanta.Game.Shop;

/// <summary>A free pack: a row that shines while there is something to collect.</summary>
public sealed class FreePackRow : ShopCoinItem
{
    private const float CoinSize = 48;

    private Shine _shiny = null!;

    protected override void Build()
    {
        ShopRow.Lay(Object);
        Picture = ShopRow.AddPicture(Object);
        ShopRow.AddTitle(Object, y: -30).Localize("MENU/SHOP/FREE_COINS/TITLE");
        Object.AddPicture("coin", CoinSize).Docked(Anchor.Start, ShopRow.TextStart, 32);
        // Starts to the right of the coin: 200 for the text start, 48 for the coin, then a small
        // space.
        CoinText = Object.AddLabel("Amount", null, Tokens.Type.Number, Tokens.Color.InkSoft, TextAlignment.Start)
            .Sized(300, 60).Docked(Anchor.Start, ShopRow.TextStart + CoinSize + Tokens.Space.S, 32);

        FaceButton button = AddPurchaseButton(ButtonLook.Positive);
        ShopRow.Place(button);
        _shiny = button.Body.AddShine(Tokens.Radius.ButtonSmall);
        Badge = Object.AddOfferBadge().At(Anchor.Top);
    }

    /// <summary>
    /// Runs whenever the base class checks the pack's waiting time, so the shine stops while the
    /// button counts down.
    /// </summary>
    protected override void ShowAvailable(bool isAvailable)
    {
        base.ShowAvailable(isAvailable);
        _shiny.Enabled = isAvailable;
    }
}
