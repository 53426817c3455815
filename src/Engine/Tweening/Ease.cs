/*
 * Maps a tween's progress to the share of its way covered, with At holding both ends fixed
 * whatever the curve gives there. Several curves are built from another: Reversed makes an
 * ease-out of an ease-in, and BothWays joins the two halves. Static properties are initialised in
 * the order they are written, so a base curve must stand above those derived from it.
 */
namespace Quorvanta.Engine.Tweening;

/// <summary>How a tween's progress, 0 to 1, becomes its value's.</summary>
public sealed class Ease(Func<float, float> curve)
{
    private const float UsualOvershoot = 1.70158f;

    public static Ease Linear { get; } = new(t => t);
    public static Ease InQuad { get; } = new(t => t * t);
    public static Ease OutQuad { get; } = InQuad.Reversed();
    public static Ease InOutQuad { get; } = InQuad.BothWays();
    public static Ease InCubic { get; } = new(t => t * t * t);
    public static Ease OutCubic { get; } = InCubic.Reversed();
    public static Ease InQuart { get; } = new(t => t * t * t * t);
    public static Ease OutQuart { get; } = InQuart.Reversed();
    public static Ease InSine { get; } = new(t => 1 - MathF.Cos(t * MathF.PI / 2));
    public static Ease OutSine { get; } = InSine.Reversed();
    public static Ease InOutSine { get; } = InSine.BothWays();
    public static Ease InExpo { get; } = new(t => MathF.Pow(2, 10 * (t - 1)));
    public static Ease OutExpo { get; } = InExpo.Reversed();
    public static Ease OutBounce { get; } = new(Bounce);
    public static Ease InBack { get; } = InBackBy(UsualOvershoot);
    public static Ease OutBack { get; } = InBack.Reversed();
    public static Ease InOutBack { get; } = InBackBy(UsualOvershoot * 1.525f).BothWays();

    /// <summary>
    /// Dips below 0 before it rises: with an overshoot of 1.70158 it is negative until t = 1.70158
    /// / 2.70158, about 0.63, and lowest near -0.1.
    /// </summary>
    public static Ease InBackBy(float overshoot) => new(t => t * t * ((overshoot + 1) * t - overshoot));

    public static Ease OutBackBy(float overshoot) => InBackBy(overshoot).Reversed();

    /// <param name="period">One swing, as a share of the tween's duration.</param>
    public static Ease OutElasticBy(float amplitude, float period)
    {
        // Below 1 the arcsine would have no result. The shift then lets the curve start at 0:
        // amplitude * sin(-asin(1 / amplitude)) + 1 = 0.
        amplitude = MathF.Max(1, amplitude);
        float shift = period / MathF.Tau * MathF.Asin(1 / amplitude);
        return new Ease(t => amplitude * MathF.Pow(2, -10 * t) * MathF.Sin((t - shift) * MathF.Tau / period) + 1);
    }

    /// <summary>Exactly 0 at the start and 1 at the end, so that motion comes to rest where it should.</summary>
    public float At(float progress) => progress <= 0 ? 0 : progress >= 1 ? 1 : curve(progress);

    private static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => Arc(t, 0, 0),
        < 2 / 2.75f => Arc(t, 1.5f, 0.75f),
        < 2.5f / 2.75f => Arc(t, 2.25f, 0.9375f),
        _ => Arc(t, 2.625f, 0.984375f),
    };

    /// <summary>
    /// As 7.5625 is 2.75 squared, neighbouring arcs meet at 1: at t = 1 / 2.75 the first gives 1
    /// and the second 0.25 + 0.75.
    /// </summary>
    private static float Arc(float t, float middle, float floor) => 7.5625f * (t - middle / 2.75f) * (t - middle / 2.75f) + floor;

    private Ease Reversed() => new(t => 1 - At(1 - t));

    /// <summary>
    /// With InQuad, 0.25 gives At(0.5) / 2 = 0.125, and 0.75 gives 1 - 0.125 = 0.875.
    /// </summary>
    private Ease BothWays() => new(t => t < 0.5f ? At(2 * t) / 2 : 1 - At(2 - 2 * t) / 2);
}
