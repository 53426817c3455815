using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvanta.Engine.Scenes;

/// <summary>An active object with all that it inherits. The matrix and the masks are in pixels.</summary>
internal readonly record struct PlacedObject(
    SceneObject Object, Matrix3x2 Matrix, float Alpha, Mask Mask, Sorting Sorting, bool IsMirrored, bool IgnoresPointer);

/// <summary>All masks above an object, cut together, and the nearest one with round corners.</summary>
internal readonly record struct Mask(SKRect Box, SKRect RoundBox, float Radius);

/// <summary>The active objects from back to front: the one order that drawing and input both go by.</summary>
internal sealed class DrawOrder(Stage stage)
{
    private readonly List<PlacedObject> _placed = [];
    private readonly List<long> _keys = [];
    private Mask _wholeWindow;
    private bool _isSorted;

    /// <summary>The answer holds until the next call.</summary>
    public ReadOnlySpan<PlacedObject> Collect()
    {
        _placed.Clear();
        _keys.Clear();
        _isSorted = true;
        _wholeWindow = new Mask(SKRect.Create(stage.PixelSize.Width, stage.PixelSize.Height), default, 0);
        Add(new PlacedObject(
            stage.Window, stage.Window.WorldMatrix * stage.WorldToPixels, 1, _wholeWindow, default, stage.IsRightToLeft, false));
        if (!_isSorted)
            CollectionsMarshal.AsSpan(_keys).Sort(CollectionsMarshal.AsSpan(_placed));
        return CollectionsMarshal.AsSpan(_placed);
    }

    private void Add(in PlacedObject placed)
    {
        long key = ((long)placed.Sorting.Layer << 48) + ((long)placed.Sorting.Order << 24) + _placed.Count;
        _isSorted &= _keys.Count == 0 || key > _keys[^1];
        _keys.Add(key);
        _placed.Add(placed);

        Mask inside = placed.Object.ClipsChildren ? MaskOf(placed) : placed.Mask;
        IReadOnlyList<SceneObject> children = placed.Object.Children;
        for (int i = 0; i < children.Count; i++)
        {
            SceneObject child = children[i];
            if (!child.ActiveSelf)
                continue;
            Add(new PlacedObject(
                child,
                child.CoversWindow ? _placed[0].Matrix : child.MatrixUnder(placed.Matrix, placed.IsMirrored),
                placed.Alpha * Math.Clamp(child.Alpha, 0, 1),
                child.Sorting is null ? inside : _wholeWindow,
                child.Sorting ?? placed.Sorting,
                placed.IsMirrored && !child.KeepsDirection,
                placed.IgnoresPointer || child.IgnoresPointer));
        }
    }

    private static Mask MaskOf(in PlacedObject placed)
    {
        SKRect box = placed.Matrix.Map(placed.Object.Rect);
        Mask mask = placed.Mask with { Box = SKRect.Intersect(placed.Mask.Box, box) };
        float radius = placed.Object.ClipCornerRadius * MathF.Abs(placed.Matrix.M11);
        return radius > 0 ? mask with { RoundBox = box, Radius = radius } : mask;
    }
}
