namespace Quorvanta.Engine.Scenes;

/// <summary>Points of a rectangle, for anchors and pivots. The start is the left, or the right in a right-to-left language.</summary>
public static class Anchor
{
    public static Vector2 TopStart => new(0, 0);
    public static Vector2 Top => new(0.5f, 0);
    public static Vector2 TopEnd => new(1, 0);
    public static Vector2 Start => new(0, 0.5f);
    public static Vector2 Centre => new(0.5f, 0.5f);
    public static Vector2 End => new(1, 0.5f);
    public static Vector2 BottomStart => new(0, 1);
    public static Vector2 Bottom => new(0.5f, 1);
    public static Vector2 BottomEnd => new(1, 1);
}
