using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The white knob of a toggle or a slider, with a flower unless that is transparent.</summary>
public sealed record Knob(SKColor Flower = default) : Painting
{
    private static readonly Face Disc = new(Tokens.Button.White, Outline.Pill) { Lip = 4, LineInset = 0, Shadow = Tokens.Shadow.Cell };

    public override float Bleed => Disc.Bleed;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        Disc.Paint(canvas, box);
        canvas.Flower(box.MidX, box.MidY, box.Height * 0.3f, Flower);
    }
}
