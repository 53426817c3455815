using SkiaSharp;

namespace Quorvanta.Game.Ads.Showing;

/// <summary>A loaded ad. Its picture stays packed until it is shown: decoded, it would take megabytes.</summary>
/// <param name="Colours">Those of the picture's edge, at the <see cref="ColourPlaces"/>.</param>
/// <param name="Seconds">Until an interstitial can be closed, or a rewarded ad pays.</param>
internal sealed record Creative(byte[] Picture, SKColor[] Colours, double Seconds, string Link)
{
    /// <summary>Sky, horizon and ground, as shares of the height.</summary>
    public static float[] ColourPlaces { get; } = [0, 0.6f, 1];

    /// <summary>Null when the picture cannot be read. Slow; call it off the main thread.</summary>
    public static SKColor[]? ColoursOf(byte[] picture)
    {
        using SKImage? small = ForeignPicture.Decode(picture, pixelHeight: 64);
        using SKPixmap? pixels = small?.PeekPixels();
        return pixels is null
            ? null
            : Array.ConvertAll(ColourPlaces, place => pixels.GetPixelColor(0, (int)(place * (pixels.Height - 1))).WithAlpha(255));
    }
}
