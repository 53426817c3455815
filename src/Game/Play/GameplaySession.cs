/*
 * Keeps a register of views with the screen each belongs to, and answers lookups for the active
 * screen only. Activate and Deactivate change the screen, Register and Unregister change the
 * views, and all four end in BindGuessHandler, so the grid and the line drawer are joined
 * whichever of them comes last.
 */
using Quorvanta.Game.Play.Extras;
using Quorvanta.Game.Play.Grid;
using Quorvanta.Game.Play.Hints;
using Quorvanta.Game.Play.Wheel;

namespace Quorvanta.Game.Play;

/// <summary>
/// Where the views of a play screen find each other. It also leads the active screen's swipes to its grid, and nowhere else.
/// </summary>
public sealed class GameplaySession
{
    private readonly List<(BaseMainController Owner, Component View)> _views = [];
    private (GeneralWordRegion? Grid, LineDrawer? Drawer) _bound;

    public BaseMainController? Controller { get; private set; }
    public GeneralWordRegion? WordRegion => Active<GeneralWordRegion>();
    public BaseWordRegion? BaseWordRegion => Active<BaseWordRegion>();
    public MainWordRegion? MainWordRegion => Active<MainWordRegion>();
    public Pan? Pan => Active<Pan>();
    public LineDrawer? LineDrawer => Active<LineDrawer>();
    public TextPreview? TextPreview => Active<TextPreview>();
    public HintBtn? HintButton => Active<HintBtn>();
    public BaseExtraWord? ExtraWord => Active<BaseExtraWord>();

    public void Activate(BaseMainController controller)
    {
        Controller = controller;
        BindGuessHandler();
    }

    public void Deactivate(BaseMainController controller)
    {
        // When screens change, the old one may be disabled after the new one is active; it must
        // not clear its successor.
        if (Controller != controller)
            return;
        Controller = null;
        BindGuessHandler();
    }

    /// <summary>A view belongs to the nearest screen above it; one under no screen is ignored.</summary>
    public void Register(Component view)
    {
        if (view.Object.FindInParents<BaseMainController>() is { } owner && !_views.Contains((owner, view)))
            _views.Add((owner, view));
        BindGuessHandler();
    }

    public void Unregister(Component view)
    {
        _views.RemoveAll(entry => entry.View == view);
        BindGuessHandler();
    }

    /// <summary>
    /// Searches from the end, so the view registered last wins. With no active screen nothing
    /// matches, since each entry has an owner, and the result is null.
    /// </summary>
    private T? Active<T>() where T : Component
    {
        for (int i = _views.Count - 1; i >= 0; i--)
        {
            if (_views[i].Owner == Controller && _views[i].View is T view)
                return view;
        }

        return null;
    }

    /// <summary>
    /// The old pair is released before the new one is joined, even if they are the same, so
    /// repeated calls don't bind twice. Half a pair is remembered but not bound.
    /// </summary>
    private void BindGuessHandler()
    {
        if (_bound is ({ } oldGrid, { } oldDrawer))
            oldGrid.UnbindLineDrawer(oldDrawer);
        _bound = (WordRegion, LineDrawer);
        if (_bound is ({ } grid, { } drawer))
            grid.BindLineDrawer(drawer);
    }
}
