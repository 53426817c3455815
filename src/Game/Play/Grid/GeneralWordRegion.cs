/*
 * Keeps the rows of an answer grid in step with a plan computed from the answers' lengths and the
 * rectangle's size. Rows come all at once or one by one, and both ways end in the same layout
 * step, which renews the plan, the rows and the tray. A resize repeats that step, and disabling
 * removes the rows. Swiped words arrive through the line drawer's callback while the grid is bound
 * to it.
 */
using Quorvanta.Game.Play.Wheel;
using SkiaSharp;

namespace Quorvanta.Game.Play.Grid;

/// <summary>An answer grid: one row per answer, laid out in its object's rectangle and mirrored with the language.</summary>
public abstract class GeneralWordRegion(GridVoices voices) : GameplayView
{
    private const float WarningHoldSeconds = 1;
    private const float MoveOverSeconds = 0.3f;

    /// <summary>
    /// The tray is shown only where the rows leave this much room above and beside them. It may reach beyond the rectangle.
    /// </summary>
    private const float TrayRoom = 30;

    private readonly List<LineWord> _lines = [];
    private SceneObject _tray = null!;
    /// <summary>
    /// The size that the current plan was made for, so that a resize to the same size lays nothing
    /// out again.
    /// </summary>
    private Vector2 _laidOutSize;

    public GridVoices Voices => voices;
    public IReadOnlyList<LineWord> Lines => _lines;
    public GridPlan Plan { get; private set; } = new([], Vector2.Zero);

    /// <summary>The shortest word that the level accepts.</summary>
    protected int WordLenghtLimit { get; set; }

    public abstract void Load(GameLevel gameLevel);

    public abstract void CheckAnswer(string checkWord);

    public void BindLineDrawer(LineDrawer drawer) => drawer.FinishGuess = CheckAnswer;

    public void UnbindLineDrawer(LineDrawer drawer)
    {
        // Delegates are equal when target and method match, so a handler that another grid has set
        // since stays in place.
        if (drawer.FinishGuess == CheckAnswer)
            drawer.FinishGuess = null;
    }

    protected override void Build() => _tray = Object.AddTray().Object;

    protected override void OnResized()
    {
        if (_lines.Count > 0 && Object.Size != _laidOutSize)
            SetLinesPosition();
    }

    protected override void OnDisabled()
    {
        CleanupLineWords();
        base.OnDisabled();
    }

    protected void CreateLineWords(IEnumerable<string> answers)
    {
        _lines.AddRange(answers.Select(NewRow));
        SetLinesPosition();
    }

    /// <summary>For a grid that grows: the row goes behind those that are no longer than it, and the others move over.</summary>
    protected LineWord CreateNewLineWord(string answer)
    {
        (SceneObject Box, Vector2 Place, Vector2 Size)[] before =
            [.. _lines.Select(line => line.Object).Append(_tray).Select(box => (box, box.Position, box.Size * box.Scale))];
        // The places were read before this, so a row caught in mid-move sets off again from where
        // it was seen. Completing the tweens lets the new layout start from their end values.
        foreach ((SceneObject box, _, _) in before)
            box.KillTweens(complete: true);

        bool hadTray = _tray.ActiveSelf;
        LineWord row = NewRow(answer);
        // Into lengths 3, 4, 4, 5 a new 4 goes at index 3. With no row as short, the search gives
        // -1 and the new row comes first.
        _lines.Insert(_lines.FindLastIndex(line => line.Answer.Length <= row.Answer.Length) + 1, row);
        SetLinesPosition(keepColumnCount: true);
        // The tray is the last entry. If it was hidden, its old place is left out and it fades in
        // instead.
        foreach ((SceneObject box, Vector2 place, Vector2 size) in hadTray ? before : before[..^1])
        {
            // The target is the new layout's position, read before the box is put back at its old
            // place below. A row that shrinks from 200 to 160 wide starts at scale 1.25.
            box.MoveTo(box.Position, MoveOverSeconds, Ease.OutCubic);
            box.ScaleTo(1, MoveOverSeconds, Ease.OutCubic);
            (box.Position, box.Scale) = (place, size / box.Size);
        }

        if (!hadTray)
            FadeTrayIn();
        return row;
    }

    protected void CleanupLineWords()
    {
        _lines.ForEach(line => line.Object.Destroy());
        _lines.Clear();
        Plan = new GridPlan([], Vector2.Zero);
        _tray.SetActive(false);
    }

    protected void PlayCellsIntro()
    {
        // The index runs on across rows, so the tenth cell pops in after 0.51 seconds.
        foreach ((int index, Cell cell) in _lines.SelectMany(line => line.Cells).Index())
            cell.PlayIntroPop(delay: 0.15f + 0.04f * index, duration: 0.3f);
        FadeTrayIn();
    }

    protected void SetLinesPosition(bool keepColumnCount = false)
    {
        _laidOutSize = Object.Size;
        Plan = new GridPlan(_lines.Select(line => line.Answer.Length), _laidOutSize, keepColumnCount ? Plan.NumCol : 1);
        MyDebug.Info($"[WordGrid] words={_lines.Count} cols={Plan.NumCol} rows={Plan.NumRow} cell={Plan.CellSize:F0} "
            + $"maxCell={Plan.LargestCell:F0} area={_laidOutSize.X:F0}x{_laidOutSize.Y:F0}");
        // The plan knows rows only by index, so it must be renewed whenever the list's order or
        // length changes.
        foreach ((int index, LineWord line) in _lines.Index())
            line.Place(Plan.RowOf(index));

        SKRect block = Plan.Block;
        _tray.At(Anchor.TopStart, block.MidX, block.MidY).Sized(block.Width, block.Height);
        _tray.SetActive(Plan.NumCol == 1 && block.Top >= TrayRoom && block.Left >= TrayRoom);
    }

    protected void ShowWordLenLimitMessage() => Voices.Notice.Show(
        LocalizationUtils.GetLocalizedStringWithParameters(LocalizeStringKey.Gameplay.WordLimitInfo, WordLenghtLimit), WarningHoldSeconds);

    private LineWord NewRow(string answer) => Object.AddChild("Row").Add(new LineWord(LevelInPlay.ToUpper(answer)));

    private void FadeTrayIn()
    {
        _tray.Alpha = 0;
        _tray.FadeTo(1, 0.4f);
    }
}
