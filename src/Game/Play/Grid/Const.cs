namespace Quorvanta.Game.Play.Grid;

/// <summary>The answer grid's proportions. Gaps are shares of a cell's edge.</summary>
public static class Const
{
    public const float CELL_GAP_COEF = 0.06f;
    public const float COL_GAP_COEF = 0.4f;
    public const float ROW_GAP_COEF = 0.08f;
    public const int MAX_COLS = 4;

    /// <summary>How much larger than the reference level's a cell may be, so that levels look related.</summary>
    public const float CELL_SIZE_BAND = 1.6f;

    public const float COL_MAX_SIZE = 140;

    /// <summary>A layout with more columns is chosen only if its cells are larger by more than this factor.</summary>
    public const float MORE_COLS_MIN_GAIN = 1.06f;

    /// <summary>The most room left below the rows: a small grid stays near the wheel.</summary>
    public const float GRID_MAX_LIFT = 140;
}
