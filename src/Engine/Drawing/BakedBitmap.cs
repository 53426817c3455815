using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>A drawing, painted once at the window's resolution. It may be painted on any thread.</summary>
public sealed class BakedBitmap : IDisposable
{
    private static readonly SKSamplingOptions Exact = new(SKFilterMode.Nearest);
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    private readonly SKImage _image;
    private readonly SKRectI _area;
    private readonly SKRect _bounds;
    private readonly float _scale;
    private nint _pixels;

    /// <param name="bounds">All that <paramref name="paint"/> touches, in local space.</param>
    /// <param name="scale">Pixels per canvas unit.</param>
    public BakedBitmap(SKRect bounds, float scale, Action<SKCanvas> paint)
    {
        // A clear pixel all round gives a turned or scaled copy smooth edges.
        _area = SKRectI.Inflate(SKRectI.Ceiling(Matrix3x2.CreateScale(scale).Map(bounds), outwards: true), 1, 1);
        (_bounds, _scale) = (bounds, scale);
        using var surface = SKSurface.Create(new SKImageInfo(_area.Width, _area.Height));
        surface.Canvas.Translate(-_area.Left, -_area.Top);
        surface.Canvas.Scale(scale);
        paint(surface.Canvas);
        _image = surface.Snapshot();
    }

    public long Bytes => 4L * _area.Width * _area.Height;

    internal SKSizeI Size => _area.Size;

    /// <summary>Row by row. They may be changed: drawn without mipmaps, an image leaves no copy of itself in Skia.</summary>
    internal unsafe Span<uint> Pixels
    {
        get
        {
            if (_pixels == 0)
            {
                using SKPixmap pixmap = _image.PeekPixels();
                _pixels = pixmap.GetPixels();
            }

            return new Span<uint>((void*)_pixels, _area.Width * _area.Height);
        }
    }

    /// <summary>A clear bitmap that covers the same pixels.</summary>
    internal BakedBitmap Blank() => new(_bounds, _scale, _ => { });

    /// <summary>The canvas is in local space.</summary>
    public void Draw(SKCanvas canvas, float alpha)
    {
        SKMatrix matrix = canvas.TotalMatrix;
        bool isPixelForPixel = matrix is { SkewX: 0, SkewY: 0 }
            && MathF.Abs(matrix.ScaleX / _scale - 1) < 1e-4f && MathF.Abs(matrix.ScaleY / _scale - 1) < 1e-4f;

        canvas.Save();
        if (isPixelForPixel)
        {
            // On whole pixels the copy is sharp, and several times faster.
            canvas.ResetMatrix();
            canvas.Translate(MathF.Round(matrix.TransX), MathF.Round(matrix.TransY));
        }
        else
        {
            canvas.Scale(1 / _scale);
        }

        canvas.DrawImage(_image, _area.Left, _area.Top, isPixelForPixel ? Exact : Smooth, App.Current.Bitmaps.PaintFor(alpha));
        canvas.Restore();
    }

    public void Dispose() => _image.Dispose();
}
