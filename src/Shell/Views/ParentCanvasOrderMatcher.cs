namespace Quorvanta.Shell;

/// <summary>Keeps its object just above the rest of the view that holds it, whatever order that view was given.</summary>
public sealed class ParentCanvasOrderMatcher : Component
{
    protected override void OnEnabled()
    {
        if (Object.Parent?.FindInParents<UiView>() is { } view)
            Object.Sorting = new Sorting(view.SortingLayer, view.SortingOrder + 1);
    }
}
