using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvanta.Engine.Drawing;

/// <summary>The parts of the window that must be drawn again: a few rectangles that do not overlap.</summary>
internal sealed class Damage
{
    private const int MostRectangles = 32;

    private readonly List<SKRectI> _rectangles = new(MostRectangles);

    public ReadOnlySpan<SKRectI> Rectangles => CollectionsMarshal.AsSpan(_rectangles);

    public void Clear() => _rectangles.Clear();

    public void Add(SKRectI area)
    {
        if (area.Width <= 0 || area.Height <= 0)
            return;

        for (int i = _rectangles.Count - 1; i >= 0; i--)
        {
            if (!_rectangles[i].IntersectsWith(area) && _rectangles.Count < MostRectangles)
                continue;
            area = SKRectI.Union(area, _rectangles[i]);
            _rectangles.RemoveAt(i);

            // The grown rectangle may reach one that it missed before.
            i = _rectangles.Count;
        }

        _rectangles.Add(area);
    }
}
