using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A rounded or scalloped button. Lip, corners, icon and text follow its height, so sizing it is all it takes.</summary>
public sealed class FaceButton(bool isScalloped) : TapArea(Outline.Scalloped)
{
    private const float PressedLip = 3;
    private const float LargeFrom = 120;
    private const float HeroFrom = 160;

    private Painted _face = null!;
    private Image _icon = null!;
    private SceneObject? _waiting;
    private Glaze _glaze;

    public ButtonLook Look
    {
        get;
        set
        {
            field = value;
            Reglaze();
        }
    }

    /// <summary>Colours of its own, in place of those of <see cref="Look"/>: another season's, say.</summary>
    public Glaze? Glaze
    {
        get;
        set
        {
            field = value;
            Reglaze();
        }
    }

    public Icon? Icon
    {
        get;
        set
        {
            field = value;
            _icon.Show(value);
            Refresh();
        }
    }

    /// <summary>A picture in its own colours, such as the coin, where the icon would be.</summary>
    public string? Picture
    {
        get;
        set
        {
            field = value;
            _icon.Show(value);
            Refresh();
        }
    }

    /// <summary>In place of the style that goes with the button's height.</summary>
    public TypeStyle? Style
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>While its request is under way: it cannot be pressed, and shows the sign of waiting in place of icon and label.</summary>
    public bool IsWaiting
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _waiting ??= Body.AddWaitingSign(size: Object.Height * 0.52f, colour: Tokens.Color.DisabledText).Object;
            _waiting.SetActive(value);
            _icon.Object.SetActive(!value);
            Label.Object.SetActive(!value);
            Button.Interactable = !value;
        }
    }

    public Text Label { get; private set; } = null!;

    protected override Outline Outline =>
        isScalloped ? Outline.Scalloped : Outline.Rounded(IsLarge ? Tokens.Radius.Button : Tokens.Radius.ButtonSmall);

    protected override float Drop => Lip - PressedLip;

    private bool IsLarge => Object.Height >= LargeFrom;

    private float Lip => IsLarge && !isScalloped ? Tokens.Size.Lip : Tokens.Size.LipSmall;

    protected override void Build()
    {
        base.Build();
        _face = Body.Add<Painted>();
        _icon = Body.AddChild("Icon").Add<Image>();
        Label = Body.AddLabel("Label", null, Tokens.Type.Button);
    }

    // The season may have changed while the button was away.
    protected override void OnEnabled() => Reglaze();

    protected override void OnResized() => Refresh();

    // The label can change at any time, and icon and label are centred as a pair.
    protected override void LateUpdate() => Arrange();

    protected override void OnStateChanged()
    {
        base.OnStateChanged();
        Refresh();
    }

    private void Reglaze()
    {
        _glaze = Glaze ?? Look.ToGlaze();
        Refresh();
    }

    private void Refresh()
    {
        Face face = CurrentFace();
        _face.Painting = face;
        _icon.Tint = Icon is null ? null : face.Glaze.Text;
        Label.Color = face.Glaze.Text;
        (Style ?? StyleForHeight()).ApplyTo(Label);
        Arrange();
    }

    private Face CurrentFace()
    {
        var face = new Face(_glaze, Outline) { Lip = Lip, Shadow = isScalloped ? Tokens.Shadow.Cell : Tokens.Shadow.Soft };
        if (!Button.Interactable || (Glaze is null && Look == ButtonLook.Locked))
            return face with { Glaze = Tokens.Button.Disabled, Shadow = null };
        if (Button.IsPressed)
        {
            Glaze sunk = _glaze with { Top = _glaze.Bottom, Shine = _glaze.Lip.WithOpacity(0.35f) };
            return face with { Glaze = sunk, Lip = PressedLip, Shadow = null };
        }
        if (!Button.IsHovered)
            return face;

        SKColor light = Tokens.Color.White;
        return face with { Glaze = _glaze with { Top = _glaze.Top.Mix(light, 0.12f), Bottom = _glaze.Bottom.Mix(light, 0.08f) } };
    }

    private TypeStyle StyleForHeight() =>
        isScalloped ? Tokens.Type.Number with { Size = Object.Height * 0.36f }
        : Object.Height >= HeroFrom ? Tokens.Type.Button with { Size = Tokens.Type.Title.Size }
        : IsLarge ? Tokens.Type.Button : Tokens.Type.ButtonSmall;

    private void Arrange()
    {
        bool hasLabel = Label.Object.ActiveSelf && Label.Value.Length > 0;
        float icon = _icon.Picture is null ? 0 : isScalloped ? Object.Height * 0.54f : Label.Size * (Icon is null ? 1.2f : 1);
        float gap = hasLabel && icon > 0 ? Tokens.Space.S : 0;
        float room = Object.Width - icon - gap - (isScalloped ? Object.Width * 0.28f : 2 * Tokens.Space.M);
        float label = hasLabel ? Math.Clamp(Label.PreferredWidth + 2, 0, MathF.Max(0, room)) : 0;

        _icon.Object.Sized(icon).Position = new Vector2(-(gap + label) / 2, 0);
        Label.Object.Sized(label, Object.Height - Tokens.Space.S).Position = new Vector2((icon + gap) / 2, 0);
    }
}
