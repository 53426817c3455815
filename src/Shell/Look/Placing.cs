namespace Quorvanta.Shell.Look;

/// <summary>Places a widget's object and hands the widget back, so that one line builds, places and keeps it.</summary>
public static class Placing
{
    extension<T>(T widget) where T : Component
    {
        public T At(Vector2 anchor, float x = 0, float y = 0) => After(widget, widget.Object.At(anchor, x, y));

        public T Sized(float width, float height) => After(widget, widget.Object.Sized(width, height));

        public T Sized(float edge) => widget.Sized(edge, edge);

        public T Pivoted(Vector2 pivot) => After(widget, widget.Object.Pivoted(pivot));

        /// <summary>Pins the widget's own point to the same point of its parent: a corner to the corner, whatever its size.</summary>
        public T Docked(Vector2 anchor, float x = 0, float y = 0) => widget.Pivoted(anchor).At(anchor, x, y);

        public T Stretch(float start = 0, float top = 0, float end = 0, float bottom = 0) =>
            After(widget, widget.Object.Stretch(start, top, end, bottom));
    }

    private static T After<T>(T widget, SceneObject _) => widget;
}
