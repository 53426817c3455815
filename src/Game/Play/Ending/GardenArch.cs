/*
 * Paints the ending's paper sheet from back to front: shadow, lip, paper, inner line, and then the
 * window with its glow and frame. Sheet gives both the outer edge and the inset line, so the two
 * keep the same shape. WindowFoot is public because MainEnding places its praise band by it.
 */
using SkiaSharp;

namespace Quorvanta.Game.Play.Ending;

/// <summary>The ending's sheet: a pointed arch of paper with a window onto the season's sky.</summary>
public sealed record GardenArch(SKColor Accent, SKColor Sky) : Painting
{
    public const float WindowFoot = 585;

    private const float CornerRadius = 56;
    private const float WindowInset = 72;

    public override float Bleed => Tokens.Shadow.Panel.Reach;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using SKPath sheet = Sheet(box, inset: 0);
        canvas.Shadow(sheet, Tokens.Shadow.Panel);
        canvas.Fill(sheet, Tokens.Color.PaperLip, Tokens.Size.Lip);
        canvas.Fill(sheet, Tokens.Color.Paper, Tokens.Color.PaperLow);
        using SKPath line = Sheet(box, inset: 30);
        canvas.Stroke(line, Tokens.Color.PaperLine, 3);

        float top = WindowInset * 1.15f;
        using SKPath window =
            TileShapes.Arch(box.Left + WindowInset, box.Top + top, box.Width - 2 * WindowInset, WindowFoot - top, spring: 0.47f);

        // Only the sky's hue: the winter night, merely thinned with white, would be grey.
        canvas.Fill(window, SKColor.FromHsl(Sky.Hue, 62, 80), Tokens.Color.PaperLow);
        // The clip keeps the glow inside the window. It is lifted before the frame is drawn, or
        // the outer half of that stroke would be cut off.
        canvas.Save();
        canvas.ClipPath(window, antialias: true);
        new Halo(Tokens.Color.White).Paint(canvas, SKRect.Create(box.MidX - 230, box.Top + 60, 460, 460));
        canvas.Restore();
        canvas.Stroke(window, Accent, 8);
    }

    /// <summary>
    /// Cuts the arch with a rounded box that starts CornerRadius higher, so only the bottom corners
    /// are rounded.
    /// </summary>
    private static SKPath Sheet(SKRect box, float inset)
    {
        var inner = new SKRect(box.Left + inset, box.Top + inset * 1.25f, box.Right - inset, box.Bottom - inset);
        using SKPath arch = TileShapes.Arch(inner.Left, inner.Top, inner.Width, inner.Height, spring: 0.47f);
        using SKPath foot = Outline.Rounded(CornerRadius - inset / 2).In(inner with { Top = inner.Top - CornerRadius });
        return arch.Op(foot, SKPathOp.Intersect);
    }
}
