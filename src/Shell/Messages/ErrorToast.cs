/*
 * Shows one notice at a time and hides it after a hold. The public methods choose colour and icon
 * and end in Show, which writes the text and fits the face to it, while Update counts the seconds
 * and hides the view. The count restarts with a new notice, when the view starts showing, and when
 * the window gains or loses focus.
 */
using SkiaSharp;

namespace Quorvanta.Shell;

/// <summary>The view "ErrorToast": a short notice on red or green that hides itself. <see cref="Toasts"/> shows one.</summary>
public sealed class ErrorToast : Component
{
    private const float Width = 900;
    private const float MinHeight = 112;
    private const float IconSize = 60;
    private const float Top = 90;

    /// <summary>The longest wait for a player who is elsewhere. No system tells whether the other window covers the game.</summary>
    private const float UnwatchedHoldSeconds = 60;

    private UiView _view = null!;
    private Painted _background = null!;
    private Image _icon = null!;
    private Text _message = null!;
    private float _elapsedSeconds;

    public void ShowErrorMessage(string error) => Show(error, Tokens.Color.ToastBad, Icons.Warning);

    public void ShowErrorMessage(string error, string stringFormat0) => ShowFormatted(error, stringFormat0);

    public void ShowErrorMessage(string error, string stringFormat0, string stringFormat1) =>
        ShowFormatted(error, stringFormat0, stringFormat1);

    public void ShowAlertMessage(string msg, bool isForeign = false) => Show(msg, Tokens.Color.ToastGood, Icons.CheckBadge, isForeign);

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        // Update goes on counting after a hide, so without this a toast shown again could vanish
        // at once.
        _view.When(DisplayableLayoutStateEnum.Showing, () => _elapsedSeconds = 0);

        // Taps reach what lies beneath it.
        Object.IsModal = false;
        Object.IgnoresPointer = true;

        SceneObject slide = Object.AddChild("Slide").At(Anchor.Top);
        slide.Add<ToastUiAnimation>();
        _background = slide.AddChild("Face").Sized(Width, MinHeight).Add<Painted>().Docked(Anchor.Top, 0, Top);
        _icon = _background.Object.AddChild("Icon").Sized(IconSize).Add<Image>().Docked(Anchor.Start, Tokens.Space.L);
        _message = _background.Object.AddLabel(
            "Message", null, Tokens.Type.BodyStrong with { LineHeight = 1.3f }, Tokens.Color.White, TextAlignment.Start)
            .Stretch(start: Tokens.Space.L + IconSize + Tokens.Space.M, end: Tokens.Space.L);
        _message.Wrap = true;
    }

    /// <summary>
    /// Runs for both directions, so a player who comes back gets the whole normal hold.
    /// </summary>
    protected override void OnApplicationFocus(bool focused) => _elapsedSeconds = 0;

    protected override void Update()
    {
        // The limit is chosen afresh each frame by focus; IsOpen keeps Hide from being called on a
        // view that is already closed.
        if (_elapsedSeconds > (App.Current.HasFocus ? Tokens.Motion.ToastHoldSeconds : UnwatchedHoldSeconds) && _view.IsOpen)
            _view.Hide();
        _elapsedSeconds += App.Current.Time.Delta;
    }

    /// <summary>
    /// A text that does not fit its arguments, such as one with {1} but a single argument, is
    /// logged and shown unformatted rather than lost.
    /// </summary>
    private void ShowFormatted(string error, params string[] arguments)
    {
        try
        {
            ShowErrorMessage(string.Format(error, arguments));
        }
        catch (FormatException e)
        {
            MyDebug.LogError($"{e.Message}  =======  {error} ---- {string.Join(" ---- ", arguments)}", nameof(ShowErrorMessage));
            ShowErrorMessage(error);
        }
    }

    private void Show(string notice, SKColor colour, Icon icon, bool isForeign = false)
    {
        // A notice that replaces one still on screen gets its own full hold.
        _elapsedSeconds = 0;
        (_message.Value, _message.IsForeign) = (notice, isForeign);
        _icon.Show(icon, Tokens.Color.White);
        _background.Painting = new Face(Glaze.From(colour), Outline.Rounded(44)) { LineInset = 0 };

        // A short notice gets a short toast; a long one breaks its lines at the full width.
        float around = _background.Object.Width - _message.Object.Width;
        // The text stretches with the face, so the difference is the room for icon and margins at
        // any width. Width is set before height because the wrapped text's height depends on it.
        _background.Object.Width = MathF.Min(Width, around + _message.PreferredWidth + Tokens.Space.S);
        _background.Object.Height = MathF.Max(MinHeight, _message.PreferredHeight + 2 * Tokens.Space.M);
    }
}
