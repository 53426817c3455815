namespace Quorvanta.Shell;

/// <summary>The view "Message": a title, a text and one or two answers. Its texts arrive in the player's language.</summary>
public sealed class MessagePanel : Component
{
    private UiPanel _view = null!;
    private Panel _panel = null!;
    private Text _body = null!;
    private FaceButton _action = null!;
    private FaceButton _accept = null!;
    private FaceButton _ignore = null!;
    private Action? _onMain;
    private Action? _onSecond;
    private bool _hideOnAction = true;
    private long? _lastAnswerAt;

    /// <summary>Call it once per showing, as soon as the view has been handed over.</summary>
    /// <param name="exitButtonExist">Only a dialog with one answer can have a close button. No callback runs for it.</param>
    /// <param name="swapTwinButton">Puts the second answer on the prominent button.</param>
    /// <param name="hideOnAction">Whether the main answer closes the dialog. The second always does.</param>
    /// <param name="isForeign">The texts come from a server, and are shown as they were written.</param>
    public void Initialize(
        MessageModel messageInfo,
        Action? onBtnClickedAction = null,
        Action? onSecondBtnClickedAction = null,
        bool exitButtonExist = false,
        bool swapTwinButton = false,
        bool hideOnAction = true,
        bool isForeign = false)
    {
        bool followsAnswer = _lastAnswerAt is { } at && App.Current.Clock.GetElapsedTime(at).TotalSeconds < UiPanel.DoubleClickSeconds;
        if (followsAnswer || _view.State == DisplayableLayoutStateEnum.Shown)
            _view.IgnoreDoubleClick();

        foreach (Text text in (Text[])[_panel.Title.Label, _body, _action.Label, _accept.Label, _ignore.Label])
            text.IsForeign = isForeign;
        (_onMain, _onSecond, _hideOnAction) = (onBtnClickedAction, onSecondBtnClickedAction, hideOnAction);
        _panel.Title.Label.Value = messageInfo.Title;
        _body.Value = messageInfo.Message;

        bool hasTwo = messageInfo.SecondBtnText != "";
        _action.Object.SetActive(!hasTwo);
        _accept.Object.SetActive(hasTwo);
        _ignore.Object.SetActive(hasTwo);
        _panel.CloseButton.Object.SetActive(!hasTwo && exitButtonExist);

        Bind(_action, messageInfo.BtnText, ActionButtonClicked);
        Bind(swapTwinButton ? _ignore : _accept, messageInfo.BtnText, ActionButtonClicked);
        Bind(swapTwinButton ? _accept : _ignore, messageInfo.SecondBtnText, ActionSecondButtonClicked);
    }

    public void ActionButtonClicked() => Answer(_onMain, _hideOnAction);

    public void ActionSecondButtonClicked() => Answer(_onSecond, hide: true);

    protected override void Build()
    {
        _view = Object.Get<UiPanel>();
        _panel = Object.AddPanel(null);
        _panel.Content.Get<VerticalLayout>().Spacing = Tokens.Space.M;
        _body = _panel.Content.AddParagraph("Body", null);
        _body.Size = 42;
        _panel.Content.AddPicture("divider", 200, 92);

        SceneObject answers = _panel.Content.AddAnswerRow();
        _action = answers.AddButton("Action", null, ButtonLook.Primary);
        _accept = answers.AddAnswer("Accept", null, ButtonLook.Primary);
        _ignore = answers.AddAnswer("Ignore", null, ButtonLook.Quiet);
        foreach (SceneObject answer in answers.Children)
            answer.Get<Button>().OnTapped();
        Initialize(new MessageModel("", "", ""), exitButtonExist: true);
    }

    // Handlers outlast a hide: a dialog that was pushed aside comes back without being initialised again.
    private static void Bind(FaceButton button, string label, Action answer)
    {
        button.Label.Value = label;
        button.Button.ClearHandlers();
        button.Button.AddHandler(answer);
    }

    private void Answer(Action? callback, bool hide)
    {
        // The second half of a double tap must not pay again.
        if (!_view.IsOpen)
            return;

        _lastAnswerAt = App.Current.Clock.GetTimestamp();
        if (hide)
            _view.Hide();
        callback?.Invoke();
    }
}
