/*
 * Draws its object's rectangle, with rounded corners if asked, using a paint borrowed from the
 * app's bitmaps.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Ui;

/// <summary>The rectangle in one colour. Cheap to resize and recolour in every frame.</summary>
public sealed class Fill : Graphic
{
    public SKColor Color
    {
        get;
        set => Set(ref field, value);
    }

    public float CornerRadius
    {
        get;
        set => Set(ref field, value);
    }

    protected override void Draw(SKCanvas canvas)
    {
        SKPaint paint = Object.App.Bitmaps.PaintFor(1);
        paint.Color = Faded(Color);
        // At most half the shorter side: 100 by 40 with a radius of 30 gets 20.
        float radius = MathF.Min(CornerRadius, MathF.Min(Object.Width, Object.Height) / 2);
        paint.IsAntialias = radius > 0;
        canvas.DrawRoundRect(Object.Rect, radius, radius, paint);
        paint.IsAntialias = false;
    }
}
