using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The few outlines that give the game its own look.</summary>
public static class TileShapes
{
    /// <summary>Scalloped disc: icon buttons and level buttons (12 lobes), letter plate (24).</summary>
    public static SKPath Lobed(float cx, float cy, float r, int lobes = 12)
    {
        using var b = new SKPathBuilder();
        float arc = r * MathF.Sin(MathF.PI / lobes) * 1.42f;
        b.MoveTo(cx + r, cy);
        for (int i = 1; i <= lobes; i++)
        {
            float a = MathF.Tau * i / lobes;
            b.ArcTo(arc, arc, 0, SKPathArcSize.Small, SKPathDirection.Clockwise, cx + r * MathF.Cos(a), cy + r * MathF.Sin(a));
        }
        b.Close();
        return b.Detach();
    }

    /// <summary>Eight-pointed star of two squares: empty cells, frame corners, patterns.</summary>
    public static SKPath Star8(float cx, float cy, float r)
    {
        using var b = new SKPathBuilder();
        for (int i = 0; i < 16; i++)
        {
            float a = MathF.PI * i / 8, d = i % 2 == 0 ? r : r * 0.765f, x = cx + d * MathF.Cos(a), y = cy + d * MathF.Sin(a);
            if (i == 0) b.MoveTo(x, y); else b.LineTo(x, y);
        }
        b.Close();
        return b.Detach();
    }

    /// <summary>Inscription band with ogee ends: titles, badges, the countdown.</summary>
    public static SKPath Band(float cx, float cy, float w, float h)
    {
        float e = h * 0.62f, l = cx - w / 2, r = cx + w / 2, t = cy - h / 2, d = cy + h / 2;
        using var b = new SKPathBuilder();
        b.MoveTo(l + e, t);
        b.LineTo(r - e, t);
        b.CubicTo(r - e * 0.42f, t, r - e * 0.5f, cy - h * 0.2f, r, cy);
        b.CubicTo(r - e * 0.5f, cy + h * 0.2f, r - e * 0.42f, d, r - e, d);
        b.LineTo(l + e, d);
        b.CubicTo(l + e * 0.42f, d, l + e * 0.5f, cy + h * 0.2f, l, cy);
        b.CubicTo(l + e * 0.5f, cy - h * 0.2f, l + e * 0.42f, t, l + e, t);
        b.Close();
        return b.Detach();
    }

    /// <summary>Manuscript frame with hollow corners, drawn as a thin line inside panels.</summary>
    public static SKPath Frame(SKRect p, float inset = 22, float notch = 30)
    {
        float l = p.Left + inset, t = p.Top + inset, r = p.Right - inset, d = p.Bottom - inset, n = notch;
        using var b = new SKPathBuilder();
        void Hollow(float x, float y) => b.ArcTo(n, n, 0, SKPathArcSize.Small, SKPathDirection.CounterClockwise, x, y);
        b.MoveTo(l + n, t);
        b.LineTo(r - n, t); Hollow(r, t + n);
        b.LineTo(r, d - n); Hollow(r - n, d);
        b.LineTo(l + n, d); Hollow(l, d - n);
        b.LineTo(l, t + n); Hollow(l + n, t);
        b.Close();
        return b.Detach();
    }

    /// <summary>Pointed garden arch: win panel, windows. Box x, y, w, h.</summary>
    public static SKPath Arch(float x, float y, float w, float h, float spring = 0.5f)
    {
        float s = MathF.Min(h * 0.9f, w * spring), c = x + w / 2;
        using var b = new SKPathBuilder();
        b.MoveTo(x, y + h);
        b.LineTo(x, y + s);
        b.CubicTo(x, y + s * 0.42f, c - w * 0.2f, y + s * 0.2f, c, y);
        b.CubicTo(c + w * 0.2f, y + s * 0.2f, x + w, y + s * 0.42f, x + w, y + s);
        b.LineTo(x + w, y + h);
        b.Close();
        return b.Detach();
    }

    /// <summary>One petal from radius r0 to r1 at an angle: light rays, rosettes.</summary>
    public static SKPath Petal(float cx, float cy, float r0, float r1, float angle, float halfWidth)
    {
        float c = MathF.Cos(angle), s = MathF.Sin(angle), d = r1 - r0;
        SKPoint P(float u, float v) => new(cx + u * c - v * s, cy + u * s + v * c);
        using var b = new SKPathBuilder();
        b.MoveTo(P(r0, 0));
        b.CubicTo(P(r0 + d * 0.15f, halfWidth), P(r0 + d * 0.75f, halfWidth * 1.15f), P(r1, 0));
        b.CubicTo(P(r0 + d * 0.75f, -halfWidth * 1.15f), P(r0 + d * 0.15f, -halfWidth), P(r0, 0));
        b.Close();
        return b.Detach();
    }
}
