using Quorvanta.Game.Economy.Offers;
using SkiaSharp;

namespace Quorvanta.Game.Shop;

/// <summary>The measures of a low entry across the whole list: picture, title, button.</summary>
internal static class ShopRow
{
    public const float Radius = 44;
    public const float TextStart = 200;

    private const float Height = 160;
    private const float ButtonWidth = 310;

    /// <summary>A paler halo than usual: gold coins would be hard to see against saffron.</summary>
    public static SKColor PaleLight => Tokens.Color.Saffron.Mix(Tokens.Color.Paper, 0.55f);

    public static void Lay(SceneObject row) => row.Sized(ShopPanel.ListWidth, Height).Add<Painted>().Painting = Face.Card(Radius);

    public static OfferPicture AddPicture(SceneObject row) => row.AddOfferPicture(136, PaleLight).At(Anchor.Start, 104);

    public static Text AddTitle(SceneObject row, float y) =>
        row.AddLabel("Title", null, Tokens.Type.ButtonSmall, alignment: TextAlignment.Start)
            .Sized(ShopPanel.ListWidth - TextStart - ButtonWidth - 2 * Tokens.Space.M, 64).Docked(Anchor.Start, TextStart, y);

    public static void Place(FaceButton button) => button.Sized(ButtonWidth, 100).Docked(Anchor.End, -28, -4);
}
