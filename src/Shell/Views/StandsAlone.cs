namespace Quorvanta.Shell;

/// <summary>
/// For a panel without paper, which has the garden to itself. The screen and the panels beneath it would shine through, so they are out
/// of sight while it is open.
/// </summary>
public sealed class StandsAlone : Component
{
    private UiView _view = null!;

    protected override void Build()
    {
        _view = Object.Get<UiView>();
        _view.When(DisplayableLayoutStateEnum.Showing, () => ChangeBeneath(view => view.LeaveSight()));
        _view.When(DisplayableLayoutStateEnum.Hiding, () => ChangeBeneath(view => view.ReturnToSight()));
    }

    private void ChangeBeneath(Action<UiView> change)
    {
        UiView[] others = [.. Object.Parent!.Children.Select(view => view.Get<UiView>()).Where(view => view.IsOpen && view != _view)];

        // Another such panel keeps hidden what it hides: one may be closing just as the next opens. A toast stays to be read.
        int hidden = others.Where(view => view.Object.Find<StandsAlone>() is not null).Max(view => (int?)view.SortingOrder) ?? 0;
        foreach (UiView view in others)
        {
            if (view.SortingOrder >= hidden && view.SortingOrder < _view.SortingOrder && (view is UiMain || view.Object.IsModal))
                change(view);
        }
    }
}
