/*
 * Pairs a motion's length in seconds with its ease.
 */
namespace Quorvanta.Shell.Look;

public readonly record struct Timing(float Seconds, Ease Ease);
