namespace Quorvanta.Game.Play.Wheel;

/// <summary>One letter of the wheel. While it is part of the swipe, a badge stands under it.</summary>
public sealed class LetterText(string character, float fontSize) : Component
{
    private const float BadgeSeconds = 0.14f;

    /// <summary>The letter font draws small for its size; this factor makes a letter fill its badge.</summary>
    private const float FaceScale = 1.18f;

    private SceneObject _badge = null!;
    private Text _text = null!;

    public string Character => character;

    public void PopIn(int index)
    {
        (Object.Alpha, Object.Scale) = (0, Vector2.Zero);
        Tween.Sequence().Join(Object.ScaleTo(1, 0.35f, Ease.OutBackBy(2.2f))).Join(Object.FadeTo(1, 0.2f))
            .Delayed(0.3f + 0.05f * index).WithTarget(Object);
    }

    /// <summary>Gathers in the wheel's centre, then springs to its new place.</summary>
    public void HopTo(Vector2 slot)
    {
        Object.KillTweens();

        // The entrance may just have been cut short.
        Object.Alpha = 1;
        Tween.Sequence()
            .Append(Object.MoveTo(Vector2.Zero, 0.12f, Ease.InQuad)).Join(Object.ScaleTo(0.3f, 0.12f, Ease.InQuad))
            .Append(Object.MoveTo(slot, 0.2f, Ease.OutBack)).Join(Object.ScaleTo(1, 0.2f, Ease.OutBack))
            .WithTarget(Object);
    }

    public void CharacterSelected()
    {
        _badge.KillTweens();
        (_badge.Alpha, _badge.Scale) = (1, new Vector2(0.7f));
        _badge.ScaleTo(1, BadgeSeconds, Ease.OutBackBy(2.4f));
        _text.Color = ThemeHandler.Season.Accent.Text;
    }

    public void CharacterDeselected()
    {
        _badge.Alpha = 0;
        _text.Color = Tokens.Wheel.LetterColor;
    }

    protected override void Build()
    {
        float badge = 2 * Tokens.Wheel.BadgeRadius;
        var face = new Face(ThemeHandler.Season.Accent, Outline.Scalloped) { Shadow = Tokens.Shadow.Cell, LineInset = 0 };
        _badge = Object.AddPainted("Badge", face).Object.Sized(badge + Tokens.Space.Xs);
        _text = Object.AddLetter(fontSize * FaceScale, badge * 0.84f, Tokens.Wheel.LetterColor);
        _text.Value = character;
        CharacterDeselected();
    }
}
