using SkiaSharp;

namespace Quorvanta.Game.Economy.Offers;

/// <summary>The widgets of whatever sells. Each is empty until it is told to <c>Show</c> an item of the catalogue.</summary>
public static class OfferKit
{
    extension(SceneObject parent)
    {
        public PriceButton AddPriceButton(ButtonLook look, Action onTapped) =>
            parent.AddButton("Price", null, look, onTapped: onTapped).Object.Add<PriceButton>();

        /// <summary>Saffron light, for paper, unless told otherwise.</summary>
        public OfferPicture AddOfferPicture(float size, SKColor? light = null) =>
            parent.AddChild("Picture").Sized(size).Add(new OfferPicture(light ?? Tokens.Color.Saffron));

        public OfferContents AddOfferContents(float height = 84) => parent.AddRow("Contents", height, height / 4).Add<OfferContents>();

        public OfferBadge AddOfferBadge(float height = 64) => parent.AddBand("Badge", null, height).Object.Add<OfferBadge>();
    }
}
