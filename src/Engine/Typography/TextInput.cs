/*
 * Turns presses, drags, keys and typed text into TextEdit values, each holding the text, the caret
 * and the anchor. Edits by the player go through Replace, which respects IsReadOnly, cleans the
 * input and raises Changed; caret moves and the Value setter go straight to Show. Show alone
 * stores a new edit: it hands the string to Text, toggles the placeholder and scrolls the caret
 * into view. Places on the screen are read back from Text.Laid, so the string has to be set before
 * they are asked for.
 */
using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>A field to type in, through the system's own text input. Its frame is drawn by others; style its two texts.</summary>
public sealed class TextInput : Control
{
    private const double DoubleClickSeconds = 0.4;

    private SceneObject _content = null!;
    private TextSelection _selection = null!;
    /// <summary>
    /// Negative infinity keeps the first press from counting as the second half of a double click.
    /// </summary>
    private double _pressedAt = double.NegativeInfinity;
    private bool _isDragSelecting;

    /// <summary>By the player; setting <see cref="Value"/> is silent.</summary>
    public event Action<string>? Changed;

    /// <summary>Enter in a field of one line; with the command key in one of several.</summary>
    public event Action<string>? Submitted;

    public Text Text { get; } = new() { IsForeign = true, AutoSize = false, Alignment = TextAlignment.Start };

    /// <summary>Shown while the field is empty.</summary>
    public Text Placeholder { get; } = new() { Alignment = TextAlignment.Start };

    public string Value
    {
        get => Edit.Value;
        // Inserting into an empty edit applies MaxLength without splitting a letter, and leaves
        // the caret at the end. IsReadOnly does not stop it.
        set => Show(new TextEdit("", 0, 0).Insert(Clean(value), MaxLength));
    }

    public bool IsMultiline
    {
        // Text.Wrap is the stored state, so changing it on Text directly also changes how Enter
        // and pasted line breaks are treated.
        get => Text.Wrap;
        set
        {
            Text.Wrap = Placeholder.Wrap = value;
            Text.VerticalAlignment = Placeholder.VerticalAlignment = value ? TextAlignment.Start : TextAlignment.Center;
        }
    }

    /// <summary>The text can still be selected and copied.</summary>
    public bool IsReadOnly { get; set; }

    /// <summary>
    /// Counted as string.Length counts, so a letter made of several chars uses up several. Lowering
    /// it does not cut the present text; it only leaves less room for the next insertion.
    /// </summary>
    public int MaxLength { get; set; } = 4000;

    public Padding Padding { get; init; } = new(28, 16);

    public SKColor CaretColor { get; set; } = SKColors.Black;

    internal TextEdit Edit { get; private set; } = new("", 0, 0);

    internal SKRect CaretBounds
    {
        get
        {
            SKRect line = Text.Laid.Caret(Edit.Caret);
            // The line has no width, so half the caret's width is added on each side. The height
            // is only ever cut: at size 40 a line of 60 loses 6 above and below, which leaves 48.
            return SKRect.Inflate(line, TextSelection.CaretWidth / 2, Math.Min(0, Text.Size * 1.2f - line.Height) / 2);
        }
    }

    internal SKRect ContentBounds => SKRect.Union(Text.Laid.Lines, CaretBounds);

    public void Focus() => App.Current.Input.Focus = this;

    public void SelectAll() => Show(Edit with { Anchor = 0, Caret = Value.Length });

    protected override void Build()
    {
        // The clip is wider than the lines, so that the caret at their edge and the tails of letters stay whole.
        const float Margin = 8;
        SceneObject clip = Object.AddChild("Clip")
            .Stretch(Padding.Start - Margin, Padding.Top - Margin, Padding.End - Margin, Padding.Bottom - Margin);
        clip.ClipsChildren = true;
        clip.AddChild("Placeholder").Stretch(Margin, Margin, Margin, Margin).Add(Placeholder);
        _content = clip.AddChild("Text").Stretch(Margin, Margin, Margin, Margin);
        _selection = _content.Add(new TextSelection(this));
        _content.Add(Text);
    }

    protected override void OnResized() => ScrollToCaret();

    protected override void OnPressedAt(Vector2 point)
    {
        Focus();
        int index = IndexNear(_content.ToLocal(point));
        double now = App.Current.Time.RealNow;
        // A second press in time that finds the same caret index selects the word instead, and
        // dragging on then leaves that selection alone.
        _isDragSelecting = index != Edit.Caret || now - _pressedAt > DoubleClickSeconds;
        _pressedAt = now;
        Show(_isDragSelecting ? Edit.MoveTo(index, selecting: false) : Edit.SelectWord());
    }

    protected override void OnHeldAt(Vector2 point)
    {
        if (_isDragSelecting)
            Show(Edit.MoveTo(IndexNear(_content.ToLocal(point)), selecting: true));
    }

    protected override void OnTextTyped(string text) => Replace(Edit, text);

    protected override bool OnKey(KeyPress press)
    {
        switch (press)
        {
            case { Key: Key.Tab }:
                return false;
            case { Key: Key.Escape }:
                App.Current.Input.Focus = null;
                break;
            // Has to stand before the submitting case, which would otherwise take this Enter too.
            case { Key: Key.Enter, Command: false } when IsMultiline:
                Replace(Edit, "\n");
                break;
            case { Key: Key.Enter, IsRepeat: false }:
                Submitted?.Invoke(Value);
                break;
            case { Key: Key.Backspace or Key.Delete }:
                // With nothing selected, the stretch to the next stop is selected and removed:
                // after "one two", Backspace with the command key leaves "one ". At the edge of
                // the text Next returns the caret itself, so nothing is removed.
                Replace(Edit.HasSelection ? Edit : Edit.MoveTo(Edit.Next(press.Key == Key.Delete, press.Command), selecting: true), "");
                break;
            case { Key: Key.A, Command: true }:
                SelectAll();
                break;
            case { Key: Key.C or Key.X, Command: true } when Edit.HasSelection:
                App.Current.Platform.ClipboardText = Value[Edit.Start..Edit.End];
                if (press.Key == Key.X)
                    Replace(Edit, "");
                break;
            case { Key: Key.V, Command: true }:
                Replace(Edit, App.Current.Platform.ClipboardText);
                break;
            case { Key: Key.Left or Key.Right or Key.Up or Key.Down or Key.Home or Key.End }:
                Show(Edit.MoveTo(Destination(press), press.Shift));
                break;
        }
        return true;
    }

    private int Destination(KeyPress press)
    {
        SKRect line = Text.Laid.Caret(Edit.Caret);
        // Aims one line height up or down at the same x. On the first or last line the nearest
        // line is still the present one, so the caret stays in it.
        if (press.Key is Key.Up or Key.Down)
            return IndexNear(new Vector2(line.MidX, line.MidY + (press.Key == Key.Up ? -line.Height : line.Height)));

        TextLayout layout = Text.Laid;
        if (press.Key is Key.Home or Key.End)
        {
            IEnumerable<int> stops = Edit.Stops.Where(stop => press.Command || layout.Caret(stop).Top == line.Top);
            return press.Key == Key.Home ? stops.First() : stops.Last();
        }

        // Left goes back in a left-to-right paragraph and forward in a right-to-left one. Without
        // Shift, a selection collapses to its edge on that side instead of moving on.
        bool forward = (press.Key == Key.Left) == layout.IsRightToLeft;
        return Edit.HasSelection && !press.Shift ? (forward ? Edit.End : Edit.Start) : Edit.Next(forward, byWord: press.Command);
    }

    private int IndexNear(Vector2 point)
    {
        TextLayout layout = Text.Laid;
        // The tuple compares the vertical distance first, so the nearest line wins and x only
        // decides within it.
        return Edit.Stops.MinBy(stop => (Math.Abs(layout.Caret(stop).MidY - point.Y), Math.Abs(layout.Caret(stop).MidX - point.X)));
    }

    /// <summary>
    /// In a field of one line "a\r\nb\tc" becomes "a b c": a line break of two characters gives one
    /// space. Other control characters are dropped.
    /// </summary>
    private string Clean(string text) =>
        string.Concat(text.ReplaceLineEndings(IsMultiline ? "\n" : " ").Replace('\t', ' ').Where(c => c == '\n' || !char.IsControl(c)));

    private void Replace(TextEdit selected, string text)
    {
        if (IsReadOnly)
            return;

        string before = Value;
        Show(selected.Insert(Clean(text), MaxLength));
        // Text replaced by the same text, or refused for lack of room, raises nothing.
        if (Value != before)
            Changed?.Invoke(Value);
    }

    private void Show(TextEdit edit)
    {
        Edit = edit;
        Text.Value = edit.Value;
        Placeholder.Enabled = edit.Value.Length == 0;
        // The fields used below are null until Build has run, but a value may be set before that.
        if (!IsAttached)
            return;
        _selection.Invalidate();
        ScrollToCaret();
    }

    private void ScrollToCaret()
    {
        SKRect view = _content.Rect, caret = Text.Laid.Caret(Edit.Caret), all = SKRect.Union(Text.Laid.Lines, caret);
        Vector2 scroll = _content.LocalPosition;
        scroll.X = Scroll(scroll.X, (view.Left, view.Right), (all.Left, all.Right), (caret.Left, caret.Right));
        scroll.Y = IsMultiline ? Scroll(scroll.Y, (view.Top, view.Bottom), (all.Top, all.Bottom), (caret.Top, caret.Bottom)) : 0;
        _content.LocalPosition = scroll;

        static float Scroll(float offset, (float From, float To) view, (float From, float To) all, (float From, float To) caret)
        {
            // Both limits include 0, so the range is valid and text that fits does not scroll. The
            // next line then lets the caret win: with a view from -100 to 100, text from -100 to
            // 200 and the caret at 200, the offset becomes -100.
            offset = Math.Clamp(offset, Math.Min(0, view.To - all.To), Math.Max(0, view.From - all.From));
            return Math.Max(Math.Min(offset, view.To - caret.To), view.From - caret.From);
        }
    }
}
