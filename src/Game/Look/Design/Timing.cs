/*
 * Carries an animation's length in seconds together with its easing curve.
 */
namespace Quorvanta.Game.Look;

public readonly record struct Timing(float Seconds, Ease Ease);
