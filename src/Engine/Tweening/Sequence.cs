/*
 * Plays nested tweens by turning its own time into theirs. Insert marks each as nested, so the
 * runner leaves it to the sequence, and keeps the items sorted by start. Apply then seeks those
 * touched by the step from the last position to the new one, in reverse order when time runs
 * backwards.
 */
namespace Quorvanta.Engine.Tweening;

/// <summary>Tweens and callbacks on one time line. They live and die with the sequence, whatever their own targets and ids.</summary>
public sealed class Sequence : Tween
{
    private const float BeforeStart = -1;

    private readonly List<(float Start, Tween Tween)> _items = [];
    private float _length;
    private float _lastStart;
    private float _position = BeforeStart;

    internal Sequence()
    {
    }

    private protected override float CycleSeconds => _length;

    public Sequence Append(Tween tween) => Insert(_lastStart = _length, tween);

    /// <summary>Starts together with what was last appended.</summary>
    public Sequence Join(Tween tween) => Insert(_lastStart, tween);

    public Sequence Insert(float atSeconds, Tween tween)
    {
        tween.IsNested = true;
        // Goes behind items with the same start, so these play in the order they were added.
        _items.Insert(_items.FindLastIndex(item => item.Start <= atSeconds) + 1, (atSeconds, tween));
        // The length is taken here, so delay and loops must be set on a tween before it is added.
        _length = MathF.Max(_length, atSeconds + tween.TotalSeconds);
        return this;
    }

    public Sequence AppendInterval(float seconds)
    {
        // A Join after this starts with the pause: at length 2, an interval of 0.5 puts it at 2
        // and the next Append at 2.5.
        _lastStart = _length;
        _length += MathF.Max(0, seconds);
        return this;
    }

    /// <summary>
    /// An empty sequence lasts 0 seconds, so it completes, and calls back, as soon as it is
    /// reached.
    /// </summary>
    public Sequence AppendCallback(Action callback) => Append(new Sequence().OnComplete(callback));

    public Sequence InsertCallback(float atSeconds, Action callback) => Insert(atSeconds, new Sequence().OnComplete(callback));

    private protected override void RewindCycle()
    {
        _position = BeforeStart;
        foreach ((_, Tween tween) in _items)
            tween.Rewind();
    }

    private protected override void KillNested()
    {
        foreach ((_, Tween tween) in _items)
        {
            // Items that are finished or not yet begun get no kill callback.
            if (tween.IsUnderWay)
                tween.Kill();
        }
    }

    private protected override void Apply(float secondsIntoCycle)
    {
        float before = _position;
        _position = secondsIntoCycle;
        bool forwards = secondsIntoCycle >= before;
        (float earlier, float later) = forwards ? (before, secondsIntoCycle) : (secondsIntoCycle, before);
        for (int i = 0; i < _items.Count && !HasEnded; i++)
        {
            (float start, Tween tween) = _items[forwards ? i : _items.Count - 1 - i];
            // Both bounds count, so no item falls between two steps. One ending just at the bound
            // is sought twice, but Seek completes it only once.
            if (start <= later && start + tween.TotalSeconds >= earlier)
                tween.Seek(secondsIntoCycle - start);
        }
    }
}
