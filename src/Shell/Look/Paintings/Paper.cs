/*
 * Paints a sheet from back to front: shadow, lip, paper, then the frame with its stars. Panel and
 * Card are shared presets.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The sheet of a panel or a speech card, with its frame and four stars.</summary>
public sealed record Paper(float Radius, float FrameInset, float FrameNotch, DropShadow Shadow) : Painting
{
    public static Paper Panel { get; } =
        new(Tokens.Radius.Panel, Tokens.Size.PanelFrameInset, Tokens.Size.PanelFrameNotch, Tokens.Shadow.Panel);

    public static Paper Card { get; } = new(44, 15, 23, Tokens.Shadow.Soft);

    /// <summary>
    /// Only the shadow is counted, so its reach has to cover the drop of the lip as well.
    /// </summary>
    public override float Bleed => Shadow.Reach;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath sheet = Outline.Rounded(Radius).In(box);
        canvas.Shadow(sheet, Shadow);
        canvas.Fill(sheet, Tokens.Color.PaperLip, Tokens.Size.Lip);
        canvas.Fill(sheet, Tokens.Color.Paper, Tokens.Color.PaperLow);
        canvas.Frame(box, FrameInset, FrameNotch, Tokens.Color.PaperLine, Tokens.Color.Gold);
    }
}
