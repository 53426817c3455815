using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A sunk track: of a toggle, a slider or a progress bar.</summary>
public sealed record Groove(SKColor Top, SKColor Bottom, SKColor Edge) : Painting
{
    public static Groove Clay { get; } = new(Tokens.Color.PaperInset, Tokens.Color.PaperInset, Tokens.Color.PaperLine);

    public static Groove Of(Glaze glaze) => new(glaze.Bottom, glaze.Top, glaze.Lip.WithOpacity(0.6f));

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath shape = Outline.Pill.In(box);
        canvas.Fill(shape, Top, Bottom);
        canvas.TopEdge(shape, Edge, 3.5f);
    }
}
