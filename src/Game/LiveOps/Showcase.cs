namespace Quorvanta.Game.LiveOps;

/// <summary>
/// The frame of a popup without paper: the scrim, a title band, and light behind what it shows. The screen's logo and buttons would shine
/// through all that, so the screen is faded out while the popup is open.
/// </summary>
internal sealed class Showcase(LocalizeKey title, float titleY, float haloY) : Component
{
    private IUiManager _uiManager = null!;
    private UiPanel _view = null!;

    public SceneObject Content { get; private set; } = null!;

    public Band Title { get; private set; } = null!;

    /// <summary>Hides the view, as Escape does. While it is switched off the popup stays.</summary>
    public SceneObject CloseButton { get; private set; } = null!;

    public void Construct(IUiManager uiManager) => _uiManager = uiManager;

    protected override void Build()
    {
        _view = Object.Get<UiPanel>();
        Object.AddScrim();
        SceneObject light = Object.AddChild("Light");
        light.Add<FadeUiAnimation>();
        light.AddHalo(760).At(Anchor.Centre, 0, haloY);

        Content = Object.AddChild("Content").Sized(Stage.DesignWidth, Stage.DesignHeight);
        Content.Add<RiseUiAnimation>();
        Title = Content.AddBand("Title", title, 140).At(Anchor.Centre, 0, titleY);
        (Title.MinWidth, Title.MaxWidth) = (560, 740);

        FaceButton close = Content.AddIconButton("Close", Icons.Close, ButtonLook.Danger, onTapped: _view.Hide).At(Anchor.TopEnd, -96, 100);
        (CloseButton, _view.BackButton) = (close.Object, close.Button);
        _view.IgnoreDoubleClickWhenShowing();
        _view.When(DisplayableLayoutStateEnum.Showing, FadeScreen);
        _view.When(DisplayableLayoutStateEnum.Hiding, FadeScreen);
    }

    protected override void OnEnabled() => Sound.Instance.Play(Sound.Others.Popup);

    // The screen stays faded out while any showcase is open: one may be closing just as the next opens.
    private void FadeScreen()
    {
        if (_uiManager.CurrentMainView is not { } screen)
            return;
        bool isAnyOpen = Object.Parent!.Children.Any(view => view.Find<Showcase>() is { _view.IsOpen: true });
        Tween.KillAll(typeof(Showcase));
        screen.Object.FadeTo(isAnyOpen ? 0 : 1, Tokens.Motion.Scrim.Seconds).WithId(typeof(Showcase)).BoundTo(screen.WhileEnabled);
    }
}
