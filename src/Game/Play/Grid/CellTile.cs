using SkiaSharp;

namespace Quorvanta.Game.Play.Grid;

/// <summary>The tile of a cell, lip included in its box. Its proportions follow the cell's edge.</summary>
public sealed record CellTile(Glaze Glaze, CellTile.Mark Marking) : Painting
{
    public enum Mark { None, Star, InnerLine }

    public override float Bleed => Tokens.Shadow.Cell.Reach + 1;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        float edge = box.Width;
        box.Bottom -= edge * Tokens.Cell.Lip;
        new Face(Glaze, Outline.Rounded(edge * Tokens.Cell.Radius))
        {
            Lip = edge * Tokens.Cell.Lip,
            LineInset = Marking == Mark.InnerLine ? edge * 0.08f : 0,

            // A glazed tile lies on a clay one, which casts the shadow for both.
            Shadow = Marking == Mark.InnerLine ? null : Tokens.Shadow.Cell,
        }.Paint(canvas, box);
        if (Marking == Mark.Star)
            canvas.Star(box.MidX, box.MidY, edge * 0.095f, Glaze.Lip.WithOpacity(0.55f));
    }
}
