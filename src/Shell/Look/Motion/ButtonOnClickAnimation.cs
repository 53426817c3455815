/*
 * Answers a click by shrinking the object to 1 - PunchSize and springing it back to 1: with the
 * defaults, to 0.85 in 0.075 s, then back in 0.175 s.
 */
namespace Quorvanta.Shell.Look;

/// <summary>A short squash and spring on every click. Add it after the button.</summary>
public sealed class ButtonOnClickAnimation : Component
{
    public float PunchSize { get; init; } = 0.15f;

    public float Duration { get; init; } = 0.25f;

    protected override void OnCreated() => Object.Get<Button>().Clicked += Play;

    protected override void OnDisabled()
    {
        Object.KillTweens();
        Object.Scale = Vector2.One;
    }

    private void Play()
    {
        if (!IsActiveAndEnabled)
            return;

        // A quick second click ends the first spring, so two sequences do not drive the scale
        // together.
        Object.KillTweens();
        Tween.Sequence()
            .Append(Object.ScaleTo(1 - PunchSize, Duration * 0.3f, Ease.OutQuad))
            .Append(Object.ScaleTo(1, Duration * 0.7f, Ease.OutBack))
            .WithTarget(Object);
    }
}
