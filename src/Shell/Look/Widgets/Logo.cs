namespace Quorvanta.Shell.Look;

/// <summary>The game's mark above its name, lettered in the season's colours.</summary>
public sealed class Logo : Component
{
    /// <summary>Just enough to fill the inside of the Q.</summary>
    private const float OutlineWidth = 15;
    private static readonly LocalizeKey GameName = new("COMMON", "GAME/NAME");

    private Text _lip = null!;
    private Text _name = null!;

    public SceneObject Mark { get; private set; } = null!;

    /// <summary>Its place in the home garden. Held by the stage's middle, it stays in mid-sky when a tall window adds more.</summary>
    public Logo AbovePavilion() => this.At(Anchor.Centre, 0, 320 - Stage.DesignHeight / 2);

    protected override void Build()
    {
        Mark = Object.AddPicture("logo-mark", 230).At(Anchor.Top, 0, 115).Object;
        _lip = AddName("Lip", down: 12);
        _name = AddName("Name", down: 0);
    }

    protected override void OnEnabled()
    {
        Glaze accent = ThemeHandler.Season.Accent;
        _lip.Color = _lip.OutlineColor = accent.Lip;
        _name.OutlineColor = accent.Top;
    }

    private Text AddName(string name, float down)
    {
        Text text = Object.AddLabel(name, GameName, Tokens.Type.Logo, Tokens.Color.InkOnDark).At(Anchor.Bottom, 0, down - 124)
            .Sized(Object.Width, 220);
        text.OutlineWidth = OutlineWidth;
        return text;
    }
}
