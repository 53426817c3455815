/*
 * Paints a vertical pair of colours and strokes faint stars over it, in rows and columns laid out
 * from the middle.
 */
using SkiaSharp;

namespace Quorvanta.Game.Shop;

/// <summary>The wall behind the shop's goods: the season's dark, with a quiet lattice of stars.</summary>
internal sealed record ShopBackdrop(SKColor Top, SKColor Bottom) : Painting
{
    private const float Pitch = 180;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath wall = Outline.Rounded(0).In(box);
        canvas.Fill(wall, Top, Bottom);
        // Columns on each side of the middle one. A width of 992 gives 2.75, cut to 2, plus 1
        // makes 3, so seven stars cross the box and the outer ones overlap its edges.
        int columns = (int)(box.Width / Pitch / 2) + 1;
        for (float y = box.Top; y < box.Bottom + Pitch; y += Pitch)
        {
            for (int column = -columns; column <= columns; column++)
            {
                using SKPath star = TileShapes.Star8(box.MidX + column * Pitch, y, Pitch / 2);
                canvas.Stroke(star, Tokens.Color.White.WithOpacity(0.06f), 3);
            }
        }
    }
}
