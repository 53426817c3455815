/*
 * Moves a value from what get returns in Begin to what endFor derives from that start, handing
 * each eased blend to set.
 */
namespace Quorvanta.Engine.Tweening;

internal sealed class ValueTween<T>(
    Func<T> get, Func<T, T> endFor, Action<T> set, Func<T, T, float, T> blend, float seconds, Ease? ease) : Tween
    where T : struct
{
    private readonly Ease _ease = ease ?? Ease.OutQuad;
    private T _from;
    private T _to;

    private protected override float CycleSeconds => MathF.Max(0, seconds);

    private protected override void Begin()
    {
        _from = get();
        _to = endFor(_from);
    }

    /// <summary>
    /// Zero or negative seconds ease at 1, so nothing is divided by zero.
    /// </summary>
    private protected override void Apply(float secondsIntoCycle) =>
        set(blend(_from, _to, _ease.At(seconds > 0 ? secondsIntoCycle / seconds : 1)));
}
