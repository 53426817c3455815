namespace Quorvanta.Shell;

/// <summary>A view between the main view and the panels. There is at most one at a time.</summary>
public sealed class UiContent() : UiView(SortingLayers.Content);
