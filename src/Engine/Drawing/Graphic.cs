using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>
/// A component that draws. Moves, fades and resizes are noticed by themselves; any other change needs
/// <see cref="Invalidate"/>, since only the parts of the window that changed are drawn again.
/// </summary>
public abstract class Graphic : Component
{
    /// <summary>Everything <see cref="Draw"/> touches, in local space. What lies outside leaves traces.</summary>
    public virtual SKRect Bounds => SKRect.Inflate(Object.Rect, Overhang, Overhang);

    /// <summary>How far shadows, lips or outlines reach beyond the rectangle.</summary>
    protected virtual float Overhang => 0;

    /// <summary>The alpha inherited from the objects above, 0 to 1. <see cref="Draw"/> must multiply it in.</summary>
    protected float DrawAlpha => Placement.Alpha;

    /// <summary>Pixels per canvas unit, for an object that is not scaled.</summary>
    protected float PixelScale => Object.App.Stage.PixelScale;

    internal Placement Placement { get; set; }
    internal bool IsDirty { get; set; } = true;
    internal long SeenInPass { get; set; }

    public void Invalidate() => IsDirty = true;

    /// <summary>The canvas is in local space. It may be called several times a frame and must allocate nothing.</summary>
    protected abstract void Draw(SKCanvas canvas);

    /// <summary>The colour with <see cref="DrawAlpha"/> multiplied in.</summary>
    protected SKColor Faded(SKColor color) => color.WithAlpha((byte)(color.Alpha * DrawAlpha + 0.5f));

    /// <summary>Sets a property's field, and redraws if that changed it.</summary>
    protected bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return false;
        field = value;
        Invalidate();
        return true;
    }

    internal void Render(SKCanvas canvas) => Draw(canvas);
}

/// <summary>Where and how a graphic was last drawn, in pixels.</summary>
internal readonly record struct Placement(Matrix3x2 Matrix, float Alpha, Mask Mask, Sorting Sorting, Vector2 Size, SKRectI Area);
