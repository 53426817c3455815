using SkiaSharp;

namespace Quorvanta.Game.Chapters;

/// <summary>The dark into which the cards vanish behind the top bar.</summary>
public sealed record TopShade(SKColor Colour) : Painting
{
    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using var gradient = SKShader.CreateLinearGradient(
            new(0, box.Top), new(0, box.Bottom), [Colour, Colour, Colour.WithOpacity(0.45f), Colour.WithAlpha(0)], [0, 0.42f, 0.7f, 1],
            SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = gradient };
        canvas.DrawPaint(paint);
    }
}
