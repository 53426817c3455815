using SkiaSharp;

namespace Quorvanta.Engine.Ui;

/// <summary>A line with round ends and corners through points of the object's local space.</summary>
public sealed class Polyline : Graphic
{
    private readonly List<Vector2> _points = [];
    private readonly SKPaint _paint = new() { StrokeCap = SKStrokeCap.Round, IsAntialias = true };
    private SKRect _box;

    public float Width
    {
        get;
        set => Set(ref field, value);
    }

    public SKColor Color
    {
        get;
        set => Set(ref field, value);
    }

    public override SKRect Bounds => _points.Count < 2 ? SKRect.Empty : SKRect.Inflate(_box, Width / 2, Width / 2);

    public void SetPoints(ReadOnlySpan<Vector2> points)
    {
        if (points.SequenceEqual(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_points)))
            return;
        _points.Clear();
        _points.AddRange(points);
        (Vector2 min, Vector2 max) = (Vector2.PositiveInfinity, Vector2.NegativeInfinity);
        foreach (Vector2 point in points)
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        _box = new SKRect(min.X, min.Y, max.X, max.Y);
        Invalidate();
    }

    // Leg by leg, since a path would be a new object whenever the pointer moves.
    protected override void Draw(SKCanvas canvas)
    {
        _paint.Color = Faded(Color);
        _paint.StrokeWidth = Width;
        for (int i = 1; i < _points.Count; i++)
            canvas.DrawLine(_points[i - 1], _points[i], _paint);
    }

    protected override void OnDestroyed() => _paint.Dispose();
}
