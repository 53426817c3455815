using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>
/// A graphic that is painted once into a bitmap at the window's resolution and then only copied: the place for gradients,
/// shadows and paths. It is painted anew when its size, the window's scale or the direction changes, or on <see cref="Repaint"/>.
/// </summary>
public abstract class BakedGraphic : Graphic
{
    private BitmapCache.Entry? _bitmap;
    private int _stageVersion;

    /// <summary>Above 1 for something that rests enlarged; below 1 for something soft and large.</summary>
    public float Resolution
    {
        get;
        set => SetLook(ref field, value);
    } = 1;

    /// <summary>
    /// A value (a tuple, a record) of all that <see cref="Paint"/> depends on besides size and direction. Graphics of one class
    /// with equal looks share one bitmap, and a look that comes back is not painted again. Null shares nothing.
    /// </summary>
    protected virtual object? Look => null;

    public void Repaint()
    {
        Release();
        Invalidate();
    }

    /// <summary>The canvas is in local space. Called rarely, so it may allocate.</summary>
    protected abstract void Paint(SKCanvas canvas);

    /// <summary>Sets a property's field, and repaints if that changed it.</summary>
    protected void SetLook<T>(ref T field, T value)
    {
        if (Set(ref field, value))
            Release();
    }

    protected override void Draw(SKCanvas canvas) => CurrentBitmap().Bitmap.Draw(canvas, DrawAlpha);

    private protected override void ReleaseOnDisable() => Release();

    private BitmapCache.Entry CurrentBitmap()
    {
        int stageVersion = Object.App.Stage.Version;
        if (_bitmap is not null && _bitmap.Key.Bounds == Bounds && _stageVersion == stageVersion)
            return _bitmap;

        Release();
        _stageVersion = stageVersion;
        var key = new BitmapCache.Key(GetType(), Look, Bounds, PixelScale * Resolution, Object.IsMirrored);
        return _bitmap = Object.App.Bitmaps.Acquire(key, Paint);
    }

    private void Release()
    {
        if (_bitmap is not null)
            Object.App.Bitmaps.Release(_bitmap);
        _bitmap = null;
    }
}
