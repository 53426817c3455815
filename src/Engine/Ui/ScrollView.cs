namespace Quorvanta.Engine.Ui;

/// <summary>A window onto a taller <see cref="Content"/>: dragged, flung or turned with the wheel, and elastic at both ends.</summary>
public sealed class ScrollView : Component, IDragTarget
{
    private const float UnitsPerNotch = 220;
    private const float SpeedKeptPerSecond = 0.1f;
    private const float RestingSpeed = 12;
    private const float StretchBeyondEnds = 0.35f;
    private const float EasingPerSecond = 16;

    private float _grip;
    private float _speed;
    private float? _wheelGoal;
    private float _lastOffset;

    /// <summary>The offset has changed; at most once a frame, with the normalised position.</summary>
    public event Action<float>? Scrolled;

    /// <summary>As wide as the view and hung from its top. Give it its height, or a layout that fits it.</summary>
    public SceneObject Content { get; private set; } = null!;

    /// <summary>Canvas units of the content that lie above the view's top edge.</summary>
    public float Offset
    {
        get => -Content.Position.Y;
        set => Content.Position = Content.Position with { Y = -value };
    }

    /// <summary>The player holds it.</summary>
    public bool IsDragged { get; private set; }

    public float MaxOffset => MathF.Max(0, Content.Height - Object.Height);

    /// <summary>0 at the top, 1 at the bottom. Setting it stops all motion.</summary>
    public float NormalizedPosition
    {
        get => MaxOffset > 0 ? Math.Clamp(Offset / MaxOffset, 0, 1) : 0;
        set
        {
            Stop();
            Offset = Math.Clamp(value, 0, 1) * MaxOffset;
        }
    }

    private float Overshoot => Offset - Math.Clamp(Offset, 0, MaxOffset);

    public void Stop()
    {
        Tween.KillAll(this);
        (_speed, _wheelGoal) = (0, null);
    }

    /// <summary>Killed when the player takes hold of the view.</summary>
    public Tween ScrollTo(float normalizedPosition, float seconds, Ease? ease = null)
    {
        Stop();
        return Tween.Float(() => NormalizedPosition, normalizedPosition, seconds, position => Offset = position * MaxOffset, ease)
            .WithTarget(this);
    }

    bool IDragTarget.OnDragStarted(Vector2 from, Vector2 to)
    {
        if (MaxOffset == 0)
            return false;
        Stop();
        _grip = Offset + Object.ToLocal(to).Y;
        return IsDragged = true;
    }

    void IDragTarget.OnDragged(Vector2 point)
    {
        Offset = _grip - Object.ToLocal(point).Y;
        Offset -= Overshoot * (1 - StretchBeyondEnds);
    }

    void IDragTarget.OnDragEnded() => IsDragged = false;

    void IDragTarget.OnWheel(float notches)
    {
        float goal = (_wheelGoal ?? Offset) - notches * UnitsPerNotch;
        Stop();
        _wheelGoal = Math.Clamp(goal, 0, MaxOffset);
    }

    protected override void Build()
    {
        Object.ClipsChildren = true;
        Content = Object.AddChild("Content").Pivoted(Anchor.Top).At(Anchor.Top).StretchWidth();
    }

    protected override void LateUpdate()
    {
        float seconds = MathF.Min(Object.App.Time.UnscaledDelta, 0.05f);
        float easing = 1 - MathF.Exp(-EasingPerSecond * seconds);
        if (IsDragged)
            _speed = seconds > 0 ? float.Lerp(_speed, (Offset - _lastOffset) / seconds, easing) : _speed;
        else
            Coast(seconds, easing);

        if (Offset == _lastOffset)
            return;
        _lastOffset = Offset;
        Object.App.KeepAwake();
        Scrolled?.Invoke(NormalizedPosition);
    }

    protected override void OnDisabled() => Stop();

    private void Coast(float seconds, float easing)
    {
        _speed *= Overshoot == 0 ? MathF.Pow(SpeedKeptPerSecond, seconds) : 1 - easing;
        if (MathF.Abs(_speed) < RestingSpeed)
            _speed = 0;
        Offset += _speed * seconds;

        float goal = Math.Clamp(_wheelGoal ?? Offset, 0, MaxOffset);
        Offset = MathF.Abs(goal - Offset) < 0.5f ? goal : float.Lerp(Offset, goal, easing);
        if (Offset == goal)
            _wheelGoal = null;
    }
}
