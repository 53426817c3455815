namespace Quorvanta.Game.Play.Wheel;

/// <summary>Turns the pointer's way across the wheel into a word. It hears the whole window, behind every button.</summary>
public sealed class LineDrawer(Pan pan, TextPreview textPreview) : GameplayView, IPointerTarget
{
    /// <summary>How near a letter's centre the pointer has to pass, in canvas units.</summary>
    public const float Radius = 0.4f * Stage.DesignHeight / 10;

    private readonly List<int> _currentIndexes = [];
    private IUiManager _uiManager = null!;
    private Polyline _shadow = null!;
    private Polyline _line = null!;
    private Polyline _core = null!;
    private Vector2 _pointer;
    private bool _gestureInProgress;

    /// <summary>Where a finished word goes.</summary>
    public Action<string>? FinishGuess { get; set; }

    /// <summary>The slots of the swipe, in the order crossed. They still stand while <see cref="FinishGuess"/> runs.</summary>
    public IReadOnlyList<int> CurrentIndexes => _currentIndexes;

    private bool IsBlocked =>
        _uiManager.IsPanelShowing || Session.Controller?.IsGameFreezing() != false || Session.BaseWordRegion is { IsLoaded: false };

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    /// <summary>A pointer that is still down is not heard again until it is pressed anew.</summary>
    public void CancelCurrentGesture()
    {
        if (_gestureInProgress)
            textPreview.ResetState();
        EndGesture();
    }

    void IPointerTarget.OnPointerDown(Vector2 point)
    {
        if (IsBlocked)
            return;
        _gestureInProgress = true;
        textPreview.ResetState();
        _line.Color = ThemeHandler.Season.Line;
        _core.Color = _line.Color.Mix(Tokens.Color.White, 0.3f);
        _shadow.Width = _line.Width = 35 - pan.NumLetters;
        _core.Width = _line.Width / 3.5f;
        _pointer = pan.Object.ToLocal(point);
        SwipeTo(_pointer);
    }

    void IPointerTarget.OnPointerMoved(Vector2 point)
    {
        if (_gestureInProgress)
            SwipeTo(pan.Object.ToLocal(point));
    }

    void IPointerTarget.OnPointerUp(Vector2 point, bool inside)
    {
        if (!_gestureInProgress)
            return;
        SwipeTo(pan.Object.ToLocal(point));
        _gestureInProgress = false;
        if (_currentIndexes.Count > 0)
            FinishGuess?.Invoke(textPreview.GetText());
        EndGesture();
    }

    void IPointerTarget.OnPointerCancelled() => CancelCurrentGesture();

    protected override void Build()
    {
        Object.CoversWindow = true;
        _shadow = pan.Trail.AddChild("Shadow").At(Anchor.Centre, 0, Tokens.Shadow.Cell.Y)
            .Add(new Polyline { Color = Tokens.Wheel.LineShadow });
        _line = pan.Trail.AddChild("Line").Add<Polyline>();
        _core = pan.Trail.AddChild("Core").Add<Polyline>();
    }

    protected override void Update()
    {
        if (_gestureInProgress && IsBlocked)
            CancelCurrentGesture();
    }

    protected override void OnDisabled()
    {
        CancelCurrentGesture();
        base.OnDisabled();
    }

    /// <summary>
    /// How far along the way from one point to the other it comes within reach of a letter, 0 to 1; NaN if it never does.
    /// </summary>
    private static float Reaches(Vector2 from, Vector2 to, Vector2 letter)
    {
        Vector2 way = to - from;
        Vector2 offset = from - letter;
        float outside = offset.LengthSquared() - Radius * Radius;
        if (outside < 0)
            return 0;

        float along = Vector2.Dot(offset, way);
        float share = (-along - MathF.Sqrt(along * along - way.LengthSquared() * outside)) / way.LengthSquared();
        return share is >= 0 and <= 1 ? share : float.NaN;
    }

    // A fast swipe has samples on both sides of a letter and none on it, so the whole way between two samples counts.
    private void SwipeTo(Vector2 point)
    {
        Span<float> shares = stackalloc float[pan.NumLetters];
        Span<int> slots = stackalloc int[pan.NumLetters];
        int crossed = 0;
        for (int slot = 0; slot < pan.NumLetters; slot++)
        {
            (shares[crossed], slots[crossed]) = (Reaches(_pointer, point, pan.LetterLocalPosition(slot)), slot);
            crossed += float.IsNaN(shares[crossed]) ? 0 : 1;
        }

        shares[..crossed].Sort(slots[..crossed]);
        foreach (int slot in slots[..crossed])
            Touch(slot);
        _pointer = point;
        BuildPoints();
    }

    private void Touch(int slot)
    {
        bool stepsBack = _currentIndexes.Count >= 2 && _currentIndexes[^2] == slot;
        if (stepsBack)
        {
            pan.LetterAt(_currentIndexes[^1]).CharacterDeselected();
            _currentIndexes.RemoveAt(_currentIndexes.Count - 1);
        }
        else if (_currentIndexes.Contains(slot))
        {
            return;
        }
        else
        {
            pan.LetterAt(slot).CharacterSelected();
            _currentIndexes.Add(slot);
        }

        textPreview.SetText(SpellSelection());
        Sound.Instance.PlayLetter(isSelect: !stepsBack);
    }

    private string SpellSelection() => string.Concat(_currentIndexes.Select(slot => pan.LetterAt(slot).Character));

    private void BuildPoints()
    {
        Span<Vector2> points = stackalloc Vector2[_currentIndexes.Count + 1];
        for (int i = 0; i < _currentIndexes.Count; i++)
            points[i] = pan.LetterLocalPosition(_currentIndexes[i]);
        points[^1] = _pointer;
        _shadow.SetPoints(points);
        _line.SetPoints(points);
        _core.SetPoints(points);
    }

    private void EndGesture()
    {
        _gestureInProgress = false;
        foreach (int slot in _currentIndexes)
            pan.LetterAt(slot).CharacterDeselected();
        _currentIndexes.Clear();
        BuildPoints();
        Sound.Instance.Reset();
    }
}
