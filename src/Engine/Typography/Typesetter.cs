/*
 * Opens each font file on first use and keeps its face by file name until Dispose, so texts with
 * the same chain share faces and must not dispose them.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>What all texts of a game share: the open fonts and the paints.</summary>
internal sealed class Typesetter : IDisposable
{
    private readonly Dictionary<string, FontFace> _faces = [];

    /// <summary>
    /// Shared and changeable, so set its colour before each drawing and put back any other setting.
    /// </summary>
    public SKPaint Fill { get; } = new() { IsAntialias = true };

    public SKPaint Stroke { get; } = new() { IsAntialias = true, Style = SKPaintStyle.StrokeAndFill, StrokeJoin = SKStrokeJoin.Round };

    public FontFace[] FacesOf(FontChain chain) => [.. chain.Files.Select(Face)];

    public void Dispose()
    {
        foreach (FontFace face in _faces.Values)
            face.Dispose();
        Fill.Dispose();
        Stroke.Dispose();
    }

    private FontFace Face(string file)
    {
        if (!_faces.TryGetValue(file, out FontFace? face))
            _faces[file] = face = new FontFace(App.Current.Assets.PathOf(file));
        return face;
    }
}
