/*
 * Holds the tweens, which add themselves when constructed, and moves them on once per call of
 * Advance. Ended and nested ones stay listed until the sweep at its end, so the other methods must
 * expect them. Callbacks may add tweens at any time, which is why the loops that run them use an
 * index or a copy.
 */
namespace Quorvanta.Engine.Tweening;

internal sealed class TweenRunner
{
    private readonly List<Tween> _tweens = [];

    public bool HasTweens => _tweens.Count > 0;
    public bool HasFiniteTweens => _tweens.Exists(static tween => !tween.IsEndless);

    public void Add(Tween tween) => _tweens.Add(tween);

    public void Advance(App app)
    {
        // The count is fixed first: tweens added by callbacks wait for the next call. Nothing is
        // removed inside the loop, so the indices stay valid.
        for (int i = 0, count = _tweens.Count; i < count; i++)
        {
            Tween tween = _tweens[i];

            // The time that this frame accounts for passed before a tween made in it existed.
            if (tween.IsNested || tween.HasEnded || tween.BeganInFrame == app.Time.Frame)
                continue;
            try
            {
                tween.Advance(app.Time);
            }
            catch (Exception e)
            {
                app.ReportFailure(e);
                // Ends the failed tween, so that it does not fail again each frame, and the others
                // still advance.
                tween.Kill();
            }
        }

        _tweens.RemoveAll(static tween => tween.IsNested || tween.HasEnded);
    }

    /// <summary>
    /// A tween still waiting out its delay counts as running.
    /// </summary>
    public bool IsRunning(object targetOrId)
    {
        foreach (Tween tween in _tweens)
        {
            if (tween.IsActive && Matches(tween, targetOrId))
                return true;
        }

        return false;
    }

    public void Kill(object targetOrId, bool complete)
    {
        for (int i = 0, count = _tweens.Count; i < count; i++)
        {
            if (!Matches(_tweens[i], targetOrId))
                continue;
            if (complete)
                _tweens[i].Complete();
            else
                _tweens[i].Kill();
        }
    }

    public void KillAll()
    {
        foreach (Tween tween in _tweens.ToArray())
            Guard.RunWith(tween, static ending => ending.Kill());
        _tweens.Clear();
    }

    private static bool Matches(Tween tween, object targetOrId) =>
        !tween.IsNested && (targetOrId.Equals(tween.Target) || targetOrId.Equals(tween.Id));
}
