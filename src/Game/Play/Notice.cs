using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play;

/// <summary>
/// A line that fades in over the play screen, stays a moment and fades out, without stopping the player as a toast would.
/// </summary>
public sealed class Notice(LineDrawer drawer) : Component
{
    private const float FadeSeconds = 0.3f;

    private Text _text = null!;
    private Tween? _message;

    public void Show(string message, float holdSeconds)
    {
        Tween.KillAll(this);
        _text.Value = message;
        Object.Width = MathF.Min(_text.PreferredWidth + 2 * Tokens.Space.L + 2, Stage.DesignWidth - 2 * Tokens.Space.SafeMargin);
        Object.Alpha = 0;
        _message = Tween.Sequence().Append(Object.FadeTo(1, FadeSeconds)).AppendInterval(holdSeconds).Append(Object.FadeTo(0, FadeSeconds))
            .WithTarget(this).BoundTo(WhileEnabled);
    }

    protected override void Build()
    {
        Object.Height = Tokens.Size.ChipHeight;
        Object.Add<Painted>().Painting = Face.Card(Tokens.Radius.Chip);
        _text = Object.AddLabel("Message", null, Tokens.Type.BodyStrong).Stretch(Tokens.Space.L, 0, Tokens.Space.L);
    }

    protected override void OnEnabled() => Object.Alpha = 0;

    // It lies in the place of the word bubble, so it goes as soon as the player begins the next word.
    protected override void Update()
    {
        if (drawer.CurrentIndexes.Count == 0 || _message is not { IsActive: true })
            return;

        _message.Kill();
        Object.FadeTo(0, 0.1f).WithTarget(this).BoundTo(WhileEnabled);
    }
}
