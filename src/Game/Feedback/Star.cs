/*
 * Draws one star as a full picture faded in or out over an empty one, with a bounce and sparkles.
 * Initialize sets the state without animation, while Change animates towards it. Tweens carry this
 * star as their id, so that Settle can stop them before a new state is applied.
 */
namespace Quorvanta.Game.Feedback;

/// <summary>One star of the rating.</summary>
internal sealed class Star : Component
{
    public const float Size = 144;

    private const float HintScale = 1.1f;
    private const float SelectScale = 1.16f;
    private const float AnimationDuration = 0.18f;
    private const float FadeSeconds = 0.2f;

    private SceneObject _shape = null!;
    private SceneObject _onStar = null!;
    private Particles _punch = null!;
    private bool _isOn;

    public void Initialize(bool isOn)
    {
        Settle();
        (_isOn, _onStar.Alpha) = (isOn, isOn ? 1 : 0);
    }

    public void PlayHint(float delaySeconds) => Bounce(HintScale, Ease.OutQuad).Delayed(delaySeconds);

    /// <summary>A lit star bounces; one that lights up now sparkles, too.</summary>
    public void Change(bool isOn)
    {
        Settle();
        _onStar.FadeTo(isOn ? 1 : 0, FadeSeconds).WithId(this).BoundTo(WhileEnabled);
        if (isOn)
            Bounce(SelectScale, Ease.OutBack);
        // _isOn still holds the former state here. Going from 3 to 5 stars makes all five bounce,
        // but only the fourth and fifth sparkle.
        if (isOn && !_isOn)
            _punch.Play();
        _isOn = isOn;
    }

    protected override void Build()
    {
        _shape = Object.AddPicture("star-empty", Size).Object;
        _onStar = _shape.AddPicture("star-full", Size).Object;
        _punch = Object.AddChild("Punch").Add(new Particles(Sparks.Twinkle));
    }

    /// <summary>
    /// A bounce stopped halfway would leave the star enlarged, so the scale is put back as well.
    /// </summary>
    private void Settle()
    {
        Tween.KillAll(this);
        _shape.Scale = Vector2.One;
    }

    private Tween Bounce(float scale, Ease ease) => Tween.Sequence()
        .Append(_shape.ScaleTo(scale, AnimationDuration, ease))
        .Append(_shape.ScaleTo(1, AnimationDuration, Ease.InOutSine))
        .WithId(this).BoundTo(WhileEnabled);
}
