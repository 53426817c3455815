using HarfBuzzSharp;
using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Quorvanta.Engine.Typography;

/// <summary>One font file, opened for shaping (HarfBuzz) and for drawing (Skia).</summary>
internal sealed class FontFace : IDisposable
{
    private readonly SKData _file;
    private readonly Font _shaper;
    private readonly SKFont _font;
    private readonly SKTypeface _typeface;
    private readonly Buffer _buffer = new();

    public FontFace(string path)
    {
        _file = SKData.Create(path) ?? throw new FileNotFoundException("A font cannot be opened.", path);
        using var blob = new Blob(_file.Data, (int)_file.Size, MemoryMode.ReadOnly);
        using var face = new Face(blob, 0);
        _shaper = new Font(face);
        UnitsPerEm = face.UnitsPerEm;
        _typeface = SKTypeface.FromData(_file) ?? throw new InvalidDataException($"{path} is not a font.");
        // Unhinted and unsnapped, so that text keeps its shape while it moves and scales.
        _font = new SKFont(_typeface) { Subpixel = true, Hinting = SKFontHinting.None, LinearMetrics = true, BaselineSnap = false };
    }

    public float UnitsPerEm { get; }

    public bool Has(int codePoint) => _shaper.TryGetNominalGlyph(codePoint, out _);

    public SKFont AtSize(float size)
    {
        _font.Size = size;
        return _font;
    }

    /// <summary>Shapes a stretch with the whole text as context. The answer is good until the next call.</summary>
    public Buffer Shape(string text, int start, int length, bool rightToLeft)
    {
        _buffer.ClearContents();
        _buffer.AddUtf16(text, start, length);
        _buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        _buffer.GuessSegmentProperties();
        _shaper.Shape(_buffer, WithoutDoubleYehLigature(text));
        return _buffer;
    }

    /// <summary>The box of a glyph's ink around its origin, in ems.</summary>
    public SKRect Ink(ushort glyph) => _shaper.TryGetGlyphExtents(glyph, out GlyphExtents ink)
        ? SKRect.Create(ink.XBearing / UnitsPerEm, -ink.YBearing / UnitsPerEm, ink.Width / UnitsPerEm, -ink.Height / UnitsPerEm)
        : SKRect.Empty;

    public void Dispose()
    {
        _buffer.Dispose();
        _shaper.Dispose();
        _font.Dispose();
        _typeface.Dispose();
        _file.Dispose();
    }

    /// <summary>
    /// Some fonts join two Persian yehs into the Arabic pair with four dots, which misspells the word. They keep that among the required
    /// ligatures, beside lam-alef, so those are switched off for the second yeh alone.
    /// </summary>
    private static Feature[] WithoutDoubleYehLigature(string text) => !text.Contains("یی", StringComparison.Ordinal)
        ? []
        : [.. Enumerable.Range(1, text.Length - 1).Where(i => text[i - 1] == 'ی' && text[i] == 'ی')
            .Select(i => new Feature(new Tag('r', 'l', 'i', 'g'), value: 0, (uint)i, (uint)i + 1))];
}
