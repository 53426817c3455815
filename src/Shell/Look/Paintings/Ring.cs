using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A gold line around a shape: the keyboard's focus, the target of a tutorial, the next answer.</summary>
public sealed record Ring(Outline Outline, float Gap = 6, float Width = 6) : Painting
{
    public override float Bleed => Gap + Width + 2;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath line = Outline.In(box, -(Gap + Width / 2));
        canvas.Stroke(line, Tokens.Color.GoldRing, Width);
    }
}
