/*
 * Loops the object's scale between its resting value and a larger one, after a delay. IsPlaying
 * records that breathing is wanted, while _running holds the current tween, be it the delay or the
 * loop, so killing it cancels either. A press puts the object back at rest, and a release
 * schedules the breath again if IsPlaying is still set.
 */
namespace Quorvanta.Shell.Look;

/// <summary>A slow, endless breath that pauses while the button is pressed. Add it after the button.</summary>
public sealed class ButtonBreathe : Component
{
    private Vector2 _baseScale = Vector2.One;
    private Control? _button;
    private bool _pressed;
    private Tween? _running;

    public float Scale { get; init; } = 1.05f;

    /// <summary>Seconds to breathe in; breathing out takes as long.</summary>
    public float HalfCycle { get; init; } = 0.9f;

    public Ease Ease { get; init; } = Ease.InOutSine;

    public bool PlayOnEnable { get; init; } = true;

    public float StartDelay { get; init; } = 0.4f;

    public float ResumeDelay { get; init; } = 0.35f;

    public bool IgnoreTimeScale { get; init; } = true;

    public bool IsPlaying { get; private set; }

    public void Play()
    {
        IsPlaying = true;
        ScheduleStart(StartDelay);
    }

    public void Stop()
    {
        IsPlaying = false;
        Rest();
    }

    protected override void OnCreated()
    {
        _baseScale = Object.RestingScale();
        _button = Object.Find<Control>();
        _button?.StateChanged += FollowPointer;
    }

    protected override void OnEnabled()
    {
        if (PlayOnEnable)
            Play();
    }

    protected override void OnDisabled()
    {
        Rest();
        _pressed = false;
    }

    private void FollowPointer()
    {
        // Only a change of IsHeld gets through, so another state change does not restart the
        // delay.
        if (!IsActiveAndEnabled || _pressed == _button!.IsHeld)
            return;

        _pressed = _button.IsHeld;
        if (_pressed)
            Rest();
        else if (IsPlaying)
            ScheduleStart(ResumeDelay);
    }

    private void ScheduleStart(float seconds)
    {
        _running?.Kill();
        if (IsActiveAndEnabled)
            _running = Tween.After(seconds, StartBreath).Unscaled(IgnoreTimeScale).WithTarget(this);
    }

    private void StartBreath()
    {
        // Play can schedule this while the button is held; the release then schedules it again.
        if (_pressed)
            return;

        Object.KillTweens();
        Object.Scale = _baseScale;
        // With a base of 1 and the defaults, it grows to 1.05 in 0.9 s and returns in another 0.9
        // s.
        _running = Object.ScaleTo(_baseScale * Scale, HalfCycle, Ease).Looped(kind: LoopKind.Yoyo).Unscaled(IgnoreTimeScale);
    }

    private void Rest()
    {
        _running?.Kill();
        Object.Scale = _baseScale;
    }
}
