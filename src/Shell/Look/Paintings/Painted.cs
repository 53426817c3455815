/*
 * Hands its painting to the baking base class as the look, the overhang and the painter; without a
 * painting or a size its bounds are empty.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>Shows a painting in its object's rectangle.</summary>
public sealed class Painted : BakedGraphic
{
    public Painting? Painting
    {
        get;
        set => SetLook(ref field, value);
    }

    public override SKRect Bounds => Painting is null || Object.Width <= 0 || Object.Height <= 0 ? SKRect.Empty : base.Bounds;

    protected override float Overhang => Painting?.Bleed ?? 0;

    protected override object? Look => Painting;

    /// <summary>
    /// Needs a painting to be set.
    /// </summary>
    protected override void Paint(SKCanvas canvas) => Painting!.Paint(canvas, Object.Rect);
}
