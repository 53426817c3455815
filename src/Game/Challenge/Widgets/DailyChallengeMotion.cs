/*
 * Provides short animations for scene objects and two synthesised tick sounds. Several of the
 * motions begin with Rest, so that one started during another begins from normal scale and
 * rotation instead of a half-finished pose. The ticks are computed on first use and then reused by
 * PlayTick.
 */
namespace Quorvanta.Game.Challenge.Widgets;

/// <summary>The motions and the ticks that the challenge's screens share.</summary>
public static class DailyChallengeMotion
{
    private const int SampleRate = 44100;

    /// <summary>
    /// Lazy puts off computing the samples until the first tick is played; later ticks share the
    /// clip.
    /// </summary>
    private static readonly Lazy<AudioClip> Tick = new(() => CreateTick("DC_Tick", hertz: 950, seconds: 0.05, volume: 0.35));
    private static readonly Lazy<AudioClip> UrgentTick = new(() => CreateTick("DC_UrgentTick", hertz: 1400, seconds: 0.07, volume: 0.55));

    /// <summary>Ends what moves the object, and leaves it upright at its own size.</summary>
    public static SceneObject Rest(SceneObject target)
    {
        // The tweens must end first, or they would go on changing the values set next.
        target.KillTweens();
        (target.Scale, target.Rotation) = (Vector2.One, 0);
        return target;
    }

    /// <summary>
    /// Moves less vertically than sideways: a strength of 12 gives 12 by 4.8. It does not call
    /// Rest, so other motions on the object keep running.
    /// </summary>
    public static Tween Shake(SceneObject target, float strength, float seconds) =>
        target.ShakePosition(new Vector2(strength, 0.4f * strength), seconds, vibrato: 18);

    public static Tween PopIn(SceneObject target, float delaySeconds, float seconds, float overshoot = 1.6f)
    {
        // The scale is set at once and not after the delay, so the object stays invisible until
        // its turn comes.
        Rest(target).Scale = Vector2.Zero;
        return target.ScaleTo(1, seconds, Ease.OutBackBy(overshoot)).Delayed(delaySeconds);
    }

    /// <summary>
    /// Rest comes first because repeated punches would otherwise take a swollen scale as their
    /// starting point.
    /// </summary>
    public static Tween Punch(SceneObject target, float strength, float seconds, int vibrato = 6, float elasticity = 0.5f) =>
        Rest(target).PunchScale(strength, seconds, vibrato, elasticity);

    /// <summary>Shows a mark as if it were stamped on.</summary>
    public static void Stamp(SceneObject mark)
    {
        Rest(mark).SetActive(true);
        (mark.Scale, mark.Rotation, mark.Alpha) = (Vector2.Zero, 12, 0);
        Tween.Sequence()
            .Append(mark.ScaleTo(1.18f, 0.18f)).Join(mark.RotateTo(0, 0.26f, Ease.OutBackBy(2))).Join(mark.FadeTo(1, 0.12f))
            .Append(mark.ScaleTo(1, 0.12f, Ease.InOutSine)).WithTarget(mark);
    }

    /// <summary>Lets a ring grow and fade, and hides it again.</summary>
    public static void Ripple(SceneObject ring, float fromScale, float toScale, float alpha, float seconds)
    {
        // Ends an earlier ripple, whose completion would otherwise hide the ring in the middle of
        // this one.
        ring.KillTweens();
        ring.SetActive(true);
        (ring.Scale, ring.Alpha) = (new Vector2(fromScale), alpha);
        ring.ScaleTo(toScale, seconds, Ease.OutCubic);
        ring.FadeTo(0, seconds, Ease.InQuad).OnComplete(() => ring.SetActive(false));
    }

    public static void PlayTick(AudioSource source, bool urgent)
    {
        // Checked before Value is read, so with the sound off no clip is created.
        if (Prefs.IsSoundOn)
            source.PlayOneShot((urgent ? UrgentTick : Tick).Value);
    }

    private static AudioClip CreateTick(string name, double hertz, double seconds, double volume)
    {
        // One time for each sample: 0.05 s at 44100 a second gives 2205 samples, and 0.07 s gives
        // 3087.
        IEnumerable<double> times = Enumerable.Range(0, (int)Math.Round(seconds * SampleRate)).Select(i => (double)i / SampleRate);
        // A sine wave under exponential decay. After 0.05 s the factor is e^-3.5, about 0.03, so
        // the tick ends almost silent and not with an audible cut.
        return new(name, [.. times.Select(t => (float)(Math.Sin(Math.Tau * hertz * t) * Math.Exp(-70 * t) * volume))], 1, SampleRate);
    }
}
