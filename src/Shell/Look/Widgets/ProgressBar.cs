namespace Quorvanta.Shell.Look;

/// <summary>A sunk clay track that fills from the start side.</summary>
public sealed class ProgressBar : Component
{
    private SceneObject _window = null!;
    private Painted _fill = null!;

    /// <summary>From 0 to 1.</summary>
    public float Value
    {
        get;
        set
        {
            field = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1);
            Arrange();
        }
    }

    /// <summary>The clay that shows around the fill.</summary>
    public float Inset { get; init; } = 5;

    public ButtonLook Look
    {
        get;
        set
        {
            field = value;
            if (IsAttached)
                Reglaze();
        }
    } = ButtonLook.Season;

    /// <summary>Rides on the end of the fill: put a knob on it.</summary>
    public SceneObject Tip { get; private set; } = null!;

    /// <summary>The part that is filled. What is put into it is cut to its shape.</summary>
    public SceneObject Filled => _window;

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Groove.Clay;

        // The fill is painted once at its full length and uncovered, so that a moving bar paints nothing.
        _window = Object.AddChild("Window").Pivoted(Anchor.Start).At(Anchor.Start, Inset);
        _window.ClipsChildren = true;
        _fill = _window.AddChild("Fill").Pivoted(Anchor.Start).At(Anchor.Start).Add<Painted>();
        Tip = Object.AddChild("Tip");
    }

    protected override void OnEnabled() => Reglaze();

    protected override void OnResized() => Arrange();

    private void Reglaze() => _fill.Painting = new Face(Look.ToGlaze(), Outline.Pill) { Lip = 0, LineInset = 0, Shadow = null };

    private void Arrange()
    {
        Vector2 full = Object.Size - new Vector2(2 * Inset);
        float length = float.Lerp(full.Y, full.X, Value);
        _fill.Object.Size = full;
        _window.Sized(length, full.Y).SetActive(Value > 0);
        _window.ClipCornerRadius = full.Y / 2;
        Tip.At(Anchor.Start, Inset + length - full.Y / 2);
    }
}
