/*
 * Follows the state of the view on the same object and moves the items with it. Showing and Hiding
 * each start one staggered sequence, which replaces a flight still under way. The places recorded
 * at construction are where items land, and where they are put back when the object is disabled.
 */
using R3;

namespace Quorvanta.Shell;

/// <summary>On a view's object: its items fly out of one point, one after the other, and back when it hides.</summary>
/// <param name="collapseAnchor">Where they come from. Without one they grow and shrink in place.</param>
public sealed class DropDownUiAnimation(IReadOnlyList<SceneObject> items, SceneObject? collapseAnchor = null) : Component
{
    private const float ShowItemSeconds = 0.32f;
    private const float HideItemSeconds = 0.22f;
    private const float StaggerSeconds = 0.05f;

    private static readonly Ease ShowEase = Ease.OutBackBy(1.3f);
    private static readonly Ease HideEase = Ease.InBackBy(1.2f);

    /// <summary>
    /// Read once at construction, so the items must already be in their resting places.
    /// </summary>
    private readonly Vector2[] _origins = [.. items.Select(item => item.Position)];

    protected override void Build() => Object.Get<UiView>().OnStateChanged.Subscribe(Follow).RegisterTo(WhileAlive);

    protected override void OnDisabled()
    {
        // Hiding leaves items at scale zero on the anchor; without this reset they would stay
        // there.
        for (int i = 0; i < items.Count; i++)
        {
            items[i].KillTweens();
            items[i].Position = _origins[i];
            items[i].Scale = Vector2.One;
        }
    }

    private void Follow(DisplayableLayoutStateEnum state)
    {
        // Items take input only in Shown, so none can be pressed in flight.
        foreach (SceneObject item in items)
            item.Interactable = state == DisplayableLayoutStateEnum.Shown;
        if (state is DisplayableLayoutStateEnum.Showing or DisplayableLayoutStateEnum.Hiding)
            Play(show: state == DisplayableLayoutStateEnum.Showing);
    }

    private void Play(bool show)
    {
        // Matches the id given at the end of this method; otherwise two flights would pull at the
        // same items.
        Tween.KillAll(this);
        Sequence flight = Tween.Sequence();
        for (int i = 0; i < items.Count; i++)
        {
            SceneObject item = items[i];
            // Without an anchor this is the item's own position, so only its scale changes.
            Vector2 collapsed = (collapseAnchor ?? item).WorldPosition;
            if (show)
            {
                item.WorldPosition = collapsed;
                item.Scale = Vector2.Zero;
                flight.Insert(StaggerSeconds * i, item.MoveTo(_origins[i], ShowItemSeconds, ShowEase));
                flight.Insert(StaggerSeconds * i, item.ScaleTo(1, ShowItemSeconds, ShowEase));
            }
            else
            {
                // The last item leaves first: of three, they start at 0.1, 0.05 and 0 seconds.
                float start = StaggerSeconds * (items.Count - 1 - i);
                flight.Insert(start, item.MoveWorldTo(collapsed, HideItemSeconds, HideEase));
                flight.Insert(start, item.ScaleTo(0, HideItemSeconds, HideEase));
            }
        }

        flight.WithId(this).BoundTo(WhileEnabled);
    }
}
