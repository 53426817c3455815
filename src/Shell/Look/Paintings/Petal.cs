using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A petal or a leaf, lying along the box's width.</summary>
public sealed record Petal(SKColor Colour) : Painting
{
    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath petal = TileShapes.Petal(box.Left, box.MidY, 0, box.Width, 0, box.Height * 0.6f);
        canvas.Fill(petal, Colour);
    }
}
