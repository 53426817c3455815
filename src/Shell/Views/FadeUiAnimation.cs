namespace Quorvanta.Shell;

/// <summary>Fades its object with the view. As it stands it is the motion of a panel's scrim.</summary>
public sealed class FadeUiAnimation : UiAnimation
{
    public float Duration { get; init; } = Tokens.Motion.Scrim.Seconds;

    public float DelayToShow { get; init; }

    public Ease Ease { get; init; } = Tokens.Motion.Scrim.Ease;

    protected override Tween CreateTransition(bool show)
    {
        if (!show)
            return Object.FadeTo(0, Duration, Ease);
        Object.Alpha = 0;
        return Object.FadeTo(1, Duration, Ease).Delayed(DelayToShow);
    }
}
