using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The shape of a face or a ring, whatever its size.</summary>
public readonly record struct Outline
{
    // The lobes of a scalloped disc stand out of its radius by this much.
    private const float LobeReach = 1.05f;

    private float Radius { get; init; }

    public bool IsScalloped { get; private init; }

    /// <summary>Fully round ends; in a square box, a disc.</summary>
    public static Outline Pill => Rounded(float.MaxValue);

    public static Outline Scalloped => new() { IsScalloped = true };

    public static Outline Rounded(float radius) => new() { Radius = radius };

    /// <summary>
    /// The shape in a box; a positive <paramref name="inset"/> gives the parallel line inside it, a negative one outside.
    /// </summary>
    public SKPath In(SKRect box, float inset = 0)
    {
        float half = MathF.Min(box.Width, box.Height) / 2;
        if (IsScalloped)
            return TileShapes.Lobed(box.MidX, box.MidY, (half - inset) / LobeReach);

        float radius = MathF.Max(0, MathF.Min(Radius, half) - inset);
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(SKRect.Inflate(box, -inset, -inset), radius, radius);
        return builder.Detach();
    }
}
