/*
 * Paints the band from back to front, shadow, lip, glazed top and gilt line, each later layer
 * covering part of the one before.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>An inscription band with a gilt line.</summary>
public sealed record BandFace(Glaze Glaze) : Painting
{
    /// <summary>
    /// Covers the lowest shadow, which is 16 down, with 4 left for its blur.
    /// </summary>
    public override float Bleed => 20;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        // Both shrink with low bands: a height of 60 gives 5.4 and 6.6, one of 100 the full 8 and
        // 10.
        float lip = MathF.Min(8, box.Height * 0.09f), inset = MathF.Min(10, box.Height * 0.11f);
        using SKPath shape = TileShapes.Band(box.MidX, box.MidY, box.Width, box.Height);
        using SKPath line = TileShapes.Band(box.MidX, box.MidY, box.Width - inset * 2.9f, box.Height - inset * 2);
        canvas.Shadow(shape, Tokens.Shadow.Button with { Y = lip * 2, Blur = 2 });
        for (float down = lip; down > 0; down -= 2)
            canvas.Fill(shape, Glaze.Lip, down);
        canvas.Fill(shape, Glaze.Top, Glaze.Bottom);
        canvas.Stroke(line, Tokens.Color.Gilt, inset * 0.32f);
    }
}
