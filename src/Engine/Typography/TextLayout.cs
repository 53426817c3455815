/*
 * Turns shaped text, measured in ems, into places in the units of the box. The constructor does
 * all the work: TextBox.Fit chooses size and lines, then a pen walks each line's clusters from
 * left to right, recording a rectangle for every character and collecting glyphs, icons and ink.
 * The glyphs end up in one blob, while the rectangles answer Caret and CharacterBounds by index
 * into the text, whatever the visual order.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>A shaped text set into its box, ready to draw. The origin is the middle of the box.</summary>
internal sealed class TextLayout : IDisposable
{
    /// <summary>
    /// In ems: at size 40 an icon is 42 wide and high.
    /// </summary>
    private const float IconSize = 1.05f;

    private readonly ShapedText _text;
    private readonly SKRect[] _characters;
    private readonly SKRect _end;
    private readonly List<(int Index, SKRect Place)> _icons = [];

    public TextLayout(ShapedText text, TextBox box)
    {
        _text = text;
        _characters = new SKRect[text.Paragraph.Text.Length];
        (float size, var lines) = box.Fit(text);
        float lineHeight = box.LineHeight * size;
        Size = size;
        var extent = new SKSize(lines.Max(line => line.Width) * size, lines.Count * lineHeight);
        Lines = SKRect.Create(box.Left(extent.Width), box.Top(extent.Height), extent.Width, extent.Height);
        // Empty text never overflows, and half a unit is allowed for rounding.
        Overflows = text.Clusters.Count > 0 && (extent.Width > box.MaxWidth + 0.5f || !box.HasHeightFor(lines.Count, size));

        List<(FontFace Face, ushort Id, SKPoint Position)> glyphs = [];
        SKRect ink = SKRect.Empty;
        float top = Lines.Top;
        foreach ((int start, int end, float width) in lines)
        {
            float middle = top + lineHeight / 2;
            float pen = box.Left(width * size);
            // The line width leaves those spaces out, but the pen meets them first. With advances
            // of 5.25 ems, a width of 5 and size 40, it starts 10 further left.
            if (text.Paragraph.IsRightToLeft) // Spaces at the end hang out to the left.
                pen -= (Enumerable.Range(start, end - start).Sum(i => text.Clusters[i].Advance) - width) * size;
            float lineLeft = pen;
            foreach (ShapedText.Cluster cluster in InVisualOrder(start, end))
            {
                var place = SKRect.Create(pen, top, cluster.Advance * size, lineHeight);
                ShareAmongCharacters(cluster, place);
                if (cluster.Icon is int icon)
                {
                    _icons.Add((icon, SKRect.Inflate(SKRect.Create(place.MidX, middle, 0, 0), size * IconSize / 2, size * IconSize / 2)));
                    ink = Join(ink, _icons[^1].Place);
                }
                for (int i = 0; i < cluster.GlyphCount; i++)
                {
                    ShapedText.Glyph glyph = text.Glyphs[cluster.FirstGlyph + i];
                    var origin = new SKPoint(pen + glyph.Offset.X * size, middle + (box.Baseline + glyph.Offset.Y) * size);
                    glyphs.Add((cluster.Face, glyph.Id, origin));
                    ink = Join(ink, SKMatrix.CreateScaleTranslation(size, size, origin.X, origin.Y).MapRect(cluster.Face.Ink(glyph.Id)));
                }
                pen = place.Right;
            }
            // Overwritten by each line, so the last one's end remains. Caret needs it where no
            // character can give the place: in empty text and after a final line break.
            _end = SKRect.Create(text.Paragraph.IsRightToLeft ? lineLeft : pen, top, 0, lineHeight);
            top += lineHeight;
        }

        // Moves the middle of the ink to x = 0; with Arabic letters it also goes towards y = 0, by
        // the share InkCentring gives. Lines and the character rectangles, which place the caret,
        // do not move.
        SKPoint shift = box.InkCentring > 0 ? new SKPoint(-ink.MidX, text.HasArabicLetters ? -ink.MidY * box.InkCentring : 0) : default;
        ink.Offset(shift);
        Ink = ink;
        Blob = BuildBlob(glyphs, size, shift);
    }

    /// <summary>After shrinking.</summary>
    public float Size { get; }

    public bool IsRightToLeft => _text.Paragraph.IsRightToLeft;

    /// <summary>The box around all lines.</summary>
    public SKRect Lines { get; }

    public SKRect Ink { get; }

    public bool Overflows { get; }

    /// <summary>Null when there is no glyph to draw.</summary>
    public SKTextBlob? Blob { get; }

    public IReadOnlyList<(int Index, SKRect Place)> Icons => _icons;

    public SKRect CharacterBounds(int index) => _characters[index];

    /// <summary>The line, of no width, where a caret stands that has so many characters before it.</summary>
    public SKRect Caret(int index)
    {
        // Testing for index 0 first keeps the look at the last character away from empty text.
        if (index >= _characters.Length && (index == 0 || _text.Paragraph.Text[^1] == '\n'))
            return _end;

        bool isAtEnd = index >= _characters.Length;
        int character = isAtEnd ? _characters.Length - 1 : index;
        SKRect bounds = _characters[character];
        bool rightToLeft = _text.Paragraph.Levels[character] % 2 == 1;
        // A caret stands on the side where its character begins: left for an even level, right for
        // an odd one. At the end of the text it takes the opposite side of the last character.
        return SKRect.Create(rightToLeft == isAtEnd ? bounds.Left : bounds.Right, bounds.Top, 0, bounds.Height);
    }

    public void Dispose() => Blob?.Dispose();

    /// <summary>
    /// A rectangle without width, such as that of a glyph without ink, is skipped, as it would
    /// stretch the union to its own position.
    /// </summary>
    private static SKRect Join(SKRect a, SKRect b) => b.Width == 0 ? a : a.Width == 0 ? b : SKRect.Union(a, b);

    private static SKTextBlob? BuildBlob(List<(FontFace Face, ushort Id, SKPoint Position)> glyphs, float size, SKPoint shift)
    {
        using var builder = new SKTextBlobBuilder();
        // A run has a single font, so glyphs are grouped by face; each brings its own position, so
        // the grouping moves nothing.
        foreach (var run in glyphs.GroupBy(glyph => glyph.Face))
            builder.AddPositionedRun(
                [.. run.Select(glyph => glyph.Id)], run.Key.AtSize(size), [.. run.Select(glyph => glyph.Position + shift)]);
        return builder.Build();
    }

    private IEnumerable<ShapedText.Cluster> InVisualOrder(int start, int end)
    {
        byte[] levels = [.. Enumerable.Range(start, end - start).Select(i => _text.Clusters[i].Level)];
        // Spaces at the end of a line take the paragraph's level, so that they go to its outer end
        // even after a word running the other way.
        for (int i = end - 1; i >= start && _text.CharacterAt(i) is ' ' or '\n'; i--)
            levels[i - start] = (byte)(_text.Paragraph.IsRightToLeft ? 1 : 0);
        return Bidi.VisualOrder(levels).Select(i => _text.Clusters[start + i]);
    }

    private void ShareAmongCharacters(ShapedText.Cluster cluster, SKRect place)
    {
        int count = cluster.End - cluster.Start;
        float width = place.Width / count;
        // A cluster of several characters is split evenly, so the caret can stand within it. With
        // three characters in a width of 30 and an odd level, the first gets the rightmost 10.
        for (int i = 0; i < count; i++)
            _characters[cluster.Start + i] =
                SKRect.Create(place.Left + width * (cluster.Level % 2 == 1 ? count - 1 - i : i), place.Top, width, place.Height);
    }
}
