using SkiaSharp;

namespace Quorvanta.Game.Play.Grid;

/// <summary>Where the rows of an answer grid stand: column by column, in the answers' order.</summary>
public sealed class GridPlan
{
    private static readonly int[] ReferenceWordLengths = [3, 3, 3, 3, 3, 3, 3, 4, 4, 4, 4, 4, 4, 4, 5, 5, 5, 7];

    private readonly int[] _lengths;
    private readonly Vector2 _area;

    /// <param name="fewestColumns">For a grid that grows while it is played, and must not fall back to fewer columns.</param>
    public GridPlan(IEnumerable<int> wordLengths, Vector2 area, int fewestColumns = 1)
    {
        _lengths = [.. wordLengths];
        _area = Vector2.Max(area, Vector2.Zero);
        if (_lengths.Length == 0)
            return;

        LargestCell = MathF.Min(BestCellSize(ReferenceWordLengths) * Const.CELL_SIZE_BAND, Const.COL_MAX_SIZE);
        for (int columns = Math.Clamp(fewestColumns, 1, Const.MAX_COLS); columns <= Const.MAX_COLS; columns++)
        {
            float cell = MathF.Min(CellSizeFor(_lengths, columns), LargestCell);
            if (NumCol == 0 || cell > CellSize * Const.MORE_COLS_MIN_GAIN)
                (NumCol, CellSize) = (columns, cell);
        }

        NumRow = RowsFor(_lengths, NumCol);
        NumCol = RowsFor(_lengths, NumRow);
    }

    public int NumCol { get; }
    public int NumRow { get; }
    public float CellSize { get; }
    public float LargestCell { get; }

    /// <summary>The box around all rows, from the area's top start corner.</summary>
    public SKRect Block
    {
        get
        {
            Vector2 size = NumRow == 0 ? Vector2.Zero : SizeInCells(_lengths, NumRow) * CellSize;
            float lift = MathF.Min((_area.Y - size.Y) / 2, Const.GRID_MAX_LIFT);
            return SKRect.Create((_area.X - size.X) / 2, _area.Y - lift - size.Y, size.X, size.Y);
        }
    }

    public static float WidthInCells(int letters) => letters + (letters - 1) * Const.CELL_GAP_COEF;

    /// <summary>One answer's row, from the area's top start corner. In a single column every row is centred.</summary>
    public SKRect RowOf(int answer)
    {
        float width = WidthInCells(_lengths[answer]) * CellSize;
        float columnsBefore = _lengths.Chunk(NumRow).Take(answer / NumRow).Sum(column => WidthInCells(column.Max()) + Const.COL_GAP_COEF);
        float x = NumCol == 1 ? (_area.X - width) / 2 : Block.Left + columnsBefore * CellSize;
        return SKRect.Create(x, Block.Top + answer % NumRow * (1 + Const.ROW_GAP_COEF) * CellSize, width, CellSize);
    }

    private static int RowsFor(int[] lengths, int columns) => (lengths.Length + columns - 1) / columns;

    private static Vector2 SizeInCells(int[] lengths, int rows) => new(
        lengths.Chunk(rows).Sum(column => WidthInCells(column.Max()) + Const.COL_GAP_COEF) - Const.COL_GAP_COEF,
        rows + (rows - 1) * Const.ROW_GAP_COEF);

    private float CellSizeFor(int[] lengths, int columns)
    {
        Vector2 fit = _area / SizeInCells(lengths, RowsFor(lengths, columns));
        return MathF.Min(fit.X, fit.Y);
    }

    private float BestCellSize(int[] lengths) => Enumerable.Range(1, Const.MAX_COLS).Max(columns => CellSizeFor(lengths, columns));
}
