/*
 * Keeps at most one main and one content view as current, and hands panels to a PanelLayer.
 * Requests go by name: GetView finds the view or has the ViewStore build it, then the old view is
 * hidden and the new one shown. Each hide ends in OnViewHidden, which frees the view's place and,
 * on a low-memory device, destroys it. Build creates the store, so views can be added only after
 * it has run. Loading is awaited, so other requests can come in between.
 */
namespace Quorvanta.Shell;

/// <inheritdoc cref="IUiManager"/>
public sealed class UiManager : Component, IUiManager
{
    // All views together take some 15 MB. A destroyed one forgets what it has heard while it was hidden, which is worth that only here.
    private const int LowMemoryMegabytes = 500;

    private readonly PanelLayer _panels;
    private readonly Stillness _stillness = new();
    /// <summary>
    /// Mains that OpenAsync is still bringing up. A name in here turns away a second call for it
    /// and keeps IsPanelInTheWay true.
    /// </summary>
    private readonly HashSet<string> _openingMains = [];
    private ViewStore _views = null!;
    /// <summary>
    /// Set only while HideCurrentMain hides the old main. When a main is reloaded, old and new are
    /// the same object, and this keeps OnViewHidden from destroying it just before it is shown.
    /// </summary>
    private UiView? _incomingMain;
    /// <summary>
    /// A count, not a flag, since several ShowPanel calls can be loading at once.
    /// </summary>
    private int _comingPanels;

    /// <summary>
    /// The lambda reads OnPanelsHide when it runs, so a handler assigned later is still called.
    /// </summary>
    public UiManager() => _panels = new PanelLayer(OnPanelOpened, () => OnPanelsHide?.Invoke());

    public event Action? MainViewChanging;

    /// <summary>A panel now lies over everything else. A toast does not count.</summary>
    public event Action? PanelOpened;

    public UiManageType UiManageType { get; set; }

    /// <summary>The parent of effects that fly over every view.</summary>
    public SceneObject EffectsRoot { get; private set; } = null!;

    public bool IsCovered => _stillness.IsHeld;

    public bool IsPanelShowing => CurrentPanelView is not null;

    /// <summary>
    /// True from the request on, not just once something is visible: a panel still loading or a
    /// main still opening counts too.
    /// </summary>
    public bool IsPanelInTheWay => _comingPanels > 0 || _openingMains.Count > 0 || _panels.HasOpenModal;

    public string CurrentMain => CurrentMainView?.ViewName ?? "";

    public Action? OnPanelsHide { get; set; }

    public UiView? CurrentPanelView => _panels.Current;

    public UiView? CurrentMainView { get; private set; }

    public UiView? CurrentContentView { get; private set; }

    /// <summary>Puts a manager of these views on the stage.</summary>
    public static UiManager Create(IEnumerable<ViewObject> views)
    {
        UiManager manager = App.Current.Stage.Root.AddChild("UI Manager").Stretch().Add<UiManager>();
        manager.AddViews(views);
        return manager;
    }

    public void AddViews(params IEnumerable<ViewObject> entries)
    {
        foreach (ViewObject entry in entries)
            _views.Add(entry);
    }

    public async Task Initialize()
    {
        // A type set before this call is kept. Otherwise 499 MB gives Low and 500 MB gives High;
        // Medium is not chosen here.
        if (UiManageType == UiManageType.Auto)
        {
            int megabytes = App.Current.Device.MemoryMegabytes;
            MyDebug.Info($"Total memory: {megabytes}");
            UiManageType = megabytes < LowMemoryMegabytes ? UiManageType.Low : UiManageType.High;
        }

        // Copied first, because entries may be added while a view is awaited.
        foreach (ViewObject entry in _views.Catalogue.Where(entry => entry.LoadOnStart).ToArray())
            await GetView(entry.ViewName);
    }

    public IDisposable CoverGame() => _stillness.Hold();

    public async Task PreloadViews()
    {
        if (UiManageType == UiManageType.Low)
            return;
        // An entry without LevelToPreload compares as false and is left out. With UnlockedLevel at
        // 4, entries up to level 5 are loaded.
        foreach (ViewObject entry in _views.Catalogue.Where(entry => entry.LevelToPreload <= GameState.UnlockedLevel + 1).ToArray())
            await PreloadView(entry.ViewName);
    }

    /// <summary>
    /// A stacked panel is hidden for now but due back, so it counts as open.
    /// </summary>
    public bool IsPanelOpen(string viewName) => _views.Find(viewName) is { IsOpen: true } or { IsStacked: true };

    public Task PreloadView(string viewName) => _views.PreloadAsync(viewName);

    public Task<UiView?> GetView(string viewName) => _views.GetAsync(viewName);

    public Task<UiView?> ShowPanel(string viewName, ShowOrder showOrder, bool immediately = false) =>
        ShowPanel(viewName, showOrder, onHidden: null, immediately);

    public async Task<UiView?> ShowPanel(string viewName, ShowOrder showOrder, Action? onHidden, bool immediately = false)
    {
        _comingPanels++;
        try
        {
            // Null means that the view could not be had, is no panel, or was refused by the panel
            // layer.
            return await GetView(viewName) is UiPanel panel && _panels.Request(panel, showOrder, onHidden, immediately) ? panel : null;
        }
        finally
        {
            _comingPanels--;
        }
    }

    public async Task<UiView?> ShowMain(string viewName, bool reloadIfShown = true, bool hideAllViews = true, bool immediately = true)
    {
        if (!reloadIfShown && CurrentMain == viewName)
            return CurrentMainView;
        // Loaded before anything is hidden, so a failure leaves the present screen as it was.
        if (await GetView(viewName) is not UiMain view)
            return null;

        HideCurrentContent(immediately: true);
        HideCurrentMain(view);

        // Before the new view is shown: it may open a tutorial at once, and that must stay.
        if (hideAllViews)
            HideAllViews();

        // A closing panel may have gone to a screen of its own.
        HideCurrentMain(view);
        // Listeners run after the old main is hidden and before CurrentMainView names the new one.
        MainViewChanging?.Invoke();
        CurrentMainView = view;
        view.SortingOrder = 0;

        // Reported first: a screen may open a prompt while it is being shown, and events go by their order.
        ViewTracking.TrackMainOpened(viewName);
        view.Show(immediately);
        return view;
    }

    public async Task<UiView?> LeaveFor(string mainView, bool reloadIfShown = true)
    {
        if (await ShowMain(mainView, reloadIfShown) is { } view)
            return view;

        MyDebug.LogError($"{mainView} view could not be loaded. Returning to Home.");
        return await ShowMain(ViewNames.Home);
    }

    public async Task OpenAsync(string mainView)
    {
        // Shown a second time, the screen would close what it has just opened.
        if (!_openingMains.Add(mainView))
            return;

        try
        {
            // Built ahead of the frame's wait, so that ShowMain normally finds it loaded and can
            // switch without a further delay.
            await GetView(mainView);
            await Wait.NextFrame();
            await ShowMain(mainView);
        }
        finally
        {
            _openingMains.Remove(mainView);
        }
    }

    public async Task<UiView?> ShowContent(string contentName, bool immediately = false)
    {
        if (await GetView(contentName) is not UiContent view)
            return null;
        if (view == CurrentContentView)
            return view;

        HideCurrentContent();
        CurrentContentView = view;
        view.SortingOrder = 1;
        view.Show(immediately);
        return view;
    }

    public void HideViewPanel(string viewName, bool immediately = false)
    {
        if (_views.Find(viewName) is { } view && _panels.Holds(view))
            view.Hide(immediately);
    }

    public void HideCurrentPanel(bool immediately = true) => CurrentPanelView?.Hide(immediately);

    public void HideCurrentContent(bool immediately = false)
    {
        UiView? content = CurrentContentView;
        // Cleared before the hide, which may take several frames. When the old view reports itself
        // hidden, it no longer matches the slot and cannot clear its successor from it.
        CurrentContentView = null;
        content?.Hide(immediately);
    }

    public void HideAllViews() => _panels.CloseAll();

    public void DestroyView(string viewName)
    {
        // A stacked view is left alone, since the panel that pushed it aside will give way to it
        // again.
        if (_views.Find(viewName) is not { IsStacked: false } view)
            return;

        // Forgotten first: hiding it may ask to destroy it again, or for a new view of its name.
        _views.Forget(view);
        _panels.DropFromQueue(view);
        if (_panels.Holds(view))
        {
            // A view already hidden has nothing to play out, so its place is given up directly.
            // Otherwise the hide leads to OnViewHidden, which closes it there.
            if (view.State == DisplayableLayoutStateEnum.Hidden)
                _panels.Close(view);
            else
                view.HideImmediately();
        }

        if (CurrentMainView == view)
            CurrentMainView = null;
        if (CurrentContentView == view)
            CurrentContentView = null;
        view.Object.Destroy();
    }

    public void UnloadView(string viewName)
    {
        // Checked here as well as in DestroyView, or the template would be released while its view
        // lives on.
        if (_views.Find(viewName) is { IsStacked: true })
            return;
        DestroyView(viewName);
        _views.ReleaseTemplate(viewName);
    }

    public void RestartUI(string startView = ViewNames.SplashScreen)
    {
        _panels.DropWaiting();
        // Copied first, because DestroyView removes each view from the store during the loop.
        foreach (UiView view in _views.Loaded.ToArray())
            DestroyView(view.ViewName);
        // Not awaited: RestartUI can return before the start view is up.
        ShowMain(startView).Forget();
    }

    protected override void Build()
    {
        _views = new ViewStore(
            Object.AddChild("Views").Stretch(),
            OnViewHidden,
            onBuildFailed: failure => MyDebug.LogError(failure, callerMemberName: "LoadViewAndComplete"));
        EffectsRoot = Object.AddChild("Effects").Stretch();
        EffectsRoot.Sorting = new Sorting(SortingLayers.Effects);
        EffectsRoot.IgnoresPointer = true;
    }

    private void HideCurrentMain(UiView incoming)
    {
        UiView? main = CurrentMainView;
        CurrentMainView = null;
        _incomingMain = incoming;
        main?.HideImmediately();
        _incomingMain = null;
    }

    private void OnPanelOpened(UiView panel)
    {
        ViewTracking.TrackPanelOpened(panel.ViewName, CurrentMain);
        if (panel.Object.IsModal)
            PanelOpened?.Invoke();
    }

    private void OnViewHidden(UiView view)
    {
        view.SortingOrder = -1;
        if (view == CurrentContentView)
            CurrentContentView = null;
        // May bring this same view back, which is why IsOpen is read again below.
        _panels.Close(view);
        // Spares a view shown again meanwhile and the main about to be shown. The last test fails
        // for a view that DestroyView has already forgotten, which stops the two methods from
        // calling each other in a circle.
        if (UiManageType == UiManageType.Low && !view.IsOpen && view != _incomingMain && _views.Find(view.ViewName) == view)
            DestroyView(view.ViewName);
    }
}
