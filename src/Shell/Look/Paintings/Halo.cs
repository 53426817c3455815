/*
 * Paints a round glow and then a wreath of alternating long and short petals over it, all in one
 * colour. One paint serves every shape, and only its shader is swapped before each draw.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>Calm light behind a prize. Glow and petals fade before they end.</summary>
public sealed record Halo(SKColor Colour) : Painting
{
    /// <summary>
    /// Keep it even, or two long petals would meet where the circle closes.
    /// </summary>
    private const int Petals = 32;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        float radius = MathF.Min(box.Width, box.Height) / 2;
        using var paint = new SKPaint { IsAntialias = true, IsDither = true };

        using SKShader glow = Fading(box, radius * 0.8f, 0.6f, 0.24f);
        paint.Shader = glow;
        canvas.DrawCircle(box.MidX, box.MidY, radius, paint);

        for (int i = 0; i < Petals; i++)
        {
            bool isLong = i % 2 == 0;
            // Also the radius of the petal's gradient, so that long and short tips alike end fully
            // clear.
            float reach = isLong ? radius : radius * 0.84f;
            using SKPath petal =
                TileShapes.Petal(box.MidX, box.MidY, radius * 0.1f, reach, MathF.Tau * i / Petals, radius * (isLong ? 0.06f : 0.05f));
            using SKShader light = Fading(box, reach, 0.4f, 0.3f);
            paint.Shader = light;
            canvas.DrawPath(petal, paint);
        }
    }

    /// <summary>
    /// Without stop positions the three colours are spaced evenly, so the middle one lies at half
    /// the radius; clamping keeps all beyond the radius clear.
    /// </summary>
    private SKShader Fading(SKRect box, float radius, float atCentre, float halfway) => SKShader.CreateRadialGradient(
        new SKPoint(box.MidX, box.MidY), radius, [Colour.WithOpacity(atCentre), Colour.WithOpacity(halfway), Colour.WithAlpha(0)],
        SKShaderTileMode.Clamp);
}
