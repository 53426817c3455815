/*
 * Blends and fades colours, with shares and opacities from 0 to 1.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

public static class Colours
{
    /// <summary>
    /// Alpha is blended like the other channels. A channel going from 100 to 200 with a share of
    /// 0.25 becomes 125.
    /// </summary>
    public static SKColor Mix(this SKColor from, SKColor to, float share)
    {
        byte Channel(byte a, byte b) => (byte)MathF.Round(a + (b - a) * share);
        return new SKColor(
            Channel(from.Red, to.Red), Channel(from.Green, to.Green), Channel(from.Blue, to.Blue), Channel(from.Alpha, to.Alpha));
    }

    /// <summary>
    /// The black takes the colour's own alpha, so darkening does not change its transparency.
    /// </summary>
    public static SKColor Darker(this SKColor colour, float share) => colour.Mix(SKColors.Black.WithAlpha(colour.Alpha), share);

    public static SKColor WithOpacity(this SKColor colour, float opacity) => colour.WithAlpha((byte)MathF.Round(255 * opacity));
}
