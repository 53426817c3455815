namespace Quorvanta.Engine.Ui;

/// <summary>Children one after the other along an axis.</summary>
public abstract class LineLayout(int axis) : Layout
{
    public float Spacing { get; set; }

    /// <summary>Children take the layout's whole breadth: its width in a column, its height in a row.</summary>
    public bool FillsAcross { get; set; }

    /// <summary>Children with a preferred size (texts) take it along the axis.</summary>
    public bool UsesPreferredSizes { get; set; }

    private int Across => 1 - axis;

    private protected override Vector2 Measure(List<SceneObject> items)
    {
        Vector2 content = Vector2.Zero;
        foreach (SceneObject item in items)
        {
            if (FillsAcross)
                item.Size = item.Size.WithElement(Across, (Object.Size - Padding.Total)[Across]);
            if (UsesPreferredSizes && item.Find<IPreferredSize>() is { } preferred)
                item.Size = item.Size.WithElement(axis, axis == 0 ? preferred.PreferredWidth : preferred.PreferredHeight);
            content[axis] += item.Size[axis];
            content[Across] = MathF.Max(content[Across], item.Size[Across]);
        }

        content[axis] += Spacing * Math.Max(0, items.Count - 1);
        return content;
    }

    private protected override void Arrange(List<SceneObject> items, Vector2 corner, Vector2 content)
    {
        foreach (SceneObject item in items)
        {
            PlaceCorner(item, corner + ((content - item.Size) * Alignment).WithElement(axis, 0));
            corner[axis] += item.Size[axis] + Spacing;
        }
    }
}

/// <summary>A row from the start side to the end side.</summary>
public sealed class HorizontalLayout() : LineLayout(0);

public sealed class VerticalLayout() : LineLayout(1);
