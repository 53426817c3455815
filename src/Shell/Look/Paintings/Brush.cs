using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The strokes that paintings are made of. They allocate: not for code that runs every frame.</summary>
public static class Brush
{
    private const float WideBlur = 48;

    public static void Fill(this SKCanvas canvas, SKPath shape, SKColor colour, float down = 0)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = colour };
        canvas.DrawLower(shape, paint, down);
    }

    /// <summary>Not dithered: that takes several times as long, and steps of one shade do not show.</summary>
    public static void Fill(this SKCanvas canvas, SKPath shape, SKColor top, SKColor bottom)
    {
        SKRect box = shape.TightBounds;
        using var gradient = SKShader.CreateLinearGradient(new(0, box.Top), new(0, box.Bottom), [top, bottom], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { IsAntialias = true, Shader = gradient };
        canvas.DrawPath(shape, paint);
    }

    public static void Stroke(this SKCanvas canvas, SKPath shape, SKColor colour, float width)
    {
        using var paint =
            new SKPaint { IsAntialias = true, Color = colour, IsStroke = true, StrokeWidth = width, StrokeJoin = SKStrokeJoin.Round };
        canvas.DrawPath(shape, paint);
    }

    public static void Shadow(this SKCanvas canvas, SKPath shape, DropShadow shadow)
    {
        if (shadow.Blur >= WideBlur && !shape.IsRoundRect)
        {
            canvas.ShadowFromMiniature(shape, shadow);
            return;
        }

        using SKMaskFilter? blur = shadow.Blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shadow.Blur / 2) : null;
        using var paint = new SKPaint { IsAntialias = true, Color = shadow.Color, MaskFilter = blur };
        canvas.DrawLower(shape, paint, shadow.Y);
    }

    /// <summary>A sliver inside the shape's top edge: light on what is raised, shade in what is sunk.</summary>
    public static void TopEdge(this SKCanvas canvas, SKPath shape, SKColor colour, float depth)
    {
        canvas.Save();
        canvas.Translate(0, depth);
        canvas.ClipPath(shape, SKClipOperation.Difference, antialias: true);
        canvas.Fill(shape, colour, -depth);
        canvas.Restore();
    }

    public static void Star(this SKCanvas canvas, float x, float y, float radius, SKColor colour)
    {
        using SKPath star = TileShapes.Star8(x, y, radius);
        canvas.Fill(star, colour);
    }

    /// <summary>Eight petals around an open heart.</summary>
    public static void Flower(this SKCanvas canvas, float x, float y, float radius, SKColor colour)
    {
        for (int i = 0; i < 8; i++)
        {
            using SKPath petal = TileShapes.Petal(x, y, radius * 0.18f, radius, MathF.Tau * i / 8, radius * 0.22f);
            canvas.Fill(petal, colour);
        }
    }

    /// <summary>The thin frame with hollow corners, and a star in each.</summary>
    public static void Frame(this SKCanvas canvas, SKRect box, float inset, float notch, SKColor line, SKColor stars)
    {
        using SKPath frame = TileShapes.Frame(box, inset, notch);
        canvas.Stroke(frame, line, 3.5f);
        float corner = inset + notch * 0.2f;
        foreach (float x in (float[])[box.Left + corner, box.Right - corner])
        {
            foreach (float y in (float[])[box.Top + corner, box.Bottom - corner])
                canvas.Star(x, y, MathF.Min(11, notch * 0.42f), stars);
        }
    }

    /// <summary>Blurring a shape of a panel's size takes a whole frame, and so soft a shadow looks the same enlarged.</summary>
    private static void ShadowFromMiniature(this SKCanvas canvas, SKPath shape, DropShadow shadow)
    {
        const float Shrink = 8;
        SKRect area = SKRect.Inflate(shape.Bounds, 1.5f * shadow.Blur, 1.5f * shadow.Blur);
        var size = new SKImageInfo((int)(area.Width / Shrink) + 1, (int)(area.Height / Shrink) + 1);
        using var surface = SKSurface.Create(size);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shadow.Blur / 2);
        using var paint = new SKPaint { IsAntialias = true, Color = shadow.Color, MaskFilter = blur };
        surface.Canvas.Scale(1 / Shrink);
        surface.Canvas.Translate(-area.Left, -area.Top);
        surface.Canvas.DrawPath(shape, paint);

        using SKImage miniature = surface.Snapshot();
        var place = SKRect.Create(area.Left, area.Top + shadow.Y, size.Width * Shrink, size.Height * Shrink);
        canvas.DrawImage(miniature, place, new SKSamplingOptions(SKFilterMode.Linear));
    }

    private static void DrawLower(this SKCanvas canvas, SKPath shape, SKPaint paint, float down)
    {
        canvas.Save();
        canvas.Translate(0, down);

        // Told that it is a rounded rectangle, Skia blurs only the corners and stretches the rest.
        using SKRoundRect? rounded = shape.GetRoundRect();
        if (rounded is null)
            canvas.DrawPath(shape, paint);
        else
            canvas.DrawRoundRect(rounded, paint);
        canvas.Restore();
    }
}
