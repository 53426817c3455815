/*
 * Answers pointer queries against the collected draw order, which runs from back to front.
 * Reachable cuts that order off at the front-most modal object, and At, CanReach and All work on
 * what remains. At walks it backwards and tests candidates that catch the pointer with Contains,
 * while Running finds a component that is active.
 */
namespace Quorvanta.Engine.Input;

/// <summary>Finds what the player can reach: the front-most first, and nothing behind a modal object.</summary>
internal sealed class HitTest(Stage stage)
{
    private readonly DrawOrder _order = new(stage);

    public static T? Running<T>(SceneObject? owner) where T : class
    {
        for (int i = 0; i < owner?.Components.Count; i++)
        {
            if (owner.Components[i] is { IsActiveAndEnabled: true } and T found)
                return found;
        }

        return null;
    }

    /// <summary>
    /// In the object's own space the centre is the origin, so half sizes are compared. An object 30
    /// by 80 with a minimum of 48 is hit up to 24 across and 40 down. A matrix without an inverse,
    /// as from a scale of 0, gives no hit.
    /// </summary>
    public static bool Contains(SceneObject owner, Vector2 world)
    {
        if (!Matrix3x2.Invert(owner.WorldMatrix, out Matrix3x2 toLocal))
            return false;
        Vector2 reach = Vector2.Max(owner.Size, new Vector2(Running<IPointerTarget>(owner)?.MinimumHitSize ?? 0)) / 2;
        Vector2 local = Vector2.Abs(Vector2.Transform(world, toLocal));
        return local.X <= reach.X && local.Y <= reach.Y;
    }

    public SceneObject? At(Vector2 world)
    {
        Vector2 pixel = stage.ToPixels(world);
        ReadOnlySpan<PlacedObject> reachable = Reachable();
        for (int i = reachable.Length - 1; i >= 0; i--)
        {
            SceneObject candidate = reachable[i].Object;
            bool catches =
                candidate.BlocksPointer || Running<IPointerTarget>(candidate) is not null || Running<IDragTarget>(candidate) is not null;
            // The mask box is compared in pixels, the object's rectangle in world space.
            if (catches && !reachable[i].IgnoresPointer && reachable[i].Mask.Box.Contains(pixel) && Contains(candidate, world))
                return candidate;
        }

        return null;
    }

    public bool CanReach(SceneObject target)
    {
        foreach (ref readonly PlacedObject placed in Reachable())
        {
            if (placed.Object == target)
                return true;
        }

        return false;
    }

    /// <summary>The running components of a kind that can be reached, from the back to the front.</summary>
    public List<T> All<T>() where T : class
    {
        List<T> found = [];
        foreach (ref readonly PlacedObject placed in Reachable())
            found.AddRange(placed.Object.Components.Where(component => component.IsActiveAndEnabled).OfType<T>());
        return found;
    }

    private ReadOnlySpan<PlacedObject> Reachable()
    {
        ReadOnlySpan<PlacedObject> placed = _order.Collect();
        // With no modal object the search stops at 0 and the whole order stays reachable.
        int first = placed.Length - 1;
        while (first > 0 && !placed[first].Object.IsModal)
            first--;
        return placed[first..];
    }
}
