namespace Quorvanta.Shell.Look;

/// <summary>
/// Makes whatever is put into <see cref="Body"/> answer like a button: it swells under the pointer, sinks when pressed and wears
/// the gold ring when the keyboard reaches it. Only the body moves, so the object itself is free for layouts and animations.
/// </summary>
public abstract class Pressable<TControl> : Component where TControl : Control, new()
{
    private const float HoverScale = 1.025f;

    private Painted? _focusRing;
    private (float Scale, float Drop) _pose = (1, 0);

    public SceneObject Body { get; private set; } = null!;

    protected TControl Control { get; private set; } = null!;

    protected abstract Outline Outline { get; }

    /// <summary>How far the body goes down when pressed.</summary>
    protected virtual float Drop => 0;

    protected virtual bool Swells => true;

    protected override void Build()
    {
        Control = Object.Add<TControl>();
        Body = Object.AddChild("Body").Stretch();
        Control.StateChanged += OnStateChanged;
    }

    protected virtual void OnStateChanged()
    {
        if (Control.IsFocused)
        {
            _focusRing ??= Body.AddPainted("Focus", new Ring(Outline)).Stretch(bottom: Outline.IsScalloped ? 0 : -Drop);
            _focusRing.Object.SiblingIndex = 0;
        }
        _focusRing?.Object.SetActive(Control.IsFocused);

        (float Scale, float Drop) pose = !Control.CanBeUsed || !Swells ? (1, 0)
            : Control.IsPressed ? (Tokens.Motion.PressScale, Drop)
            : (Control.IsHovered ? HoverScale : 1, 0);
        if (pose == _pose)
            return;

        _pose = pose;
        Timing timing = Control.IsPressed ? Tokens.Motion.Press : Tokens.Motion.Release;
        Body.KillTweens();
        Body.ScaleTo(pose.Scale, timing.Seconds, timing.Ease).Unscaled();
        Body.MoveYTo(pose.Drop, timing.Seconds, timing.Ease).Unscaled();
    }
}
