/*
 * Turns a prepared paragraph into clusters and glyphs and divides the clusters into lines. The
 * constructor picks a face for each character and cuts the text into runs of one face and one
 * level; AddRun shapes each run and appends to the two lists. After construction the lists stay as
 * they are, so BreakLines can try one width after another without shaping again.
 */
using System.Globalization;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>A paragraph as glyphs, in reading order and measured in ems, so that one shaping serves every size and width.</summary>
internal sealed class ShapedText
{
    public const float IconAdvance = 1.2f;

    private readonly List<Cluster> _clusters = [];
    private readonly List<Glyph> _glyphs = [];

    /// <param name="letterSpacing">In ems; left out where letters join.</param>
    public ShapedText(Paragraph paragraph, IReadOnlyList<FontFace> faces, float letterSpacing, float wordSpacing)
    {
        Paragraph = paragraph;
        string text = paragraph.Text;
        // Digits and punctuation alone do not count. Must be set before the loop, where one such
        // letter switches off letter spacing for the whole text.
        HasArabicLetters = text.Any(c => Bidi.IsArabicScript(c) && char.IsLetter(c));
        FontFace[] faceOf = ChooseFaces(text, faces);
        int icons = 0;
        for (int start = 0, end; start < text.Length; start = end)
        {
            end = start + 1;
            byte level = paragraph.Levels[start];
            if (StandsAlone(text[start]))
            {
                // Icons are handed out in text order. A place with no icon left becomes a cluster
                // without width, as control characters do.
                int? icon = text[start] == Paragraph.IconPlace && icons < paragraph.Icons.Count ? paragraph.Icons[icons++] : null;
                _clusters.Add(new Cluster(start, end, icon is null ? 0 : IconAdvance, level, faceOf[start], 0, 0, icon));
                continue;
            }
            // Both halves of a surrogate pair share face and level, so a run cannot end between
            // them.
            while (end < text.Length && faceOf[end] == faceOf[start] && paragraph.Levels[end] == level && !StandsAlone(text[end]))
                end++;
            AddRun(start, end, level, faceOf[start], HasArabicLetters ? 0 : letterSpacing, wordSpacing);
        }
        // Even an empty text yields one line, so Max has something to work on.
        NaturalWidth = BreakLines(float.PositiveInfinity).Max(line => line.Width);
    }

    /// <summary>What cannot be divided: a letter with its marks, a ligature, an icon.</summary>
    public readonly record struct Cluster(
        int Start, int End, float Advance, byte Level, FontFace Face, int FirstGlyph, int GlyphCount, int? Icon);

    /// <param name="Offset">From the left end of the cluster's baseline.</param>
    public readonly record struct Glyph(ushort Id, SKPoint Offset);

    public Paragraph Paragraph { get; }

    public bool HasArabicLetters { get; }

    public IReadOnlyList<Cluster> Clusters => _clusters;

    /// <summary>
    /// Found through a cluster's FirstGlyph and GlyphCount. Within a run they lie from left to
    /// right, even where the clusters run the other way.
    /// </summary>
    public IReadOnlyList<Glyph> Glyphs => _glyphs;

    /// <summary>With no line broken but where the text says so.</summary>
    public float NaturalWidth { get; }

    /// <summary>The width that no word has to be broken at.</summary>
    public float WidestWord => BreakLines(0, breakWords: false).Max(line => line.Width);

    /// <summary>Lines as stretches of clusters. Spaces at the end of a line belong to it but not to its width.</summary>
    public List<(int Start, int End, float Width)> BreakLines(float maxWidth, bool breakWords = true)
    {
        List<(int, int, float)> lines = [];
        int start = 0, lastChance = 0;
        // The pen counts spaces at once; width follows only at the next other cluster, which keeps
        // trailing spaces out of it.
        float pen = 0, width = 0, widthAtChance = 0;
        for (int i = 0; i < _clusters.Count; i++)
        {
            char first = CharacterAt(i);
            if (first == '\n')
            {
                // The line break belongs to the line it ends, so a text ending in one gets an
                // empty last line.
                EndLine(i + 1, width);
                continue;
            }
            // Keeps the width before this cluster, as the line may later be cut back to here.
            if (i > start && CanBreakBefore(i))
                (lastChance, widthAtChance) = (i, width);

            pen += _clusters[i].Advance;
            if (first == ' ')
                continue;
            // The tolerance absorbs rounding when a text is set into exactly its own width. A
            // line's first cluster is accepted however wide it is, or the loop would never
            // advance.
            if (pen > maxWidth + 0.001f && (lastChance > start || (breakWords && i > start)))
            {
                EndLine(lastChance > start ? lastChance : i, lastChance > start ? widthAtChance : width);
                // Measures again from the new line's first cluster. With advances of 1 and a limit
                // of 3, "ab cd" overflows at "c": the first line takes clusters 0 to 3 with width
                // 2, and "c" starts the next.
                i = start - 1;
            }
            else
            {
                width = pen;
            }
        }
        lines.Add((start, _clusters.Count, width));
        return lines;

        void EndLine(int end, float lineWidth)
        {
            // An old lastChance needs no reset, since it cannot lie beyond the new start and only
            // later ones are used.
            lines.Add((start, end, lineWidth));
            (start, pen, width) = (end, 0, 0);
        }
    }

    public char CharacterAt(int cluster) => Paragraph.Text[_clusters[cluster].Start];

    /// <summary>
    /// Needs a cluster before this one. "well-known" may break after its hyphen, "3-5" may not, and
    /// a row of spaces stays with the line before.
    /// </summary>
    private bool CanBreakBefore(int cluster) => CharacterAt(cluster) != ' '
        && (CharacterAt(cluster - 1) is ' ' or '\u200B' || (CharacterAt(cluster - 1) == '-' && char.IsLetter(CharacterAt(cluster))));

    private static bool StandsAlone(char c) => c == Paragraph.IconPlace || char.IsControl(c);

    private static FontFace[] ChooseFaces(string text, IReadOnlyList<FontFace> faces)
    {
        var faceOf = new FontFace[text.Length];
        int at = 0;
        foreach (Rune rune in text.EnumerateRunes())
        {
            // A mark or joiner in another face would tear its word apart.
            bool clings = at > 0 && Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.Format;
            // A character that no face has falls back to the first, so the list must not be empty.
            FontFace face = clings ? faceOf[at - 1] : faces.FirstOrDefault(candidate => candidate.Has(rune.Value), faces[0]);
            Array.Fill(faceOf, face, at, rune.Utf16SequenceLength);
            at += rune.Utf16SequenceLength;
        }
        return faceOf;
    }

    private void AddRun(int start, int end, byte level, FontFace face, float spacing, float wordSpacing)
    {
        bool rightToLeft = level % 2 == 1;
        HarfBuzzSharp.Buffer shaped = face.Shape(Paragraph.Text, start, end - start, rightToLeft);
        // These spans read the face's shared buffer and must be used up before it shapes again.
        ReadOnlySpan<GlyphInfo> infos = shaped.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = shaped.GetGlyphPositionSpan();

        int firstCluster = _clusters.Count;
        for (int i = 0; i < infos.Length;)
        {
            int firstGlyph = _glyphs.Count;
            uint character = infos[i].Cluster;
            // Half the spacing goes on either side: with 0.1, a glyph of 0.5 starts at 0.05 and
            // its cluster is 0.6 wide.
            float pen = spacing / 2 + (Paragraph.Text[(int)character] == ' ' ? wordSpacing : 0);
            for (; i < infos.Length && infos[i].Cluster == character; i++)
            {
                // HarfBuzz measures upwards and Skia downwards, hence the changed sign.
                var offset = new SKPoint(pen + positions[i].XOffset / face.UnitsPerEm, -positions[i].YOffset / face.UnitsPerEm);
                _glyphs.Add(new Glyph((ushort)infos[i].Codepoint, offset));
                pen += positions[i].XAdvance / face.UnitsPerEm;
            }
            _clusters.Add(new Cluster((int)character, end, pen + spacing / 2, level, face, firstGlyph, _glyphs.Count - firstGlyph, null));
        }

        // HarfBuzz returns glyphs from left to right, so clusters 2, 1, 0 are put back into
        // reading order. The glyphs stay put, which keeps FirstGlyph valid.
        if (rightToLeft)
            _clusters.Reverse(firstCluster, _clusters.Count - firstCluster);
        // Works only after the reversal. Each cluster was given the run's end for the time being;
        // if "fi" in "fin" is a ligature, its end becomes 2, and the last cluster keeps the run's.
        for (int i = firstCluster; i < _clusters.Count - 1; i++)
            _clusters[i] = _clusters[i] with { End = _clusters[i + 1].Start };
    }
}
