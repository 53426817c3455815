/*
 * Carries System.Numerics matrices over to SkiaSharp, as bounding boxes and as SKMatrix values.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Scenes;

public static class MatrixExtensions
{
    /// <summary>The upright box around a transformed rectangle.</summary>
    public static SKRect Map(this in Matrix3x2 matrix, SKRect rect)
    {
        Vector2 centre = Vector2.Transform(new Vector2(rect.MidX, rect.MidY), matrix);
        // A 100 by 20 rectangle turned by 90 degrees has M11 = 0 and |M21| = 1, so halfWidth is
        // 10.
        float halfWidth = (MathF.Abs(matrix.M11 * rect.Width) + MathF.Abs(matrix.M21 * rect.Height)) / 2;
        float halfHeight = (MathF.Abs(matrix.M12 * rect.Width) + MathF.Abs(matrix.M22 * rect.Height)) / 2;
        return new SKRect(centre.X - halfWidth, centre.Y - halfHeight, centre.X + halfWidth, centre.Y + halfHeight);
    }

    /// <summary>
    /// Numerics multiplies row vectors and Skia column vectors, so M21 goes before M12 here.
    /// </summary>
    public static SKMatrix ToSkia(this in Matrix3x2 matrix) =>
        new(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1);
}
