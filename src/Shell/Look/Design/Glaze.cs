using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The colours of a face: its gradient, the lip below it, what is written on it, and the light on its top edge.</summary>
public readonly record struct Glaze(SKColor Top, SKColor Bottom, SKColor Lip, SKColor Text, SKColor Shine)
{
    /// <summary>A glaze with white text, worked out from one dark colour, such as a verdict's or a toast's.</summary>
    public static Glaze From(SKColor colour) => Tokens.Button.Positive with
    {
        Top = colour.Mix(Tokens.Color.White, 0.06f),
        Bottom = colour.Darker(0.1f),
        Lip = colour.Darker(0.38f),
    };

    /// <summary>One colour without gradient or light.</summary>
    public static Glaze Flat(SKColor colour) => new(colour, colour, colour, Tokens.Color.Ink, SKColors.Empty);
}
