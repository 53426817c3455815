/*
 * Draws one row of the language list and reports a tap on it by its index. Build places the parts
 * by their distance from the edge where the language's script starts, so one layout serves both
 * directions. The row does not select itself: its owner listens to OnSelected and sets IsSelected
 * on the rows. Each time the row is enabled, it reads the level anew and plays its entrance.
 */
namespace Quorvanta.Game.Options;

/// <summary>One language on offer, written in its own script and direction, with the level that the player has reached in it.</summary>
internal sealed class LanguageElement(LanguageModelConfig entry, int index) : Component
{
    private const float Width = 780;
    private const float TextStart = 190;

    private readonly bool _isRightToLeft = LanguageHandler.IsRightToLeft(entry.Language);
    private FaceButton _button = null!;
    private Text _name = null!;
    private Text _level = null!;
    private SceneObject _mark = null!;

    public event Action<int>? OnSelected;

    public bool IsSelected
    {
        get => _mark.ActiveSelf;
        // The check mark holds the state, so there is no separate flag to keep in step. Both
        // accessors need the parts made in Build.
        set
        {
            _mark.SetActive(value);
            _button.Look = value ? ButtonLook.Season : ButtonLook.Quiet;
            _name.Color = value ? Tokens.Color.White : Tokens.Color.Ink;
            _level.Color = value ? Tokens.Color.InkOnDark : Tokens.Color.InkSoft;
        }
    }

    protected override void Build()
    {
        Object.Sized(Width, 190).KeepsDirection = true;
        _button = Object.AddButton("Choose", null, ButtonLook.Quiet, onTapped: () => OnSelected?.Invoke(index))
            .Stretch(bottom: Tokens.Size.Lip);

        Glaze white = ButtonLook.White.ToGlaze();
        SceneObject sign = _button.Body.AddPainted("Sign", new Face(white, Outline.Scalloped) { Lip = 5, Shadow = null }).Object.Sized(124);
        Text letter = sign.At(Anchor.Centre, FromStart(100), -2)
            .AddLabel("Letter", null, Tokens.Type.Title with { Font = Tokens.Font.Letter }, white.Text).Stretch();
        letter.Value = LocalizationUtils.GetStringInLanguage(entry.Language, "SETTINGS/LANGUAGE/LETTER");
        letter.InkCentring = 1;

        _name = AddLine("Name", entry.Name, Tokens.Type.Title, y: -26);
        _level = AddLine("Level", "", Tokens.Type.Label, y: 42);

        _mark = _button.Body.AddPainted("Selected", Face.Flat(Tokens.Color.White, Outline.Pill)).Object.Sized(72)
            .At(Anchor.Centre, FromStart(Width - 84));
        _mark.AddIcon(Icons.Check, 46);
    }

    protected override void OnEnabled()
    {
        // Once the last level is won, the stored level lies one past it.
        int level = Math.Max(0, Math.Min(Prefs.GetMainLevel(entry.Language), LevelsManager.Instance.GetLastLevelNumber()));
        // With 200 as the last level, a stored 201 arrives here as 200, and a negative number as
        // 0. The text comes in the row's own language, not in the current one.
        _level.Value = LocalizationUtils.GetStringInLanguage(
            entry.Language, LocalizeStringKey.Common.StartLevelButton, LocalizationUtils.LevelName(level));

        // The rows follow each other in as the panel rises.
        Timing timing = Tokens.Motion.PanelIn;
        float delay = (index + 1) * Tokens.Motion.StaggerSeconds;
        // Set at once, while the growth starts only after the delay, so the row does not wait at
        // full size. Index 0 waits one stagger step, index 3 waits four.
        _button.Object.Scale = new Vector2(Tokens.Motion.PanelInFromScale);
        _button.Object.ScaleTo(1, timing.Seconds, timing.Ease).Delayed(delay).BoundTo(WhileEnabled);
    }

    /// <summary>
    /// Turns a distance from the starting edge into an offset from the centre. With a width of 780,
    /// a distance of 100 gives -290, and +290 in a right-to-left row.
    /// </summary>
    private float FromStart(float distance) => (distance - Width / 2) * (_isRightToLeft ? -1 : 1);

    private Text AddLine(string name, string value, TypeStyle style, float y)
    {
        const float width = 440;
        // A right-to-left row takes the style's right-to-left font as its main font if there is
        // one. Otherwise the style's own font is used, with its right-to-left companion removed.
        FontChain font = (_isRightToLeft ? style.Font.RightToLeft : null) ?? style.Font with { RightToLeft = null };
        Text line = _button.Body.AddLabel(
            name, null, style with { Font = font }, alignment: _isRightToLeft ? TextAlignment.End : TextAlignment.Start);
        line.Sized(width, line.Object.Height).At(Anchor.Centre, FromStart(TextStart + width / 2), y);
        line.Direction = _isRightToLeft ? TextDirection.RightToLeft : TextDirection.LeftToRight;
        line.KeepLatinDigits = !_isRightToLeft;
        line.Digits = LanguageHandler.DigitsOf(entry.Language);
        line.Value = value;
        return line;
    }
}
