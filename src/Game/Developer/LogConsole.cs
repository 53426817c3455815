/*
 * Shows the game's log over everything else, either as a small handle with an error count or as an
 * open sheet with filters, a copy button and the lines. Nothing redraws directly: new lines,
 * filter taps and opening or closing only set _isStale, and Update does the work once on its next
 * run. That joins a burst of lines into one refresh and keeps the scene objects out of the threads
 * that write to the log.
 */
namespace Quorvanta.Game.Developer;

/// <summary>
/// The log on the screen, for testers: a handle at the edge that counts the errors and opens the lines. It is no panel, and the game
/// goes on around it.
/// </summary>
public sealed class LogConsole : Component
{
    private const float SheetWidth = 1032;
    private const float SheetHeight = 1040;
    private const float BarHeight = 96;
    private const float FilterWidth = 244;

    /// <summary>Between the top bar and the buttons at the sides.</summary>
    private const float HandleFromTop = 520;

    private readonly GameConsole _log = App.Current.Console;
    private readonly Dictionary<ConsoleLevel, FaceButton> _filters = [];
    /// <summary>
    /// Holds what is hidden, not what is shown, so the empty set at the start means that no level
    /// is filtered out.
    /// </summary>
    private readonly HashSet<ConsoleLevel> _hiddenLevels = [];
    private FaceButton _handle = null!;
    private Badge _errors = null!;
    private SceneObject _sheet = null!;
    private FaceButton _copy = null!;
    private LogLines _lines = null!;
    /// <summary>
    /// Volatile because NoteLine may set it on another thread while Update reads it. It starts as
    /// true so that the first Update fills in the badge.
    /// </summary>
    private volatile bool _isStale = true;

    /// <summary>
    /// Evaluated afresh at each enumeration, so the list and the copy both follow the current lines
    /// and filters.
    /// </summary>
    private IEnumerable<ConsoleLine> ChosenLines => _log.Lines.Where(line => !_hiddenLevels.Contains(line.Level));

    protected override void Build()
    {
        Object.Stretch();
        Object.Sorting = new Sorting(SortingLayers.Console);

        _handle = Object.AddIconButton("Handle", Icons.Document, ButtonLook.Lapis, Tokens.Size.TouchMin, onTapped: () => Open(true))
            .At(Anchor.TopStart, Tokens.Size.TouchMin / 2, HandleFromTop);
        _errors = _handle.Body.AddBadge();

        _sheet = Object.AddCard("Sheet", SheetWidth, SheetHeight).Pivoted(Anchor.Top).At(Anchor.Top, 0, Tokens.Space.M);
        _sheet.BlocksPointer = true;
        SceneObject bar = _sheet.AddRow("Bar", BarHeight, Tokens.Space.S).Sized(SheetWidth, BarHeight)
            .At(Anchor.Top, 0, Tokens.Space.M + BarHeight / 2);
        AddFilter(bar, ConsoleLevel.Info, "DEVELOPER/LOG/INFO");
        AddFilter(bar, ConsoleLevel.Warning, "DEVELOPER/LOG/WARNINGS");
        AddFilter(bar, ConsoleLevel.Error, "DEVELOPER/LOG/ERRORS");
        _copy = bar.AddIconButton("Copy", Icons.Copy, ButtonLook.Soft, BarHeight, onTapped: Copy);
        bar.AddIconButton("Close", Icons.Close, ButtonLook.Danger, BarHeight, onTapped: () => Open(false));

        // The bar starts one M below the sheet's top and is 96 high; a further M and Xs separate
        // it from the well. The well's height then leaves one M free at the bottom.
        float top = BarHeight + 2 * Tokens.Space.M + Tokens.Space.Xs;
        SceneObject well = _sheet.AddInset("Well", SheetWidth - 2 * Tokens.Space.M, SheetHeight - top - Tokens.Space.M)
            .Pivoted(Anchor.Top).At(Anchor.Top, 0, top);
        _lines = well.AddChild("Lines").Stretch(Tokens.Space.M, Tokens.Space.S, Tokens.Space.M, Tokens.Space.S).Add<LogLines>();
        // Has to come last, since it reaches the sheet, the handle, the filters and the copy
        // button.
        Open(false);
    }

    /// <summary>
    /// Paired with OnDisabled, so a disabled console is not kept notified by the log.
    /// </summary>
    protected override void OnEnabled() => _log.LineWritten += NoteLine;

    protected override void OnDisabled() => _log.LineWritten -= NoteLine;

    protected override void Update()
    {
        if (!_isStale)
            return;

        // Cleared before the lines are read: a line that arrives during the work sets it again and
        // is picked up by the next Update. Clearing it afterwards could lose that line.
        _isStale = false;
        // Counts all errors in the log, even while the filter hides them from the list.
        int errors = _log.Lines.Count(line => line.Level == ConsoleLevel.Error);
        _errors.Label.Value = $"{errors}";
        _errors.Object.SetActive(errors > 0);
        // A closed sheet skips the costly layout of rows. Open marks the log stale through
        // Refresh, so the list catches up once it is visible.
        if (_sheet.ActiveSelf)
            _lines.Show(ChosenLines);
    }

    // From any thread.
    private void NoteLine(ConsoleLine _) => _isStale = true;

    private void Open(bool isOpen)
    {
        _sheet.SetActive(isOpen);
        _handle.Object.SetActive(!isOpen);
        Refresh();
    }

    private void AddFilter(SceneObject bar, ConsoleLevel level, LocalizeKey label)
    {
        _filters[level] = bar.AddButton(level.ToString(), label, ButtonLook.Season, onTapped: () =>
        {
            // Remove returns false if the level was not hidden, so one tap hides it and the next
            // shows it again.
            if (!_hiddenLevels.Remove(level))
                _hiddenLevels.Add(level);
            Refresh();
        }).Sized(FilterWidth, BarHeight - Tokens.Space.S);
        _filters[level].Style = Tokens.Type.ButtonSmall with { Size = Tokens.Type.Label.Size };
    }

    private void Refresh()
    {
        foreach ((ConsoleLevel level, FaceButton filter) in _filters)
            (filter.Look, filter.Icon) = _hiddenLevels.Contains(level) ? (ButtonLook.Quiet, Icons.Minus) : (ButtonLook.Season, Icons.Check);
        // A check mark from an earlier copy would no longer match what the filters now show.
        _copy.Icon = Icons.Copy;
        _isStale = true;
    }

    // The button's icon confirms the copy. A toast is a panel, and would change the state that the tester is looking at.
    private void Copy()
    {
        // Copies just the levels that are shown, each entry led by its level, as in "Error: text".
        App.Current.Platform.ClipboardText = string.Join('\n', ChosenLines.Select(line => $"{line.Level}: {line.Text}"));
        _copy.Icon = Icons.Check;
        RunWhileEnabled(async disabled =>
        {
            await Wait.Seconds(1, disabled);
            _copy.Icon = Icons.Copy;
        });
    }
}
