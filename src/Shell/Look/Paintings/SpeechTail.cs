/*
 * Paints a curved tail twice, first lowered by Lip in the lip colour and then in place, so that
 * only a strip shows beneath.
 */
using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>The tail of a speech card, pointing down.</summary>
public sealed record SpeechTail(SKColor Colour, float Lip) : Painting
{
    public override float Bleed => Lip;

    public override void Paint(SKCanvas canvas, SKRect box)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(box.Left, box.Top);
        // Control points nearer the centre than a straight edge bend both sides inwards, towards a
        // slender tip.
        builder.QuadTo(box.MidX - box.Width * 0.14f, box.MidY - box.Height * 0.1f, box.MidX, box.Bottom);
        builder.QuadTo(box.MidX + box.Width * 0.14f, box.MidY - box.Height * 0.1f, box.Right, box.Top);
        builder.Close();
        using SKPath tail = builder.Detach();
        canvas.Fill(tail, Tokens.Color.PaperLip, Lip);
        canvas.Fill(tail, Colour);
    }
}
