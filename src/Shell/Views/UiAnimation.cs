namespace Quorvanta.Shell;

/// <summary>
/// Plays a view in and out. On the view's own object it plays the animations of all active objects below it together, and ends
/// with the slowest; where there are none, it fades the whole view. A newer transition replaces an older one, which never calls back.
/// </summary>
public class UiAnimation : Component
{
    private const float DefaultFadeSeconds = 0.2f;

    private Tween? _running;

    /// <summary>False makes a view without animated items appear and vanish within the call.</summary>
    public bool UseDefaultFade { get; set; } = true;

    public void Show(Action? onFinished) => Play(show: true, onFinished);

    public void Hide(Action? onFinished) => Play(show: false, onFinished);

    /// <summary>Stops the transition and puts everything where it stands in a shown view.</summary>
    public void Settle()
    {
        _running?.Kill();
        foreach (UiAnimation animation in Object.FindInChildren<UiAnimation>(includeInactive: true))
            animation.Rest();
    }

    /// <summary>This object's own motion. To show, it first takes its starting pose; to hide, it sets out from where it is.</summary>
    protected virtual Tween? CreateTransition(bool show)
    {
        if (!UseDefaultFade)
            return null;
        if (show)
            Object.Alpha = 0;
        return Object.FadeTo(show ? 1 : 0, DefaultFadeSeconds, show ? Ease.OutQuad : Ease.InQuad);
    }

    protected virtual void Rest() => Object.Alpha = 1;

    private void Play(bool show, Action? onFinished)
    {
        _running?.Kill();
        UiAnimation[] items = [.. Object.FindInChildren<UiAnimation>().Where(item => item.Object != Object)];
        Tween[] transitions = [.. (items.Length > 0 ? items : [this]).Select(item => item.CreateTransition(show)).OfType<Tween>()];
        if (transitions.Length == 0)
        {
            onFinished?.Invoke();
            return;
        }

        Sequence together = Tween.Sequence();
        foreach (Tween transition in transitions)
            together.Join(transition);
        _running = together.BoundTo(WhileEnabled).OnComplete(() => onFinished?.Invoke());
    }
}
