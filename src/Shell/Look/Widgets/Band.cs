namespace Quorvanta.Shell.Look;

/// <summary>An inscription band for a title, a badge or a countdown. It widens with its text.</summary>
public sealed class Band : Component
{
    private const float TextShare = 0.7f;

    private Painted _face = null!;

    public Text Label { get; private set; } = null!;

    public float MinWidth { get; set; } = 330;

    public float MaxWidth { get; set; } = 860;

    /// <summary>In place of the season's accent.</summary>
    public Glaze? Glaze
    {
        get;
        set
        {
            field = value;
            Reglaze();
        }
    }

    protected override void Build()
    {
        _face = Object.Add<Painted>();
        Label = Object.AddLabel("Label", null, Tokens.Type.Title);
    }

    protected override void OnEnabled() => Reglaze();

    protected override void LateUpdate()
    {
        // In steps, so that a ticking countdown does not make its band tremble.
        float wanted = MathF.Ceiling(MathF.Max(Label.PreferredWidth / TextShare, Label.PreferredWidth + Object.Height * 1.5f) / 20) * 20;
        Object.Width = MathF.Min(MathF.Max(wanted, MinWidth), MaxWidth);
        Label.Object.Sized(Object.Width * TextShare + 2, Object.Height - Tokens.Space.M);
    }

    private void Reglaze()
    {
        Glaze glaze = Glaze ?? ThemeHandler.Season.Accent;
        _face.Painting = new BandFace(glaze);
        Label.Color = glaze.Text;
    }
}
