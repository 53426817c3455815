/*
 * Registers each entry's template with the asset loader and builds a view from it when it is first
 * asked for. A name passes from the catalogue through the builds under way to the loaded views,
 * and GetAsync looks in the reverse order. Failed builds are reported and give null, while
 * cancellation passes through to the caller.
 */
namespace Quorvanta.Shell;

/// <summary>Builds views from their templates on first use, and holds them and the preloaded templates.</summary>
internal sealed class ViewStore(SceneObject parent, Action<UiView> onHidden, Action<Exception> onBuildFailed)
{
    private readonly Dictionary<string, ViewObject> _catalogue = [];
    private readonly Dictionary<string, IDisposable> _preloaded = [];
    /// <summary>
    /// Builds under way. Requests for the same name await the one task, so that no second instance
    /// is made.
    /// </summary>
    private readonly Dictionary<string, Task<UiView?>> _loading = [];
    private readonly Dictionary<string, UiView> _loaded = [];

    public IEnumerable<ViewObject> Catalogue => _catalogue.Values;

    public IEnumerable<UiView> Loaded => _loaded.Values;

    public void Add(ViewObject entry)
    {
        // The first entry of a name wins; a later one is skipped with a warning, and its template
        // is not registered.
        if (_catalogue.TryAdd(entry.ViewName, entry))
            App.Current.Assets.RegisterTemplate(entry.ViewReference, entry.Template);
        else
            App.Current.Console.Warning($"Duplicate ViewName detected: {entry.ViewName}. Skipping...");
    }

    public UiView? Find(string viewName) => _loaded.GetValueOrDefault(viewName);

    public async Task<UiView?> GetAsync(string viewName)
    {
        if (Find(viewName) is { } view)
            return view;
        if (_loading.TryGetValue(viewName, out Task<UiView?>? underWay))
            return await underWay;
        if (EntryOf(viewName) is not { } entry)
            return null;

        try
        {
            // The task is stored before it is awaited, so that a request arriving meanwhile finds
            // it.
            return await (_loading[viewName] = BuildAsync(entry));
        }
        finally
        {
            // Removed after a failure too, so the next request tries again. After a success the
            // view is already among the loaded ones.
            _loading.Remove(viewName);
        }
    }

    public async Task PreloadAsync(string viewName)
    {
        if (_preloaded.ContainsKey(viewName) || EntryOf(viewName) is not { } entry)
            return;

        try
        {
            var template = await App.Current.Assets.LoadAsync<Action<SceneObject>>(entry.ViewReference);
            // Two calls may both pass the check above before either has loaded. The later one then
            // holds a surplus template and gives it back.
            if (!_preloaded.TryAdd(viewName, template))
                template.Dispose();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // It is tried again when the view is needed.
            App.Current.Console.Warning($"View {viewName} could not be preloaded: {e.Message}");
        }
    }

    /// <summary>The next request builds a new view. Destroying the old one is up to the caller.</summary>
    public void Forget(UiView view) => _loaded.Remove(view.ViewName);

    public void ReleaseTemplate(string viewName)
    {
        // Removed as it is disposed, so a second release does nothing and a later preload loads it
        // anew.
        if (_preloaded.Remove(viewName, out IDisposable? template))
            template.Dispose();
    }

    private ViewObject? EntryOf(string viewName)
    {
        if (!_catalogue.TryGetValue(viewName, out ViewObject? entry))
            App.Current.Console.Error($"View {viewName} not found");
        return entry;
    }

    private async Task<UiView?> BuildAsync(ViewObject entry)
    {
        try
        {
            SceneObject instance = await App.Current.Assets.InstantiateAsync(entry.ViewReference, parent, active: entry.ShowOnStart);
            UiView view = instance.Get<UiView>();
            // A view active from the start gets order 0, as a shown main does; the others wait at
            // -1, the order of hidden views.
            view.SortingOrder = entry.ShowOnStart ? 0 : -1;
            view.BecameHidden += onHidden;
            return _loaded[entry.ViewName] = view;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            onBuildFailed(e);
            return null;
        }
    }
}
