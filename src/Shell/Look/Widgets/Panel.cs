namespace Quorvanta.Shell.Look;

/// <summary>
/// The frame of a popup: the season's scrim over the whole window, and a sheet of paper with a title band and a close button.
/// </summary>
public sealed class Panel : Component
{
    private const float CloseSize = 100;

    /// <summary>The sheet with all that is on it. Size and move this.</summary>
    public SceneObject Card { get; private set; } = null!;

    /// <summary>Where the popup's own things go: as large as the sheet, and drawn below the title band.</summary>
    public SceneObject Content { get; private set; } = null!;

    public Band Title { get; private set; } = null!;

    /// <summary>Its handler hides the view; clear it to close in another way.</summary>
    public FaceButton CloseButton { get; private set; } = null!;

    /// <summary>Stacks what is in <see cref="Content"/> from top to bottom, and makes the sheet as high as that needs.</summary>
    public VerticalLayout AsColumn()
    {
        Card.Add(new VerticalLayout { FitsHeight = true, FillsAcross = true });
        return Content.Add(new VerticalLayout
        {
            Padding = new Padding(Tokens.Space.Xl, Tokens.Space.Xxl + Tokens.Space.M, Tokens.Space.Xl, Tokens.Space.Xl + Tokens.Space.S),
            Spacing = Tokens.Space.L,
            FitsHeight = true,
            UsesPreferredSizes = true,
        });
    }

    protected override void Build()
    {
        SceneObject scrim = Object.AddScrim();
        Card = Object.AddPainted("Card", Paper.Panel).Object.Sized(Tokens.Size.PanelWidth);
        Card.BlocksPointer = true;
        Card.Add<RiseUiAnimation>();
        Content = Card.AddChild("Content").Stretch();

        Title = Card.AddBand("Title", null).At(Anchor.Top);
        Title.MinWidth = 460;
        CloseButton = Card.AddIconButton("Close", Icons.Close, ButtonLook.Danger, CloseSize).At(Anchor.TopEnd, -44, 34);
        Title.Object.IgnoresLayout = CloseButton.Object.IgnoresLayout = true;

        if (Object.Find<UiPanel>() is { } view)
        {
            view.Scrim = scrim;
            view.BackButton = CloseButton.Button.OnTapped();
            CloseButton.Button.AddHandler(view.Hide);
        }
    }

    protected override void OnEnabled() => Sound.Instance.Play(Sound.Others.Popup);

    protected override void Update() =>
        Title.MaxWidth = Card.Width - 2 * (CloseButton.Object.ActiveSelf ? CloseSize + Tokens.Space.M : Tokens.Space.Xl);
}
