using SkiaSharp;

namespace Quorvanta.Engine.Scenes;

// Lengths are canvas units and y points down. Local space has its origin in the rectangle's centre; world space has its
// origin in the stage's top left corner. Anchors, pivots and positions are written for left-to-right: they are mirrored
// for a right-to-left language, pictures are not.
public sealed partial class SceneObject
{
    private Vector2 _size;

    /// <summary>The top start corner of the anchor box, as a share of the parent's rectangle.</summary>
    public Vector2 AnchorMin
    {
        get;
        set
        {
            field = value;
            UpdateSize();
        }
    } = Anchor.Centre;

    public Vector2 AnchorMax
    {
        get;
        set
        {
            field = value;
            UpdateSize();
        }
    } = Anchor.Centre;

    /// <summary>How much larger than its anchor box the rectangle is.</summary>
    public Vector2 SizeDelta
    {
        get;
        set
        {
            field = value;
            UpdateSize();
        }
    }

    /// <summary>The rectangle is the whole window, beyond the stage, wherever the parents are and however they move.</summary>
    public bool CoversWindow
    {
        get;
        set
        {
            field = value;
            UpdateSize();
        }
    }

    /// <summary>The point of the rectangle that <see cref="Position"/> places, and that scale and rotation leave still.</summary>
    public Vector2 Pivot { get; set; } = Anchor.Centre;

    /// <summary>The pivot's offset from the anchor.</summary>
    public Vector2 Position { get; set; }

    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>Degrees, clockwise.</summary>
    public float Rotation { get; set; }

    /// <summary>Nothing inside this object is mirrored in a right-to-left language.</summary>
    public bool KeepsDirection { get; set; }

    public Vector2 Size
    {
        get => _size;
        set => SizeDelta = value - AnchorBox;
    }

    public float Width
    {
        get => _size.X;
        set => SizeDelta = SizeDelta with { X = value - AnchorBox.X };
    }

    public float Height
    {
        get => _size.Y;
        set => SizeDelta = SizeDelta with { Y = value - AnchorBox.Y };
    }

    /// <summary>The rectangle in local space.</summary>
    public SKRect Rect => new(-_size.X / 2, -_size.Y / 2, _size.X / 2, _size.Y / 2);

    /// <summary>Whether what is inside this object runs right to left.</summary>
    public bool IsMirrored => !KeepsDirection && (Parent?.IsMirrored ?? App.Stage.IsRightToLeft);

    public Matrix3x2 WorldMatrix =>
        Parent is null ? Matrix3x2.CreateTranslation(Position) : MatrixUnder(Parent.WorldMatrix, Parent.IsMirrored);

    /// <summary>The pivot in world space.</summary>
    public Vector2 WorldPosition
    {
        get => Parent?.ToWorld(LocalPosition) ?? Position;
        set => LocalPosition = Parent?.ToLocal(value) ?? value;
    }

    /// <summary>The pivot in the parent's local space, as it is drawn: mirrored already.</summary>
    public Vector2 LocalPosition
    {
        get => Mirror(AnchorPoint + Position, Parent?.IsMirrored ?? false);
        set => Position = Mirror(value, Parent?.IsMirrored ?? false) - AnchorPoint;
    }

    public Vector2 WorldCentre => WorldMatrix.Translation;

    /// <summary>The upright box around the rectangle, in world space.</summary>
    public SKRect WorldRect => WorldMatrix.Map(Rect);

    private Vector2 AnchorBox => (Parent?._size ?? Vector2.Zero) * (AnchorMax - AnchorMin);

    private Vector2 AnchorPoint => (Parent?._size ?? Vector2.Zero) * (AnchorMin + (AnchorMax - AnchorMin) * Pivot - Anchor.Centre);

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldMatrix);

    /// <summary>Under a scale of zero there is no way back; the answer is then the centre.</summary>
    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(WorldMatrix, out Matrix3x2 inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    /// <summary>Pins the pivot (the centre, unless set) at an offset from one point of the parent. Keeps the size delta.</summary>
    public SceneObject At(Vector2 anchor, float x = 0, float y = 0)
    {
        AnchorMin = AnchorMax = anchor;
        Position = new Vector2(x, y);
        return this;
    }

    public SceneObject Sized(float width, float height)
    {
        Size = new Vector2(width, height);
        return this;
    }

    public SceneObject Sized(float edge) => Sized(edge, edge);

    public SceneObject Pivoted(Vector2 pivot)
    {
        Pivot = pivot;
        return this;
    }

    /// <summary>Fills the parent, less a margin on each side.</summary>
    public SceneObject Stretch(float start = 0, float top = 0, float end = 0, float bottom = 0) =>
        StretchWidth(start, end).StretchHeight(top, bottom);

    public SceneObject StretchWidth(float start = 0, float end = 0) => StretchAxis(0, start, end);

    public SceneObject StretchHeight(float top = 0, float bottom = 0) => StretchAxis(1, top, bottom);

    internal Matrix3x2 MatrixUnder(in Matrix3x2 parent, bool mirrored)
    {
        if (CoversWindow)
            return App.Stage.Window.WorldMatrix;

        Matrix3x2 local = Matrix3x2.CreateScale(Scale);
        local.Translation = Mirror((Anchor.Centre - Pivot) * _size, mirrored) * Scale;
        if (Rotation != 0)
            local *= Matrix3x2.CreateRotation(float.DegreesToRadians(Rotation));
        local.Translation += Mirror(AnchorPoint + Position, mirrored);
        return local * parent;
    }

    internal void UpdateSize(bool wholeBranch = false)
    {
        Vector2 size = CoversWindow ? App.Stage.Window._size : AnchorBox + SizeDelta;
        if (size == _size && !wholeBranch)
            return;
        _size = size;
        foreach (SceneObject child in _children)
            child.UpdateSize(wholeBranch);
    }

    private static Vector2 Mirror(Vector2 point, bool mirrored) => mirrored ? point with { X = -point.X } : point;

    private SceneObject StretchAxis(int axis, float before, float after)
    {
        AnchorMin = AnchorMin.WithElement(axis, 0);
        AnchorMax = AnchorMax.WithElement(axis, 1);
        SizeDelta = SizeDelta.WithElement(axis, -before - after);
        Position = Position.WithElement(axis, before - (before + after) * Pivot[axis]);
        return this;
    }
}
