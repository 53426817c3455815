/*
 * Sizes every child to CellSize, then places them by index, Columns to a row; Layout.Rebuild calls
 * Measure before Arrange. Columns must be at least 1.
 */
namespace Quorvanta.Engine.Ui;

/// <summary>Children of one size, row by row.</summary>
public sealed class GridLayout : Layout
{
    public Vector2 CellSize { get; set; }
    public Vector2 Spacing { get; set; }
    public int Columns { get; set; } = 1;

    private protected override Vector2 Measure(List<SceneObject> items)
    {
        foreach (SceneObject item in items)
            item.Size = CellSize;
        // Rows round up: 7 items in 3 columns need 3. Without items the result would be minus one
        // Spacing, hence the limit at zero.
        var cells = new Vector2(Math.Min(items.Count, Columns), (items.Count + Columns - 1) / Columns);
        return Vector2.Max(Vector2.Zero, cells * (CellSize + Spacing) - Spacing);
    }

    private protected override void Arrange(List<SceneObject> items, Vector2 corner, Vector2 content)
    {
        for (int i = 0; i < items.Count; i++)
            PlaceCorner(items[i], corner + new Vector2(i % Columns, i / Columns) * (CellSize + Spacing));
    }
}
