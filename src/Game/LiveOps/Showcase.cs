namespace Quorvanta.Game.LiveOps;

/// <summary>The frame of a popup without paper: the scrim, a title band, and light behind what it shows.</summary>
internal sealed class Showcase(LocalizeKey title, float titleY, float haloY) : Component
{
    public SceneObject Content { get; private set; } = null!;

    public Band Title { get; private set; } = null!;

    /// <summary>Hides the view, as Escape does. While it is switched off the popup stays.</summary>
    public SceneObject CloseButton { get; private set; } = null!;

    protected override void Build()
    {
        UiPanel view = Object.Get<UiPanel>();
        view.StandsAlone = true;
        Object.AddScrim();
        SceneObject light = Object.AddChild("Light");
        light.Add<FadeUiAnimation>();
        light.AddHalo(760).At(Anchor.Centre, 0, haloY);

        Content = Object.AddChild("Content").Sized(Stage.DesignWidth, Stage.DesignHeight);
        Content.Add<RiseUiAnimation>();
        Title = Content.AddBand("Title", title, 140).At(Anchor.Centre, 0, titleY);
        (Title.MinWidth, Title.MaxWidth) = (560, 740);

        FaceButton close = Content.AddIconButton("Close", Icons.Close, ButtonLook.Danger, onTapped: view.Hide).At(Anchor.TopEnd, -96, 100);
        (CloseButton, view.BackButton) = (close.Object, close.Button);
        view.IgnoreDoubleClickWhenShowing();
    }

    protected override void OnEnabled() => Sound.Instance.Play(Sound.Others.Popup);
}
