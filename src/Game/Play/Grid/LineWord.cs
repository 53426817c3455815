using SkiaSharp;

namespace Quorvanta.Game.Play.Grid;

/// <summary>One answer of the grid: a row of cells from the start side to the end side.</summary>
public sealed class LineWord(string answer) : Component
{
    private const float FlightStaggerSeconds = 0.07f;

    private readonly List<Cell> _cells = [];
    private SceneObject _shaken = null!;
    private Painted _outline = null!;
    private Particles _sparks = null!;

    /// <summary>The last letter of a found answer has landed.</summary>
    public event Action? OnCompleteShow;

    public string Answer => answer;
    public string NormalizedAnswer { get; } = LevelInPlay.Fold(answer);
    public IReadOnlyList<Cell> Cells => _cells;
    public bool IsShown => _cells.TrueForAll(static cell => cell.IsShown);
    public int HintTimes { get; private set; }
    public bool IsOutlined { get; private set; }

    /// <summary>"1" for each letter that is shown, "0" for each that is not.</summary>
    public string Formation => string.Concat(_cells.Select(cell => cell.IsShown ? '1' : '0'));

    /// <param name="row">From the grid's top start corner.</param>
    public void Place(SKRect row)
    {
        float edge = row.Height;
        Object.At(Anchor.TopStart, row.MidX, row.MidY).Sized(row.Width, edge);
        _outline.Painting = new Ring(Outline.Rounded(edge * Tokens.Cell.Radius), Gap: 0, Width: edge * Tokens.Cell.OutlineWidth);
        for (int i = 0; i < _cells.Count; i++)
            _cells[i].At(Anchor.Start, edge / 2 + i * (1 + Const.CELL_GAP_COEF) * edge).SetSize(edge);
    }

    /// <summary>Shows saved letters at once. Those that are shown already stay as they are.</summary>
    public void SetProgress(LineWordProgress progress)
    {
        if (IsShown)
            return;
        string formation =
            GameplayDataValidator.NormalizeLetterFormation(progress.GuessedLetterFormation, _cells.Count, progress.LetterGuessedCount);
        foreach (Cell cell in _cells.Where((_, i) => formation[i] == '1'))
            cell.ShowText();
        if (IsShown)
            _cells.ForEach(cell => cell.WordFounded());
    }

    /// <param name="origins">Where in the world the letters fly from, one point each.</param>
    public void ShowAnswer(IReadOnlyList<Vector2> origins)
    {
        HideOutline();
        for (int i = 0; i < _cells.Count; i++)
        {
            Action? landed = i == _cells.Count - 1 ? () => OnCompleteShow?.Invoke() : null;
            _cells[i].Animate(origins[Math.Min(i, origins.Count - 1)], i * FlightStaggerSeconds, landed);
        }
    }

    /// <summary>Reveals the first hidden letter, and answers whether that completed the row.</summary>
    public bool ShowHint()
    {
        if (_cells.Find(cell => !cell.IsShown) is { } hidden)
            ShowHintInDesiredCell(hidden);
        return IsShown;
    }

    public void ShowHintInDesiredCell(Cell cell)
    {
        cell.ShowHint();
        HintTimes++;
        _sparks.Style = Sparks.Twinkle;
        _sparks.Emit(Sparks.Twinkle.Burst, Object.ToLocal(cell.Object.WorldCentre));
        if (!IsShown)
            return;

        HideOutline();
        for (int i = 0; i < _cells.Count; i++)
            _cells[i].GlazeInPlace(Tokens.Motion.CellPop.Seconds + i * Tokens.Motion.GlazePerCellSeconds);
    }

    public void FlashAndShake()
    {
        _cells.ForEach(cell => cell.Flash());
        _shaken.KillTweens();
        _shaken.ShakePosition(new Vector2(60, 0), 0.45f, vibrato: 12);
    }

    public void ShowComboParticle()
    {
        _sparks.Style = Sparks.Combo;
        _sparks.Play();
    }

    public void ShowOutline()
    {
        if (IsOutlined)
            return;
        IsOutlined = true;
        _outline.Object.KillTweens();
        _outline.Object.FadeTo(1, 0.8f, Ease.InOutSine).Looped(Tween.Endless, LoopKind.Yoyo);
    }

    public void HideOutline()
    {
        IsOutlined = false;
        _outline.Object.KillTweens();
        _outline.Object.FadeTo(0, 0.5f);
    }

    protected override void Build()
    {
        _shaken = Object.AddChild("Cells").Stretch();
        _cells.AddRange(answer.Select(letter => _shaken.AddChild("Cell").Add(new Cell(letter.ToString()))));

        // Outline and sparks reach over the neighbouring rows, so they are drawn above those.
        _outline = _shaken.AddChild("Outline").Stretch().Add<Painted>();
        _sparks = Object.AddChild("Sparks").Stretch().Add(new Particles(Sparks.Twinkle));
        _outline.Object.Sorting = _sparks.Object.Sorting = new Sorting(SortingLayers.Content, -1);
        _outline.Object.Alpha = 0;
    }
}
