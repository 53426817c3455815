/*
 * Shows progress through a level as a filling bar and lights a star as the fill reaches each
 * threshold. SetupStars has to place the stars before a play; SetProcessBar then starts a tween
 * whose steps go through Show, which moves the bar and lights stars. Stars therefore light with
 * the visible fill, not at the moment progress is reported. A full bar ends in Slam and ignores
 * further progress until the next SetupStars.
 */
using Quorvanta.Game.Challenge.Widgets;

namespace Quorvanta.Game.Challenge.Timed;

/// <summary>
/// How much of the level is found, with a star at each threshold. The bar only moves forwards, and awards nothing itself.
/// </summary>
public sealed class DailyChallengeProcessBar : Component
{
    private const float StepSeconds = 0.45f;
    private const float SlamSeconds = 0.22f;

    private static readonly ParticleStyle Trail = Sparks.Twinkle with
    {
        Burst = 0,
        PerSecond = 50,
        Radius = new Spread(5, 10),
        Speed = new Spread(40, 160),
    };

    private readonly List<ChallengeStar> _stars = [];
    private ProgressBar _bar = null!;
    private SceneObject _flash = null!;
    private Shine _shine = null!;
    private Particles _trail = null!;
    private Particles _sparkle = null!;
    private Particles _completeBurst = null!;
    /// <summary>
    /// Shares from 0 to 1. They need to be in rising order, because Show stops at the first one not
    /// yet reached.
    /// </summary>
    private float[] _thresholds = [];
    /// <summary>
    /// Both the number of lit stars and the index of the next one to light.
    /// </summary>
    private int _litStars;
    private bool _completed;

    /// <summary>Empties the bar for a new play.</summary>
    public void SetupStars(IEnumerable<double> thresholds)
    {
        // Stops a fill left from the last play before the values are reset, or it would go on
        // writing to the emptied bar.
        Tween.KillAll(this);
        DailyChallengeMotion.Rest(_bar.Object);
        _trail.Stop();
        (_bar.Value, _flash.Alpha, _litStars, _completed) = (0, 0, 0, false);
        // Takes no more thresholds than there are stars and clamps each one, so 1.2 becomes 1.
        // Stars left without a threshold are hidden below.
        _thresholds = [.. thresholds.Take(_stars.Count).Select(share => (float)Math.Clamp(share, 0, 1))];
        foreach ((int index, ChallengeStar star) in _stars.Index())
        {
            star.Show(isOn: false);
            star.Object.AtShare(_thresholds.ElementAtOrDefault(index), -2).SetActive(index < _thresholds.Length);
        }
    }

    public void SetProcessBar(float process)
    {
        if (_completed || process <= _bar.Value)
            return;

        // The new fill starts from the value now shown, so replacing a running one causes no jump.
        Tween.KillAll(this);
        _trail.Play();
        // The small tolerance absorbs rounding: a progress of 0.9995 counts as complete, and the
        // bar is filled to exactly 1.
        _completed = process >= 0.999f;
        if (_completed)
        {
            FillTo(1, SlamSeconds, Ease.InQuad).OnComplete(Slam);
            return;
        }

        // Remembered so that the tip sparkles only if this step lit no star, as a star brings its
        // own sparkle.
        int litBefore = _litStars;
        FillTo(process, StepSeconds, Ease.OutCubic).OnComplete(() =>
        {
            if (_litStars == litBefore)
                Sparkle(_bar.Tip);
        });
        SceneObject filled = DailyChallengeMotion.Rest(_bar.Filled);
        Tween.Sequence().Append(filled.ScaleTo(new Vector2(1, 1.35f), 0.1f)).Append(filled.ScaleTo(1, 0.2f, Ease.OutBack))
            .WithTarget(filled);
        _shine.Play();
    }

    protected override void Build()
    {
        Object.Add<Painted>().Painting = Face.Card(Object.Height / 2);
        // At the width of 860 that DailyChallengeController gives, the bar is 796 wide.
        _bar = Object.AddProgressBar("Bar", Object.Width - 64, ButtonLook.Primary);
        _shine = _bar.AddShine();
        _flash = _bar.Filled.AddChild("Flash").Stretch().Add(new Fill { Color = Tokens.Color.White }).Object;

        SceneObject rail = Object.AddChild("Stars").Sized(_bar.Object.Width - _bar.Object.Height, 0);
        for (int i = 0; i < MonthlyChallengeStars.PerDay; i++)
            _stars.Add(rail.AddChild("Star").Sized(84).Add<ChallengeStar>());
        _trail = _bar.Tip.AddChild("Trail").Add(new Particles(Trail));
        _sparkle = Object.AddChild("Sparkle").Add(new Particles(Sparks.Twinkle));
        _completeBurst = _bar.Tip.AddChild("Burst").Add(new Particles(Sparks.Twinkle with { Burst = 34 }));
    }

    /// <summary>
    /// Having this component as its target is what lets Tween.KillAll(this) find the fill.
    /// </summary>
    private Tween FillTo(float value, float seconds, Ease ease) =>
        Tween.Float(_bar.Value, value, seconds, Show, ease).WithTarget(this).BoundTo(WhileEnabled).OnComplete(_trail.Stop);

    private void Show(float value)
    {
        _bar.Value = value;
        // A loop, since one step can pass several thresholds: with 0.3, 0.6 and 1, a jump from 0.2
        // to 0.7 lights two stars. The rising index lights each star once per play.
        while (_litStars < _thresholds.Length && _thresholds[_litStars] <= value + MonthlyChallengeStars.Margin)
            LightStar(_stars[_litStars++]);
    }

    private void LightStar(ChallengeStar star)
    {
        star.Show(isOn: true);
        SceneObject body = star.Body;
        (body.Scale, body.Rotation) = (new Vector2(0.6f), -72);
        // The star swells for 0.16 seconds, then settles to its normal size by 0.46, while its
        // turn ends at 0.42.
        Tween.Sequence().Append(body.ScaleTo(1.45f, 0.16f)).Join(body.RotateTo(0, 0.42f, Ease.OutBackBy(1.6f)))
            .Insert(0.16f, body.ScaleTo(1, 0.3f, Ease.OutBackBy(2.5f))).WithTarget(body);
        star.Ring(endScale: 2.6f);
        Sparkle(star.Object);
        Sound.Instance.Play(Sound.Others.Extra);
        HapticController.CoinSparkle();
    }

    private void Slam()
    {
        SceneObject bar = _bar.Object;
        Tween.Sequence().Append(bar.ScaleTo(new Vector2(1.04f, 1.6f), 0.08f)).Append(bar.ScaleTo(1, 0.5f, Ease.OutElasticBy(1.1f, 0.3f)))
            .WithTarget(bar);
        _flash.Alpha = 1;
        _flash.FadeTo(0, 0.45f);
        _shine.Play();
        _completeBurst.Play();
        Sparkle(_bar.Tip);
        HapticController.LevelComplete();
    }

    /// <summary>
    /// One emitter serves both the stars and the tip, so the target's centre is converted to the
    /// emitter's own space.
    /// </summary>
    private void Sparkle(SceneObject at) => _sparkle.Emit(Sparks.Twinkle.Burst, _sparkle.Object.ToLocal(at.WorldCentre));
}
