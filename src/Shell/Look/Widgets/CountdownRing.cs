/*
 * Strokes part of the ellipse within the object's rectangle, with one paint kept until the ring is
 * destroyed.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>An arc that runs clockwise from the top.</summary>
public sealed class CountdownRing : Graphic
{
    private const float Thickness = 7;

    private readonly SKPaint _paint = new() { IsStroke = true, StrokeWidth = Thickness, StrokeCap = SKStrokeCap.Round, IsAntialias = true };

    public SKColor Colour { get; init; } = Tokens.Color.Pomegranate;

    public float Share
    {
        get;
        set => Set(ref field, value);
    } = 1;

    /// <summary>
    /// The stroke straddles the rectangle's edge, so 3.5 of its 7 units lie outside.
    /// </summary>
    protected override float Overhang => Thickness;

    protected override void Draw(SKCanvas canvas)
    {
        _paint.Color = Faded(Colour);
        // A Share of 0.25 sweeps 90 degrees, from the top to the right.
        canvas.DrawArc(Object.Rect, -90, 360 * Share, useCenter: false, _paint);
    }

    protected override void OnDestroyed() => _paint.Dispose();
}
