using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>The room a text has and how it is set there. A side of zero length sets no limit.</summary>
/// <param name="Baseline">Below the middle of a line, in ems.</param>
/// <param name="LineHeight">In ems.</param>
/// <param name="Alignment">Where the lines stand: x and y from 0 (left, top) to 1.</param>
/// <param name="MinScale">1 for a text that never shrinks.</param>
internal readonly record struct TextBox(
    SKSize Room, float Size, float Baseline, float LineHeight, SKPoint Alignment, bool Wrap, float MinScale, float InkCentring)
{
    private const float ScaleStep = 0.04f;

    /// <summary>A word or number that is too wide alone reads better this small than broken.</summary>
    private const float UnbrokenWordScale = 0.5f;

    /// <summary>The letters of a line are lower than the line; only they have to stay inside.</summary>
    private const float LetterHeight = 0.8f;

    public float MaxWidth => Room.Width > 0 ? Room.Width : float.PositiveInfinity;

    public float Left(float width) => (Room.Width - width) * Alignment.X - Room.Width / 2;

    public float Top(float height) => (Room.Height - height) * Alignment.Y - Room.Height / 2;

    public bool HasHeightFor(int lines, float size) =>
        Room.Height <= 0 || ((lines - 1) * LineHeight + LetterHeight) * size <= Room.Height + 0.5f;

    /// <summary>
    /// The size to draw at, and the lines at that size. A label shrinks first and then breaks; a paragraph the other way round.
    /// </summary>
    public (float Size, List<(int Start, int End, float Width)> Lines) Fit(ShapedText text)
    {
        if (MinScale >= 1)
            return (Size, text.BreakLines(Wrap ? MaxWidth / Size : float.PositiveInfinity));

        float fullWidth = MaxWidth / Size;
        float scale = Wrap ? 1 : Math.Clamp(fullWidth / text.NaturalWidth, MinScale, 1);
        scale = Math.Min(scale, Math.Max(fullWidth / text.WidestWord, Wrap ? MinScale : Math.Min(MinScale, UnbrokenWordScale)));
        while (true)
        {
            var lines = text.BreakLines(fullWidth / scale);
            if (lines.Count == 1 || scale - ScaleStep < MinScale - 0.001f || HasHeightFor(lines.Count, Size * scale))
                return (Size * scale, Alignment.X == 0.5f || (Wrap && lines.Count == 2) ? EvenOut(text, lines) : lines);
            scale -= ScaleStep;
        }
    }

    /// <summary>The same number of lines in the least width, so that no word stands alone under a long line.</summary>
    private static List<(int Start, int End, float Width)> EvenOut(ShapedText text, List<(int Start, int End, float Width)> lines)
    {
        while (lines.Count > 1)
        {
            float widest = lines.Max(line => line.Width);
            var narrower = text.BreakLines(widest - 0.01f, breakWords: false);
            if (narrower.Count != lines.Count || narrower.Max(line => line.Width) >= widest)
                break;
            lines = narrower;
        }
        return lines;
    }
}
