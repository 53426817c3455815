using SkiaSharp;

namespace Quorvanta.Shell.Look;

public readonly record struct DropShadow(float Y, float Blur, SKColor Color)
{
    /// <summary>How far beyond its shape the shadow can still be seen.</summary>
    public float Reach => Y + Blur * 1.25f;
}
