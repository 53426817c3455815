namespace Quorvanta.Shell;

/// <summary>
/// Owns every screen and popup. Views are asked for by their name in the catalogue and built on first use;
/// an unknown name answers null. <c>immediately</c> skips the view's animation.
/// </summary>
public interface IUiManager
{
    /// <summary>The old main view is gone and the next is not shown yet: the one moment at which the stage may change unnoticed.</summary>
    event Action? MainViewChanging;

    /// <summary>An ad or a clip fills the window, and game time stands still. No prompt may open now, over it or under it.</summary>
    bool IsCovered { get; }

    /// <summary>True until the last panel has finished hiding.</summary>
    bool IsPanelShowing { get; }

    /// <summary>A panel other than a toast is open, or any panel or another screen has been asked for and is still being built.</summary>
    bool IsPanelInTheWay { get; }

    /// <summary>The name of the current main view, or "".</summary>
    string CurrentMain { get; }

    /// <summary>Runs when the last panel has closed and none waits.</summary>
    Action? OnPanelsHide { get; set; }

    UiView? CurrentPanelView { get; }

    UiView? CurrentMainView { get; }

    UiView? CurrentContentView { get; }

    /// <summary>Whether the panel is open, or has stepped aside and will come back.</summary>
    bool IsPanelOpen(string viewName);

    /// <summary>For an ad or a clip: holds <see cref="IsCovered"/>, and the game's time and sounds, until it is disposed.</summary>
    IDisposable CoverGame();

    /// <summary>Loads the templates that a player of this level will soon need.</summary>
    Task PreloadViews();

    Task PreloadView(string viewName);

    /// <summary>Gives the view without showing it, so that it can be filled in first.</summary>
    Task<UiView?> GetView(string viewName);

    /// <summary>Answers null when the panel was queued or refused.</summary>
    Task<UiView?> ShowPanel(string viewName, ShowOrder showOrder, bool immediately = false);

    /// <summary>
    /// <paramref name="onHidden"/> runs once, when the panel is next hidden; never when the request is refused or dropped from the queue.
    /// </summary>
    Task<UiView?> ShowPanel(string viewName, ShowOrder showOrder, Action? onHidden, bool immediately = false);

    /// <summary>Answers null, and changes nothing, when the view cannot be built.</summary>
    Task<UiView?> ShowMain(string viewName, bool reloadIfShown = true, bool hideAllViews = true, bool immediately = true);

    /// <summary>
    /// <see cref="ShowMain"/> for a screen that is over, where the player must not be left. If the next one cannot be built, the home
    /// screen takes its place.
    /// </summary>
    Task<UiView?> LeaveFor(string mainView, bool reloadIfShown = true);

    /// <summary>
    /// Builds the screen in one frame and shows it in the next: both together are too much for one. Ignored while it is being opened.
    /// </summary>
    Task OpenAsync(string mainView);

    Task<UiView?> ShowContent(string contentName, bool immediately = false);

    void HideViewPanel(string viewName, bool immediately = false);

    void HideCurrentPanel(bool immediately = true);

    void HideCurrentContent(bool immediately = false);

    /// <summary>Closes every panel at once and forgets those that wait. Main and content views stay.</summary>
    void HideAllViews();

    /// <summary>Destroys the view; the next request builds it anew. A panel that waits on the stack is spared.</summary>
    void DestroyView(string viewName);

    /// <summary>Like <see cref="DestroyView"/>, and lets go of its preloaded template too.</summary>
    void UnloadView(string viewName);

    /// <summary>Destroys every view and starts over, as after a change of language.</summary>
    void RestartUI(string startView = ViewNames.SplashScreen);
}
