/*
 * Lays out one bundle as a wide tile, with the picture at the start side and the title, contents
 * and price button stacked beside it. Build creates these parts and stores them in inherited
 * properties, and a tap on the price goes to ClickPurchaseButton. The isSpecial flag changes only
 * colours and shine, not the layout. FramedTile paints the background.
 */
using Quorvanta.Game.Economy.Offers;
using SkiaSharp;

namespace Quorvanta.Game.Shop;

/// <summary>A bundle in the shop's list: a glazed, framed tile. The special one is red and shines.</summary>
public sealed class BundleCard(bool isSpecial) : ShopBundleItem
{
    private const float Height = 372;
    private const float Radius = 52;
    private const float TextStart = 384;
    /// <summary>
    /// What remains of the list's width after the text's start at 384 and a margin of 48 at the
    /// end. Title, contents and price button share it, so they line up.
    /// </summary>
    private const float TextWidth = ShopPanel.ListWidth - TextStart - 48;

    protected override void Build()
    {
        Glaze glaze = isSpecial ? Tokens.Button.Danger : Tokens.Button.Lapis;
        Object.Sized(ShopPanel.ListWidth, Height).Add<Painted>().Painting = new FramedTile(glaze);
        Picture = Object.AddOfferPicture(250, Tokens.Color.Halo).At(Anchor.Start, 198, -4);

        // The picture lies on a paper plate, or a red gift would vanish into a red tile.
        Picture.Object.AddPainted("Plate", Face.Flat(Tokens.Color.PaperLow, Outline.Scalloped)).Sized(292).Object.SiblingIndex = 1;
        TitleText = Object.AddLabel("Title", null, Tokens.Type.Heading, glaze.Text, TextAlignment.Start)
            .Sized(TextWidth, 80).Docked(Anchor.TopStart, TextStart, 40);
        Contents = Object.AddOfferContents(68).Sized(TextWidth, 68).Docked(Anchor.TopStart, TextStart, 128);
        Contents.Object.Get<HorizontalLayout>().Alignment = Anchor.Start;

        PurchaseButton = Object.AddPriceButton(isSpecial ? ButtonLook.Primary : ButtonLook.White, ClickPurchaseButton)
            .Sized(TextWidth, 104).Docked(Anchor.BottomStart, TextStart, -46);
        PurchaseButton.Face.Style = Tokens.Type.ButtonSmall with { Size = 48 };
        if (isSpecial)
            PurchaseButton.Face.Body.AddShine(Tokens.Radius.ButtonSmall);
        Timer = Object.AddCountdown("Timer", 60).At(Anchor.BottomStart, 198, -54);
        Badge = Object.AddOfferBadge(68).Docked(Anchor.TopEnd, -64, -26);
        // The badge takes the glaze that the tile does not have, so it stands out on either kind.
        Badge.Band.Glaze = isSpecial ? Tokens.Button.Lapis : Tokens.Button.Danger;
    }

    private sealed record FramedTile : Face
    {
        public FramedTile(Glaze glaze) : base(glaze, Outline.Rounded(Radius)) => (Lip, LineInset) = (Tokens.Size.Lip, 0);

        public override void Paint(SKCanvas canvas, SKRect box)
        {
            // The base face goes first, or its glaze would cover the frame.
            base.Paint(canvas, box);
            canvas.Frame(box, 17, 26, Tokens.Color.Gilt.WithOpacity(0.6f), Tokens.Color.Gold);
        }
    }
}
