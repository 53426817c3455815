namespace Quorvanta.Shell;

/// <summary>A full screen. There is one at a time.</summary>
public sealed class UiMain() : UiView(SortingLayers.Main);
