namespace Quorvanta.Engine.Ui;

public readonly record struct Padding(float Start, float Top, float End, float Bottom)
{
    public Padding(float horizontal, float vertical)
        : this(horizontal, vertical, horizontal, vertical)
    {
    }

    internal Vector2 Before => new(Start, Top);
    internal Vector2 Total => new(Start + End, Top + Bottom);
}

/// <summary>Places the active children of its object in every frame's layout step, so animate their children, not them.</summary>
public abstract class Layout : Component
{
    private readonly List<SceneObject> _items = [];

    public Padding Padding { get; set; }

    /// <summary>Where the children stand when there is room to spare: an <see cref="Anchor"/>.</summary>
    public Vector2 Alignment { get; set; } = Anchor.Centre;

    /// <summary>The object takes the width that its children need.</summary>
    public bool FitsWidth { get; set; }

    public bool FitsHeight { get; set; }

    /// <summary>Lays out now, inner layouts first, for code that needs the result before the frame ends.</summary>
    public void RebuildNow()
    {
        foreach (Layout layout in Object.FindInChildren<Layout>().Reverse())
            layout.Rebuild();
    }

    internal void Rebuild()
    {
        _items.Clear();
        for (int i = 0; i < Object.Children.Count; i++)
        {
            if (Object.Children[i] is { ActiveSelf: true, IgnoresLayout: false } child)
                _items.Add(child);
        }

        Vector2 content = Measure(_items);
        if (FitsWidth)
            Object.Width = content.X + Padding.Total.X;
        if (FitsHeight)
            Object.Height = content.Y + Padding.Total.Y;
        Arrange(_items, Padding.Before + (Object.Size - Padding.Total - content) * Alignment, content);
    }

    /// <summary>Sizes the items where that is the layout's business, and answers the room they take together.</summary>
    private protected abstract Vector2 Measure(List<SceneObject> items);

    private protected abstract void Arrange(List<SceneObject> items, Vector2 corner, Vector2 content);

    private protected static void PlaceCorner(SceneObject item, Vector2 corner)
    {
        Vector2 size = item.Size;
        Vector2 pivot = corner + size * item.Pivot;
        if (item.AnchorMin != Anchor.TopStart || item.AnchorMax != Anchor.TopStart)
            item.At(Anchor.TopStart).Size = size;
        item.Position = pivot;
    }
}
