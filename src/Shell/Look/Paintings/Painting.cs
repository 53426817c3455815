using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>
/// What a widget looks like, as a value. It is painted once per size into a bitmap that all equal paintings share,
/// so <see cref="Paint"/> may be as slow and allocate as much as it likes.
/// </summary>
public abstract record Painting
{
    /// <summary>How far lip, shadow or glow reach beyond the box.</summary>
    public virtual float Bleed => 0;

    public abstract void Paint(SKCanvas canvas, SKRect box);
}
