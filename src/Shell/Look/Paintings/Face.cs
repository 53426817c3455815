using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A glazed tile, the base of all that can be pressed. The box is its top side; lip and shadow lie below the box.</summary>
public record Face(Glaze Glaze, Outline Outline) : Painting
{
    public float Lip { get; init; } = Tokens.Size.LipSmall;

    public DropShadow? Shadow { get; init; } = Tokens.Shadow.Soft;

    /// <summary>The distance of the thin inner line from the edge; 0 for none.</summary>
    public float LineInset { get; init; } = 10;

    public override float Bleed => MathF.Max(Lip, Shadow?.Reach ?? 0) + 1;

    /// <summary>A plain patch of colour.</summary>
    public static Face Flat(SKColor colour, Outline outline) => new(Glaze.Flat(colour), outline) { Lip = 0, Shadow = null, LineInset = 0 };

    /// <summary>Plain raised paper.</summary>
    public static Face Card(float radius) =>
        new(Tokens.Button.White with { Top = Tokens.Color.Paper, Bottom = Tokens.Color.PaperLow }, Outline.Rounded(radius))
        {
            LineInset = 0,
        };

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath shape = Outline.In(box);
        if (Shadow is { } shadow)
            canvas.Shadow(shape, shadow);

        // Swept rather than moved, or the lip of a scalloped face would show gaps at its sides.
        for (float down = Lip; down > 0; down -= 2)
            canvas.Fill(shape, Glaze.Lip, down);

        canvas.Fill(shape, Glaze.Top, Glaze.Bottom);
        canvas.TopEdge(shape, Outline.IsScalloped ? Glaze.Shine.WithAlpha((byte)(Glaze.Shine.Alpha / 2)) : Glaze.Shine, 3);
        if (LineInset > 0)
        {
            using SKPath line = Outline.IsScalloped ? Outline.Pill.In(box, box.Height * 0.11f) : Outline.In(box, LineInset);
            canvas.Stroke(line, Glaze.Text.WithOpacity(0.19f), 2.25f);
        }
    }
}
