namespace Quorvanta.Shell.Look;

/// <summary>Grows and shrinks its object for as long as it is enabled.</summary>
public sealed class ElementPulseScaleAnimation : Component
{
    private Vector2 _restingScale;

    public float ScaleSize { get; init; } = 1.5f;

    public float Duration { get; init; } = 0.5f;

    protected override void OnCreated() => _restingScale = Object.RestingScale();

    protected override void OnEnabled()
    {
        // From rest, not from where the last pulse stopped, or every showing would pulse less than the one before.
        Object.Scale = _restingScale;
        Object.ScaleTo(ScaleSize, Duration, Ease.Linear).Looped(kind: LoopKind.Yoyo).BoundTo(WhileEnabled);
    }
}
