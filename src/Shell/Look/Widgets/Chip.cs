namespace Quorvanta.Shell.Look;

/// <summary>A white pill with a picture or an icon at its start: a counter, a price, a time. It widens with its text.</summary>
public sealed class Chip() : TapArea(Outline.Pill)
{
    private SceneObject? _plus;

    public Text Label { get; private set; } = null!;

    /// <summary>Empty until it is told to show a picture or an icon.</summary>
    public Image Picture { get; private set; } = null!;

    public float MinWidth { get; set; }

    /// <summary>A chip is only a sign until this is set; then the whole of it is a button.</summary>
    public bool IsButton
    {
        get => Button.Enabled;
        set => Button.Enabled = value;
    }

    /// <summary>The green plus at the end, which promises more.</summary>
    public bool ShowsPlus
    {
        get => _plus is { ActiveSelf: true };
        set
        {
            _plus ??= value ? AddPlus() : null;
            _plus?.SetActive(value);
        }
    }

    protected override void Build()
    {
        base.Build();
        IsButton = false;
        Glaze paper = Glaze.Flat(Tokens.Color.Paper) with { Lip = Tokens.Color.PaperLip };
        Body.Add<Painted>().Painting = new Face(paper, Outline) { Lip = 5, LineInset = 0, Shadow = Tokens.Shadow.Cell };
        Picture = Body.AddChild("Picture").Add<Image>();
        Label = Body.AddLabel("Label", null, Tokens.Type.Number);
    }

    protected override void LateUpdate()
    {
        float height = Object.Height;

        // On a full-sized chip a picture is the pill's own end, and stands out of it a little.
        bool isEnd = Picture.Tint is null && height >= Tokens.Size.ChipHeight;
        float picture =
            Picture.Picture is null || !Picture.Object.ActiveSelf ? 0 : height * (isEnd ? 1.22f : Picture.Tint is null ? 0.82f : 0.62f);
        float centre = height * (isEnd ? 0.4f : 0.52f);
        float start = picture > 0 ? centre + picture / 2 + height * 0.1f : height * 0.42f;
        float end = height * (ShowsPlus ? 1 : 0.42f);

        Object.Width = MathF.Max(MinWidth, MathF.Ceiling((start + Label.PreferredWidth + end + 2) / 8) * 8);
        Picture.At(Anchor.Start, centre).Sized(picture);
        Label.Stretch(start: start, end: end);
    }

    private SceneObject AddPlus()
    {
        float edge = Object.Height * 0.72f;
        Painted disc = Body.AddPainted("Plus", new Face(Tokens.Button.Positive, Outline.Pill) { Lip = 0, LineInset = 0, Shadow = null })
            .At(Anchor.End, -Object.Height / 2).Sized(edge);
        disc.Object.AddIcon(Icons.Plus, edge * 0.62f, Tokens.Button.Positive.Text);
        return disc.Object;
    }
}
