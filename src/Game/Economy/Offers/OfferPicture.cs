using SkiaSharp;

namespace Quorvanta.Game.Economy.Offers;

/// <summary>An item's picture in a halo, which reaches beyond the rectangle.</summary>
public sealed class OfferPicture(SKColor light) : Component
{
    private const float HaloReach = 0.66f;

    private Image _image = null!;

    /// <param name="reference">"TABLE/KEY" of an asset table. Where it names no picture, a coin stands in.</param>
    public void Show(string? reference)
    {
        if (!string.IsNullOrEmpty(reference) && LocalizationUtils.GetLocalizedSprite(reference) is { } picture)
            _image.Picture = picture;
        else
            _image.Show("coin");
    }

    protected override void Build()
    {
        Object.AddHalo(Object.Height * HaloReach, light);
        _image = Object.AddChild("Image").Stretch().Add<Image>();
    }
}
