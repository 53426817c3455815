/*
 * Queues pointer, wheel, key and text events, and Dispatch drains them in order once targets that
 * are gone have been dropped. Pointer events share one press state: Press fills it, Move may turn
 * it into a drag, and Release or CancelPress empties it. Keys go to the focused target first and
 * then, front to back, to the reachable key targets. Each event runs under Guard, so a handler
 * that throws loses that event and not the ones queued behind it.
 */
namespace Quorvanta.Engine.Input;

/// <summary>Takes the host's events as they come, in pixels, and hands them to the scene at the start of the next frame.</summary>
public sealed class PlayerInput
{
    /// <summary>Canvas units that a press may wander and still be a tap.</summary>
    private const float DragThreshold = 20;

    /// <summary>Canvas units that the two halves of a double click may lie apart.</summary>
    private const float DoubleClickReach = 48;

    private readonly App _app;
    private readonly HitTest _hits;
    private readonly Queue<InputEvent> _events = new();
    /// <summary>
    /// Set even when the object takes no press itself, so that a drag can still start on a parent.
    /// During a drag it is the drag target's object, which keeps the reachability check on the
    /// right one.
    /// </summary>
    private SceneObject? _pressedObject;
    private IPointerTarget? _pressed;
    private IDragTarget? _dragged;
    private Vector2 _pressedAt;
    private bool _mayStartDrag;
    private (Vector2 Pixel, double At)? _lastClick;
    /// <summary>
    /// Until starts at 0, and real time is not below that, so no spot is deaf at first.
    /// </summary>
    private (Vector2 Pixel, double Until) _deafSpot;

    internal PlayerInput(App app)
    {
        _app = app;
        _hits = new HitTest(app.Stage);
    }

    private enum Kind { Down, Move, Up, Cancel, Wheel, Key, Text }

    /// <summary>The latest sample, in world space.</summary>
    public Vector2 Pointer { get; private set; }

    public bool IsPointerDown { get; private set; }

    /// <summary>The control under a pointer that is not pressed.</summary>
    public IPointerTarget? Hovered { get; private set; }

    public IFocusTarget? Focus
    {
        get;
        // The field changes before either side is told, so a handler that reads Focus already sees
        // the new target.
        set
        {
            if (field == value)
                return;
            IFocusTarget? before = field;
            field = value;
            before?.OnFocusChanged(false);
            value?.OnFocusChanged(true);
        }
    }

    public void PointerDown(Vector2 pixel) => _events.Enqueue(new InputEvent(Kind.Down, pixel));

    public void PointerMove(Vector2 pixel) => _events.Enqueue(new InputEvent(Kind.Move, pixel));

    public void PointerUp(Vector2 pixel) => _events.Enqueue(new InputEvent(Kind.Up, pixel));

    /// <summary>Ends the press under way without a release. A finger still down is not heard until it is lifted.</summary>
    public void CancelPointer() => _events.Enqueue(new InputEvent(Kind.Cancel));

    public void Wheel(Vector2 pixel, float notches) => _events.Enqueue(new InputEvent(Kind.Wheel, pixel, notches));

    public void KeyDown(KeyPress press) => _events.Enqueue(new InputEvent(Kind.Key, Key: press));

    public void TypeText(string text) => _events.Enqueue(new InputEvent(Kind.Text, Text: text));

    /// <summary>The object that a press at a point of the world would land on.</summary>
    public SceneObject? ObjectAt(Vector2 world) => IsInDeafSpot(world) ? null : _hits.At(world);

    /// <summary>
    /// For whoever changes what lies under the pointer: for so long after the latest click, a press in its place reaches nothing.
    /// Presses elsewhere count at once.
    /// </summary>
    public void IgnoreRepeatedClick(float seconds)
    {
        // Counted from the click, not from this call: a click at 12.0 with 0.5 seconds is deaf
        // until 12.5.
        if (_lastClick is { } click)
            _deafSpot = (click.Pixel, click.At + seconds);
    }

    /// <summary>Answers whether the player is doing anything.</summary>
    internal bool Dispatch()
    {
        // Must come before the queue, or a queued move or release could go to a target that was
        // disabled or covered since the last frame.
        Guard.RunWith(this, static input => input.DropUnreachableTargets());

        bool any = _events.Count > 0;
        while (_events.TryDequeue(out InputEvent next))
            Guard.RunWith((input: this, next), static job => job.input.Handle(job.next));
        // Hover stays as it was during a press, and without events it is not looked up again, even
        // if the scene moves under a still pointer.
        if (any && !IsPointerDown)
            Guard.RunWith(this, static input => input.Hover(HitTest.Running<IPointerTarget>(input._hits.At(input.Pointer))));
        return any || IsPointerDown;
    }

    private static bool IsGone(object? target) => target is Component { IsActiveAndEnabled: false };

    // In pixels: the next screen may be laid out at another scale.
    private bool IsInDeafSpot(Vector2 world) => _app.Time.RealNow < _deafSpot.Until
        && Vector2.Distance(_app.Stage.ToPixels(world), _deafSpot.Pixel) <= DoubleClickReach * _app.Stage.PixelScale;

    private void DropUnreachableTargets()
    {
        if (_pressedObject is not null && (IsGone(_pressed) || IsGone(_dragged) || !_hits.CanReach(_pressedObject)))
            CancelPress();
        if (IsGone(Hovered))
            Hover(null);
        if (IsGone(Focus))
            Focus = null;
    }

    private void Handle(InputEvent input)
    {
        // The other kinds carry no position; their default pixel would throw the pointer into the
        // corner.
        if (input.Kind is Kind.Down or Kind.Move or Kind.Up or Kind.Wheel)
            Pointer = _app.Stage.ToWorld(input.Pixel);

        switch (input.Kind)
        {
            case Kind.Down:
                Press();
                break;
            case Kind.Move:
                Move();
                break;
            case Kind.Up:
                Release();
                break;
            case Kind.Cancel:
                // Cleared here because CancelPress leaves it alone: a drag also calls that while
                // the pointer is still down.
                IsPointerDown = false;
                CancelPress();
                break;
            case Kind.Wheel:
                DragTargetAround(_hits.At(Pointer))?.OnWheel(input.Notches);
                break;
            case Kind.Key:
                OfferKey(input.Key);
                break;
            case Kind.Text when CanReachFocus():
                Focus!.OnTextTyped(input.Text!);
                break;
        }
    }

    private void Press()
    {
        // A second press without a release between ends the first one properly.
        CancelPress();
        IsPointerDown = _mayStartDrag = true;
        _pressedAt = Pointer;
        _pressedObject = ObjectAt(Pointer);
        // Pressing anything but the focused component's own object, even a child of it, takes the
        // focus away.
        if (Focus is Component focused && focused.Object != _pressedObject)
            Focus = null;
        if (_pressedObject is not { IsInteractableInHierarchy: true })
            return;
        _pressed = HitTest.Running<IPointerTarget>(_pressedObject);
        _pressed?.OnPointerDown(Pointer);
    }

    private void Move()
    {
        // Straight distance from the press, not the path travelled: 12 across and 16 down is
        // exactly 20 and not yet a drag. A press gets one try, so if the target declines, it stays
        // a press until release.
        if (_pressedObject is not null && _mayStartDrag && Vector2.Distance(Pointer, _pressedAt) > DragThreshold)
        {
            _mayStartDrag = false;
            if (DragTargetAround(_pressedObject) is { } target && target.OnDragStarted(_pressedAt, Pointer))
            {
                // Has to precede the assignment of the drag, which it would otherwise end at once.
                CancelPress();
                _dragged = target;
                _pressedObject = ((Component)target).Object;
            }
        }

        _dragged?.OnDragged(Pointer);
        _pressed?.OnPointerMoved(Pointer);
    }

    private void Release()
    {
        IsPointerDown = false;
        // A drag has no pressed control left, so its release comes through here and CancelPress
        // tells it that it ended.
        if (_pressed is not { } pressed || IsGone(pressed))
        {
            CancelPress();
            return;
        }

        bool inside = HitTest.Contains(_pressedObject!, Pointer);
        (_pressed, _pressedObject) = (null, null);
        // Recorded before the handler runs, so that a handler calling IgnoreRepeatedClick counts
        // from this very click.
        if (inside && pressed is Ui.Control)
            _lastClick = (_app.Stage.ToPixels(Pointer), _app.Time.RealNow);
        pressed.OnPointerUp(Pointer, inside);
    }

    /// <summary>
    /// The fields are emptied before anyone is told, so a handler that leads back here finds
    /// nothing to end twice. A disabled target still hears it, a destroyed one does not.
    /// </summary>
    private void CancelPress()
    {
        (IPointerTarget? pressed, IDragTarget? dragged) = (_pressed, _dragged);
        (_pressed, _dragged, _pressedObject) = (null, null, null);
        if (pressed is Component { IsDestroyed: false })
            pressed.OnPointerCancelled();
        if (dragged is Component { IsDestroyed: false })
            dragged.OnDragEnded();
    }

    private void Hover(IPointerTarget? target)
    {
        if (target == Hovered)
            return;
        if (Hovered is Component { IsDestroyed: false })
            Hovered.OnHoverChanged(false);
        Hovered = target;
        target?.OnHoverChanged(true);
    }

    /// <summary>
    /// Climbs from the inner object to the nearest running drag target, passing over objects that
    /// are not interactable.
    /// </summary>
    private static IDragTarget? DragTargetAround(SceneObject? inner) =>
        inner is null ? null : (inner.IsInteractableInHierarchy ? HitTest.Running<IDragTarget>(inner) : null)
            ?? DragTargetAround(inner.Parent);

    /// <summary>
    /// A focus behind a modal object is kept but gets no keys or text until it can be reached
    /// again.
    /// </summary>
    private bool CanReachFocus() => Focus is Component focused && _hits.CanReach(focused.Object);

    private void OfferKey(KeyPress press)
    {
        // Held keys reach the focused target too, and Tab moves the focus only if that target
        // declines it.
        if (CanReachFocus() && Focus!.OnFocusedKey(press))
            return;
        if (press.Key == Key.Tab)
        {
            MoveFocus(press.Shift ? -1 : 1);
            return;
        }

        // A held Escape must not walk back through every screen.
        if (press.IsRepeat)
            return;
        List<IKeyTarget> targets = _hits.All<IKeyTarget>();
        targets.Reverse();
        foreach (IKeyTarget target in targets)
        {
            if (target.OnKey(press))
                return;
        }
    }

    private void MoveFocus(int step)
    {
        List<IFocusTarget> targets = _hits.All<IFocusTarget>();
        // Leaves out targets whose centre is masked or covered by another object that catches the
        // pointer.
        targets.RemoveAll(
            target => !target.CanFocus || (target is Component { Object: var owner } && _hits.At(owner.WorldCentre) != owner));
        int current = Focus is null ? -1 : targets.IndexOf(Focus);
        // With three targets and no current one, Tab gives 0, the first, and Shift+Tab gives -1,
        // which wraps to 2, the last. From 2, Tab gives 3 and wraps to 0.
        int next = current < 0 ? Math.Min(step, 0) : current + step;
        Focus = targets.Count == 0 ? null : targets[(next + targets.Count) % targets.Count];
    }

    private readonly record struct InputEvent(
        Kind Kind, Vector2 Pixel = default, float Notches = 0, KeyPress Key = default, string? Text = null);
}
