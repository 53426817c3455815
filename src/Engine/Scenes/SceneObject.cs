namespace Quorvanta.Engine.Scenes;

/// <summary>
/// A node of the scene: a rectangle with components and children. One made without a parent stays inactive until it is
/// given one, so a whole tree can be built before any of it runs.
/// </summary>
public sealed partial class SceneObject(string name)
{
    private readonly List<SceneObject> _children = [];
    private readonly List<Component> _components = [];
    private bool _isRoot;

    public string Name { get; set; } = name;
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => _children;
    public IReadOnlyList<Component> Components => _components;
    public bool ActiveSelf { get; private set; } = true;
    public bool ActiveInHierarchy { get; private set; }
    public bool IsDestroyed { get; private set; }

    /// <summary>Multiplies into everything drawn by this object and below it.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>False stills the controls on and below this object. They still keep the pointer from what lies behind.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>The rectangle keeps the pointer from what lies behind it, even with no control on it.</summary>
    public bool BlocksPointer { get; set; }

    /// <summary>The pointer passes through this object and everything below it.</summary>
    public bool IgnoresPointer { get; set; }

    /// <summary>While this object is active, nothing drawn behind it hears the pointer or a key.</summary>
    public bool IsModal { get; set; }

    /// <summary>Lifts this object and its children out of the tree's drawing order, and out of its parents' masks.</summary>
    public Sorting? Sorting { get; set; }

    /// <summary>Masks the children to the rectangle.</summary>
    public bool ClipsChildren { get; set; }

    public float ClipCornerRadius { get; set; }

    /// <summary>A <see cref="Layout"/> on the parent leaves this object where it is.</summary>
    public bool IgnoresLayout { get; set; }

    public bool IsInteractableInHierarchy => Interactable && (Parent?.IsInteractableInHierarchy ?? true);
    public float AlphaInHierarchy => Alpha * (Parent?.AlphaInHierarchy ?? 1);

    /// <summary>The place among the parent's children. Later ones are drawn on top.</summary>
    public int SiblingIndex
    {
        get => Parent?._children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is null || Math.Min(value, Parent._children.Count - 1) == SiblingIndex)
                return;
            Parent._children.Remove(this);
            Parent._children.Insert(Math.Clamp(value, 0, Parent._children.Count), this);
            InvalidateGraphics();
        }
    }

    internal App App { get; } = App.Current;

    public SceneObject AddChild(string name)
    {
        var child = new SceneObject(name);
        child.SetParent(this);
        return child;
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    public T Add<T>(T component) where T : Component
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        _components.Add(component);
        component.Attach(this);
        component.Refresh();
        return component;
    }

    /// <summary>Moves the object to the end of another's children. Anchors and position stay as they are.</summary>
    public void SetParent(SceneObject? parent)
    {
        if (parent is not null)
            ObjectDisposedException.ThrowIf(IsDestroyed || parent.IsDestroyed, this);
        Parent?._children.Remove(this);
        Parent = parent;
        parent?._children.Add(this);
        UpdateSize(wholeBranch: true);
        InvalidateGraphics();
        UpdateActivity();
    }

    public void BringToFront() => SiblingIndex = int.MaxValue;

    /// <summary>Runs the enabled or disabled steps of the whole branch before it returns.</summary>
    public void SetActive(bool active)
    {
        ActiveSelf = active;
        UpdateActivity();
    }

    /// <summary>At once: everything on and below the object is disabled, then destroyed.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        UpdateActivity();
        DestroyChildren();
        foreach (Component component in _components.ToArray())
            component.EndLife();
        Parent?._children.Remove(this);
        Parent = null;
    }

    public void DestroyChildren()
    {
        foreach (SceneObject child in _children.ToArray())
            child.Destroy();
    }

    public T? Find<T>() where T : class
    {
        foreach (Component component in _components)
        {
            if (component is T found)
                return found;
        }

        return null;
    }

    public T Get<T>() where T : class => Find<T>() ?? throw new InvalidOperationException($"\"{Name}\" has no {typeof(T).Name}.");

    /// <summary>On this object or the nearest parent that has one, active or not.</summary>
    public T? FindInParents<T>() where T : class => Find<T>() ?? Parent?.FindInParents<T>();

    /// <summary>On this object and below it, in hierarchy order.</summary>
    public IEnumerable<T> FindInChildren<T>(bool includeInactive = false) where T : class =>
        Branch(includeInactive).SelectMany(found => found._components.OfType<T>());

    /// <summary>This object and those below it, in hierarchy order.</summary>
    public IReadOnlyList<SceneObject> Branch(bool includeInactive = false)
    {
        List<SceneObject> branch = [];
        Collect(this);
        return branch;

        void Collect(SceneObject parent)
        {
            branch.Add(parent);
            foreach (SceneObject child in parent._children.Where(child => includeInactive || child.ActiveSelf))
                Collect(child);
        }
    }

    public bool IsInside(SceneObject ancestor) => this == ancestor || (Parent?.IsInside(ancestor) ?? false);

    public override string ToString() => Parent is null ? Name : $"{Parent}/{Name}";

    internal static SceneObject CreateRoot(string name) => new(name) { _isRoot = true, ActiveInHierarchy = true };

    internal void Remove(Component component) => _components.Remove(component);

    private void UpdateActivity()
    {
        // All flags first: a component that wakes up must find its whole branch active.
        Stack<List<Component>> spare = App.Lifecycle.SpareLists;
        List<Component> affected = spare.TryPop(out List<Component>? list) ? list : [];
        UpdateFlags(affected);
        foreach (Component component in affected)
            component.Refresh();
        affected.Clear();
        spare.Push(affected);
    }

    private void UpdateFlags(List<Component> affected)
    {
        bool active = ActiveSelf && !IsDestroyed && (Parent?.ActiveInHierarchy ?? _isRoot);
        if (active == ActiveInHierarchy)
            return;
        ActiveInHierarchy = active;
        affected.AddRange(_components);
        foreach (SceneObject child in _children)
            child.UpdateFlags(affected);
    }

    private void InvalidateGraphics()
    {
        foreach (Component component in _components)
            (component as Graphic)?.Invalidate();
        foreach (SceneObject child in _children)
            child.InvalidateGraphics();
    }
}
