using SkiaSharp;

namespace Quorvanta.Game.Ads.Showing;

/// <summary>A loaded ad. Its picture stays packed until it is shown: decoded, it would take megabytes.</summary>
/// <param name="Colours">Of the picture's edge: the top, the lightest, the bottom.</param>
/// <param name="Seconds">Until an interstitial can be closed, or a rewarded ad pays.</param>
internal sealed record Creative(byte[] Picture, SKColor[] Colours, double Seconds, string Link)
{
    /// <summary>Null when the picture cannot be read. Slow; call it off the main thread.</summary>
    public static SKColor[]? ColoursOf(byte[] picture)
    {
        using SKImage? small = ForeignPicture.Decode(picture, pixelHeight: 64);
        using SKPixmap? pixels = small?.PeekPixels();
        if (pixels is null)
            return null;
        SKColor[] edge = [.. Enumerable.Range(0, pixels.Height).Select(y => pixels.GetPixelColor(0, y).WithAlpha(255))];
        return [edge[0], edge.MaxBy(colour => colour.Red + colour.Green + colour.Blue), edge[^1]];
    }
}
