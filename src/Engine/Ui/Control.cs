namespace Quorvanta.Engine.Ui;

/// <summary>Something the player presses. It draws nothing: its look follows <see cref="StateChanged"/>.</summary>
public abstract class Control : Component, IPointerTarget, IFocusTarget
{
    /// <summary>Interactable, held, pressed, hovered or focused has changed.</summary>
    public event Action? StateChanged;

    public bool Interactable
    {
        get;
        set => SetState(ref field, value);
    } = true;

    /// <summary>Held down with the pointer inside.</summary>
    public bool IsPressed
    {
        get;
        private set => SetState(ref field, value);
    }

    public bool IsHovered
    {
        get;
        private set => SetState(ref field, value);
    }

    /// <summary>Reached with the keyboard.</summary>
    public bool IsFocused
    {
        get;
        private set => SetState(ref field, value);
    }

    public float MinimumHitSize { get; set; } = 96;

    /// <summary>False for a control that is only a backdrop, such as a scrim.</summary>
    public bool TakesFocus { get; set; } = true;

    /// <summary>Its own switch is on, and so are those of the objects above it.</summary>
    public bool CanBeUsed => IsActiveAndEnabled && Interactable && Object.IsInteractableInHierarchy;

    bool IFocusTarget.CanFocus => TakesFocus && CanBeUsed;

    /// <summary>Between the press and its end, wherever the pointer goes.</summary>
    public bool IsHeld
    {
        get;
        private set => SetState(ref field, value);
    }

    void IPointerTarget.OnPointerDown(Vector2 point)
    {
        IsPressed = IsHeld = CanBeUsed;
        if (IsHeld)
            OnPressedAt(point);
    }

    void IPointerTarget.OnPointerMoved(Vector2 point)
    {
        IsPressed = IsHeld && HitTest.Contains(Object, point);
        if (IsHeld)
            OnHeldAt(point);
    }

    void IPointerTarget.OnPointerUp(Vector2 point, bool inside)
    {
        bool tapped = IsHeld && inside && CanBeUsed;
        IsPressed = IsHeld = false;
        if (tapped)
            OnTapped();
    }

    void IPointerTarget.OnPointerCancelled() => IsPressed = IsHeld = false;

    void IPointerTarget.OnHoverChanged(bool hovered) => IsHovered = hovered;

    void IFocusTarget.OnFocusChanged(bool focused) => IsFocused = focused;

    bool IFocusTarget.OnFocusedKey(KeyPress press) => CanBeUsed && OnKey(press);

    void IFocusTarget.OnTextTyped(string text)
    {
        if (CanBeUsed)
            OnTextTyped(text);
    }

    protected virtual void OnTextTyped(string text)
    {
    }

    protected virtual void OnPressedAt(Vector2 point) => OnHeldAt(point);

    protected virtual void OnHeldAt(Vector2 point)
    {
    }

    protected virtual void OnTapped()
    {
    }

    protected virtual bool OnKey(KeyPress press)
    {
        if (press is not { Key: Key.Enter or Key.Space, IsRepeat: false })
            return false;
        OnTapped();
        return true;
    }

    private protected override void ReleaseOnDisable() => IsPressed = IsHeld = false;

    private void SetState(ref bool state, bool value)
    {
        if (state == value)
            return;
        state = value;
        StateChanged?.Invoke();
    }
}
