/*
 * Checks how the word grid is laid out, first as bare arithmetic and then in a running game.
 * GridPlan takes the row lengths and the room there is, and gives the columns, rows, cell size and
 * place of each row. The second test opens a Persian level, checks its right-to-left order, then
 * resizes the window and compares the rows with their region.
 */
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Grid;
using Quorvanta.Headless;
using SkiaSharp;

namespace Quorvanta.Game.Tests.Play;

public sealed class GridPlanTests
{
    [Theory]
    [InlineData("5", 1000, 400, 1, 1, 100, 238, 160)]
    [InlineData("33445", 1000, 400, 2, 3, 100, 9, 42)]
    [InlineData("333333344444445557", 1000, 400, 3, 6, 62.5, 17, 0)]
    [InlineData("333333344444445557", 400, 1000, 1, 18, 51.7, 119, 0)]
    [InlineData("88", 600, 600, 1, 2, 71.3, 0, 312)]
    [InlineData("345", 0, -5, 1, 3, 0, 0, 0)]
    public void Rows_take_the_largest_cells_that_fit(
        string lengths, float width, float height, int columns, int rows, double cell, int firstX, int firstY)
    {
        // Each digit is one row's length, so "88" is two rows of eight. There the width decides:
        // eight cells and seven gaps of 6% of a cell fill 600 at 600 / 8.42 = 71.3, and the first
        // row starts at 0.
        var plan = new GridPlan(lengths.Select(digit => digit - '0'), new Vector2(width, height));

        Assert.Equal((columns, rows, cell), (plan.NumCol, plan.NumRow, Math.Round(plan.CellSize, 1)));
        Assert.Equal((firstX, firstY), ((int)MathF.Round(plan.RowOf(0).Left), (int)MathF.Round(plan.RowOf(0).Top)));
    }

    [Fact]
    public void A_persian_grid_runs_from_the_right_and_follows_the_window()
    {
        using HeadlessGame game = PlayScreen.Open(189, "Persian");
        GeneralWordRegion grid = game.Get<GameplaySession>().WordRegion!;
        Assert.True(grid.Lines[0].Object.WorldCentre.X > grid.Lines[^1].Object.WorldCentre.X);
        Assert.True(grid.Lines[0].Cells[0].Object.WorldCentre.X > grid.Lines[0].Cells[1].Object.WorldCentre.X);

        game.Resize(400, 1160);

        Assert.Equal(Const.GRID_MAX_LIFT, grid.Object.WorldRect.Bottom - grid.Lines.Max(line => line.Object.WorldRect.Bottom), 0.1f);
        Assert.All(grid.Lines, line => Assert.True(SKRect.Inflate(grid.Object.WorldRect, 1, 1).Contains(line.Object.WorldRect)));
    }
}
