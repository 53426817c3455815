using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>
/// A large round picture that turns about its centre. Rotating its object would do, but Skia takes 1.4 ms to draw a turned bitmap
/// of 450 pixels; this turns the pixels itself, once for each angle. Its edge is not smoothed: cover it with a rim.
/// </summary>
public abstract class TurningDisc : BakedGraphic
{
    private BakedBitmap? _upright;
    private BakedBitmap? _turned;
    private float _turnedBy;

    /// <summary>Degrees, clockwise.</summary>
    public float Angle
    {
        get;
        set => Set(ref field, value);
    }

    protected override void OnDestroyed() => _turned?.Dispose();

    private protected override BakedBitmap Shown(BakedBitmap baked)
    {
        if (_upright != baked)
        {
            _turned?.Dispose();
            (_upright, _turned, _turnedBy) = (baked, baked.Blank(), float.NaN);
        }

        if (_turnedBy != Angle)
            Turn(baked.Pixels, _turned!.Pixels, baked.Size, _turnedBy = Angle);
        return _turned!;
    }

    /// <summary>Fills the circle within the target, mixing each pixel from its four nearest in the source. Positions are 16.16.</summary>
    private static void Turn(ReadOnlySpan<uint> source, Span<uint> target, SKSizeI size, float degrees)
    {
        const float One = 1 << 16;
        const uint Even = 0x00FF00FF;
        (float sin, float cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        (int stepX, int stepY, int width) = ((int)(cos * One), (int)(-sin * One), size.Width);
        var centre = new Vector2(size.Width - 1, size.Height - 1) / 2;
        float radius = MathF.Min(centre.X, centre.Y) - 1;

        for (int y = (int)MathF.Ceiling(centre.Y - radius); y <= centre.Y + radius; y++)
        {
            float down = y - centre.Y, reach = MathF.Sqrt(MathF.Max(0, radius * radius - down * down));
            int first = (int)MathF.Ceiling(centre.X - reach), last = (int)(centre.X + reach);
            int fromX = (int)((centre.X + (first - centre.X) * cos + down * sin) * One);
            int fromY = (int)((centre.Y - (first - centre.X) * sin + down * cos) * One);
            for (int to = y * width + first; to <= y * width + last; to++, fromX += stepX, fromY += stepY)
            {
                int from = (fromY >> 16) * width + (fromX >> 16);
                uint a = source[from], b = source[from + 1], c = source[from + width], d = source[from + width + 1];

                // Sixteenths of a pixel, so that the four shares add up to 256 and two channels fit one multiplication.
                uint right = (uint)(fromX >> 12) & 15, below = (uint)(fromY >> 12) & 15;
                uint ofD = right * below, ofB = 16 * right - ofD, ofC = 16 * below - ofD, ofA = 256 - ofB - ofC - ofD;
                uint even = (a & Even) * ofA + (b & Even) * ofB + (c & Even) * ofC + (d & Even) * ofD;
                uint odd = (a >> 8 & Even) * ofA + (b >> 8 & Even) * ofB + (c >> 8 & Even) * ofC + (d >> 8 & Even) * ofD;
                target[to] = even >> 8 & Even | odd & ~Even;
            }
        }
    }
}
