namespace Quorvanta.Engine.Scenes;

/// <summary>Gives the running components their steps of the frame, in the order in which they were enabled.</summary>
internal sealed class Lifecycle
{
    private readonly List<Component> _created = [];
    private readonly List<Component> _running = [];
    private readonly List<Component> _startsDue = [];

    /// <summary>Scratch lists for switching branches on and off, which happens while playing and may nest.</summary>
    public Stack<List<Component>> SpareLists { get; } = new();

    public bool HasStartsDue => _startsDue.Count > 0;

    public void Remember(Component component)
    {
        // Sweeping only when the list would grow keeps both the cost and the dead weight in proportion.
        if (_created.Count == _created.Capacity)
            _created.RemoveAll(static old => old.IsDestroyed);
        _created.Add(component);
    }

    public void Add(Component component, bool needsStart)
    {
        if (needsStart)
            _startsDue.Add(component);
        if (!component.IsListed)
            _running.Add(component);
        component.IsListed = true;
    }

    public void RunStarts()
    {
        for (int i = 0; i < _startsDue.Count; i++)
            Guard.RunWith(_startsDue[i], static component => component.RunStart());
        _startsDue.Clear();
    }

    public void RunUpdates() => ForEachRunning(static component => component.RunUpdate());

    public void RunLateUpdates() => ForEachRunning(static component => component.RunLateUpdate());

    public void RunLayout(Stage stage)
    {
        _running.RemoveAll(static component => !(component.IsListed = component.IsActiveAndEnabled));

        // Backwards, since an inner layout is as a rule enabled after the outer one that asks for its size.
        for (int i = _running.Count - 1; i >= 0; i--)
        {
            if (_running[i] is Layout { IsActiveAndEnabled: true } layout)
                Guard.RunWith(layout, static due => due.Rebuild());
        }

        for (int i = 0; i < _running.Count; i++)
        {
            if (_running[i].IsActiveAndEnabled)
                _running[i].RunLayout(stage.Version);
        }
    }

    /// <summary>Tells every component on an active object, also one that is not enabled.</summary>
    public void Broadcast(Action<Component> message)
    {
        foreach (Component component in _created.ToArray())
        {
            if (!component.IsDestroyed && component.Object.ActiveInHierarchy)
                Guard.RunWith(component, message);
        }
    }

    private void ForEachRunning(Action<Component> step)
    {
        for (int i = 0, count = _running.Count; i < count; i++)
        {
            if (_running[i].IsActiveAndEnabled)
                Guard.RunWith(_running[i], step);
        }
    }
}
