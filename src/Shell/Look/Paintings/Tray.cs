/*
 * Paints a translucent sheet and frame around the cells, then a sprig at the middle of the frame's
 * top and bottom lines. Everything is placed from the box once it has been widened by Margin.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A frame of light around a small grid, so that few words don't float in an empty sky. The box is that of the cells.</summary>
public sealed record Tray(SKColor Accent) : Painting
{
    private const float Margin = 58;
    private const float FrameInset = 14;

    /// <summary>
    /// The sprig's star has radius 22 and sits 14 inside the widened box, so it stands out by 8;
    /// the 10 covers that.
    /// </summary>
    public override float Bleed => Margin + 10;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        // The box is a struct passed by value, so the caller's stays as it was.
        box.Inflate(Margin, Margin);
        SKColor light = Tokens.Color.White.WithOpacity(0.75f);
        using SKPath veil = Outline.Rounded(52).In(box);
        canvas.Fill(veil, Tokens.Color.White.WithOpacity(0.2f));
        canvas.Frame(box, FrameInset, Tokens.Size.PanelFrameNotch, light, light);
        PaintSprig(canvas, box.MidX, box.Top + FrameInset);
        PaintSprig(canvas, box.MidX, box.Bottom - FrameInset);
    }

    private void PaintSprig(SKCanvas canvas, float x, float y)
    {
        for (int pair = 0; pair < 3; pair++)
        {
            foreach (int side in (int[])[-1, 1])
            {
                foreach (float tilt in (float[])[-0.7f, 0.7f])
                {
                    // Adding half a turn makes the left petals point outwards as the right ones
                    // do.
                    float angle = (side < 0 ? MathF.PI : 0) + tilt;
                    using SKPath petal = TileShapes.Petal(x + side * (28 + pair * 27), y, 2, 32 - pair * 4, angle, 8 - pair);
                    canvas.Fill(petal, Tokens.Color.White.WithOpacity(0.9f - pair * 0.18f));
                }
            }
        }
        canvas.Star(x, y, 22, Tokens.Color.White);
        canvas.Star(x, y, 10, Accent);
    }
}
