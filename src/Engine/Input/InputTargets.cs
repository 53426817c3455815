namespace Quorvanta.Engine.Input;

// Points are in world space.

/// <summary>Hears a press inside its object's rectangle, and keeps the pointer until it is released.</summary>
public interface IPointerTarget
{
    /// <summary>The hit area grows to this edge length where the rectangle is smaller.</summary>
    float MinimumHitSize => 0;

    void OnPointerDown(Vector2 point);

    /// <summary>Every sample, in order: a fast swipe has many in one frame.</summary>
    void OnPointerMoved(Vector2 point)
    {
    }

    void OnPointerUp(Vector2 point, bool inside);

    /// <summary>The press ends without a release: a drag took it, a modal panel opened, or the window lost the pointer.</summary>
    void OnPointerCancelled();

    void OnHoverChanged(bool hovered)
    {
    }
}

/// <summary>Takes over a press on itself or on anything inside it once the pointer has moved far enough.</summary>
public interface IDragTarget
{
    /// <summary>Answers whether it wants the drag that went from one point to the other.</summary>
    bool OnDragStarted(Vector2 from, Vector2 to);

    void OnDragged(Vector2 point);

    void OnDragEnded();

    /// <summary>Notches of the mouse wheel; positive is away from the player.</summary>
    void OnWheel(float notches);
}

/// <summary>Is offered keys, from the front to the back, until one answers true or a modal object is reached.</summary>
public interface IKeyTarget
{
    bool OnKey(KeyPress press);
}

/// <summary>Can be reached with Tab. While it has the focus it is offered keys first.</summary>
public interface IFocusTarget
{
    bool CanFocus { get; }

    void OnFocusChanged(bool focused);

    bool OnFocusedKey(KeyPress press);

    void OnTextTyped(string text)
    {
    }
}
