/*
 * Follows the state of the view above it: Showing shrinks and hides the button, Shown plays the
 * intro, and the intro's end starts a looping double beat. Holding the button stops the beat, and
 * letting go schedules its return. Intro and pulse both drive the object's scale, so the state
 * changes kill what runs before they set a new one. Without a UiView among the parents, no state
 * arrives and the intro does not play.
 */
using R3;

namespace Quorvanta.Shell.Look;

/// <summary>
/// A view's prominent button pops in once the view is shown, then beats like a heart until it is touched. Add it after the button.
/// </summary>
public sealed class HeroButtonIntro : Component
{
    private const float FromScale = 0.4f;
    private const float PulseScale = 1.048f;
    private const float DoubleBeatScaleMultiplier = 0.88f;
    private const float DirectionalScaleBias = 0.48f;
    private const float PulseSeconds = 0.18f;
    private const float PulseHoldSeconds = 1.2f;
    private const float PulseIntervalSeconds = 0.4f;
    private const float DoubleBeatGapSeconds = 0.018f;
    private const float ResumePulseSeconds = 0.18f;
    private static readonly Ease Arrival = Ease.OutBackBy(1.8f);

    private Control _button = null!;
    private Vector2 _targetScale;
    private Tween? _intro;
    private Tween? _pulse;
    private Tween? _resume;
    private bool _hasPlayed;
    /// <summary>
    /// False from a press until the resume delay has run out, so an intro that ends in that time
    /// does not start the pulse under the finger.
    /// </summary>
    private bool _canResumePulse = true;
    private (bool IsHeld, bool IsPressed) _pointer;

    public event Action? OnPlayedIntro;

    public float Delay { get; init; } = 0.25f;

    public float Duration { get; init; } = 0.45f;

    public bool FadeIn { get; init; } = true;

    public bool IdlePulse { get; init; } = true;

    protected override void OnCreated()
    {
        _targetScale = Object.RestingScale();
        _button = Object.Get<Control>();
        _button.StateChanged += FollowPointer;
        Object.FindInParents<UiView>()?.OnStateChanged.Subscribe(OnStateChanged).RegisterTo(WhileAlive);
    }

    protected override void OnDisabled()
    {
        _intro?.Kill();
        _resume?.Kill();
        StopPulse();
        Object.Rotation = 0;
        // A fade cut short by disabling would otherwise leave the button partly transparent.
        if (FadeIn)
            Object.Alpha = 1;
        _hasPlayed = false;
        _canResumePulse = true;
    }

    private void OnStateChanged(DisplayableLayoutStateEnum state)
    {
        if (!Enabled)
            return;

        switch (state)
        {
            case DisplayableLayoutStateEnum.Showing:
                _hasPlayed = false;
                // Must come before the shrinking below, because it sets the scale back to full
                // size.
                StopPulse();
                _intro?.Kill();
                Object.Scale = _targetScale * FromScale;
                if (FadeIn)
                    Object.Alpha = 0;
                break;
            // A repeated Shown does not replay the intro; Showing or disabling clears the flag.
            case DisplayableLayoutStateEnum.Shown when !_hasPlayed:
                _hasPlayed = true;
                PlayIntro();
                break;
            case DisplayableLayoutStateEnum.Hiding:
                StopPulse();
                _intro?.Kill();
                break;
        }
    }

    private void PlayIntro()
    {
        _intro?.Kill();
        Sequence intro = Tween.Sequence().Append(Object.ScaleTo(_targetScale, Duration, Arrival));
        if (FadeIn)
            intro.Join(Object.FadeTo(1, Duration * 0.6f, Ease.OutQuad));
        // With the defaults the intro waits 0.25 s and scales for 0.45 s, while the fade is done
        // after 0.27 s of that; the pulse follows at about 0.7 s.
        _intro = intro.Delayed(Delay).WithTarget(this).OnComplete(() =>
        {
            if (IdlePulse && _canResumePulse)
                StartPulse();
            OnPlayedIntro?.Invoke();
        });
    }

    private void StartPulse()
    {
        StopPulse();
        if (!IsActiveAndEnabled)
            return;

        // Height grows more than width: taller is 1 + 0.048 * 0.88, about 1.042, and the bias
        // takes 0.48 of that growth off the width, leaving about 1.022.
        float taller = 1 + (PulseScale - 1) * DoubleBeatScaleMultiplier;
        Vector2 peak = _targetScale * new Vector2(float.Lerp(taller, 1, DirectionalScaleBias), taller);
        // One round lasts about 3.18 s: 1.2 s of rest, two beats of 0.18 s with 0.018 s between
        // them, then 1.6 s of rest.
        _pulse = Tween.Sequence()
            .AppendInterval(PulseHoldSeconds)
            .Append(Beat()).AppendInterval(DoubleBeatGapSeconds).Append(Beat())
            .AppendInterval(PulseIntervalSeconds + PulseHoldSeconds)
            .Looped().WithTarget(this);

        Sequence Beat() => Tween.Sequence()
            .Append(Object.ScaleTo(peak, PulseSeconds * 0.24f, Ease.OutBack))
            .Append(Object.ScaleTo(_targetScale, PulseSeconds * 0.76f, Ease.InOutSine));
    }

    private void StopPulse()
    {
        _pulse?.Kill();
        Object.Scale = _targetScale;
    }

    private void FollowPointer()
    {
        (bool wasHeld, bool wasPressed) = _pointer;
        // Stored even while inactive, so that the next change is compared with the latest state
        // and not an outdated one.
        _pointer = (_button.IsHeld, _button.IsPressed);
        if (!IsActiveAndEnabled)
            return;

        if (_button.IsHeld && !wasHeld)
        {
            _canResumePulse = false;
            _resume?.Kill();
            StopPulse();
        }
        else if (IdlePulse && ((wasHeld && !_button.IsHeld) || (wasPressed && !_button.IsPressed)))
        {
            // The ends of IsHeld and IsPressed can arrive separately; each restarts the wait, so
            // one resume remains pending.
            _resume?.Kill();
            _resume = Tween.After(ResumePulseSeconds, ResumePulse).Unscaled().WithTarget(this);
        }
    }

    private void ResumePulse()
    {
        _canResumePulse = true;
        StartPulse();
    }
}
