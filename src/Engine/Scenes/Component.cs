using System.Diagnostics.CodeAnalysis;

namespace Quorvanta.Engine.Scenes;

/// <summary>
/// Behaviour on a <see cref="SceneObject"/>. A method named <c>Construct</c> is called with services from the container
/// when the component is added, before any other step.
/// </summary>
[DynamicallyAccessedMembers(Injector.Searched)]
public abstract class Component
{
    private CancellationTokenSource? _whileEnabled;
    private CancellationTokenSource? _whileAlive;
    private bool _isCreated;
    private bool _isStarted;
    private bool _isBeingDisabled;
    private Vector2 _laidOutSize;
    private int _laidOutStageVersion = -1;

    public SceneObject Object { get; private set; } = null!;

    /// <summary>The component's own switch. It runs only while its object is active in the hierarchy, too.</summary>
    public bool Enabled
    {
        get;
        set
        {
            field = value;
            if (IsAttached)
                Refresh();
        }
    } = true;

    /// <summary>Between <see cref="OnEnabled"/> and <see cref="OnDisabled"/>.</summary>
    public bool IsActiveAndEnabled { get; private set; }

    public bool IsDestroyed { get; private set; }

    /// <summary>Cancelled when the component is next disabled; already cancelled while it is.</summary>
    public CancellationToken WhileEnabled => IsActiveAndEnabled ? (_whileEnabled ??= new()).Token : new CancellationToken(true);

    public CancellationToken WhileAlive => IsDestroyed ? new CancellationToken(true) : (_whileAlive ??= new()).Token;

    /// <summary>False in an object initializer, before the component has been added to an object.</summary>
    protected bool IsAttached => Object is not null;

    internal bool IsListed { get; set; }

    /// <summary>Starts work that ends when the component is disabled. A disabled component starts nothing.</summary>
    public void RunWhileEnabled(Func<CancellationToken, Task> work) => Run(work, WhileEnabled);

    public void RunWhileAlive(Func<CancellationToken, Task> work) => Run(work, WhileAlive);

    /// <summary>Takes this component alone off its object.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        Enabled = false;
        EndLife();
        Object.Remove(this);
    }

    /// <summary>Right after <c>Construct</c>, active or not: the place to build the component's own tree.</summary>
    protected virtual void Build()
    {
    }

    /// <summary>Once, when the object first becomes active, whether or not the component is enabled.</summary>
    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    /// <summary>Once, before the component's first frame.</summary>
    protected virtual void OnStart()
    {
    }

    protected virtual void Update()
    {
    }

    protected virtual void LateUpdate()
    {
    }

    /// <summary>In the layout step: the first time, and whenever the rectangle's size, the window or the direction has changed.</summary>
    protected virtual void OnResized()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    /// <summary>Only for a component that was created.</summary>
    protected virtual void OnDestroyed()
    {
    }

    protected virtual void OnApplicationPause(bool paused)
    {
    }

    protected virtual void OnApplicationFocus(bool focused)
    {
    }

    /// <summary>While every other component and service still works.</summary>
    protected virtual void OnApplicationQuit()
    {
    }

    /// <summary>For the engine's own bases, so that a subclass cannot forget to call them.</summary>
    private protected virtual void ReleaseOnDisable()
    {
    }

    internal void Attach(SceneObject owner)
    {
        if (IsAttached)
            throw new InvalidOperationException($"This {GetType().Name} is already on \"{Object.Name}\".");
        Object = owner;
        Injector.Inject(this, owner.App);
        Build();
    }

    /// <summary>Runs the steps that bring the component in line with its switches. A step may flip them again.</summary>
    internal void Refresh()
    {
        if (!_isCreated && !IsDestroyed && Object.ActiveInHierarchy)
        {
            _isCreated = true;
            Object.App.Lifecycle.Remember(this);
            Guard.RunWith(this, static component => component.OnCreated());
        }

        bool shouldRun = Enabled && !IsDestroyed && Object.ActiveInHierarchy;
        if (shouldRun == IsActiveAndEnabled || _isBeingDisabled)
            return;

        IsActiveAndEnabled = shouldRun;
        if (shouldRun)
        {
            Object.App.Lifecycle.Add(this, needsStart: !_isStarted);
            Guard.RunWith(this, static component => component.OnEnabled());
        }
        else
        {
            Disable();
        }
    }

    internal void EndLife()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        if (IsActiveAndEnabled)
            Refresh();
        else if (!_isBeingDisabled)
            RunDestroyed();
    }

    internal void RunStart()
    {
        if (_isStarted || !IsActiveAndEnabled)
            return;
        _isStarted = true;
        OnStart();
    }

    internal void RunUpdate()
    {
        if (_isStarted)
            Update();
    }

    internal void RunLateUpdate()
    {
        if (_isStarted)
            LateUpdate();
    }

    internal void RunLayout(int stageVersion)
    {
        if (_laidOutSize == Object.Size && _laidOutStageVersion == stageVersion)
            return;
        _laidOutSize = Object.Size;
        _laidOutStageVersion = stageVersion;
        Guard.RunWith(this, static component => component.OnResized());
    }

    internal void NotifyPause(bool paused) => OnApplicationPause(paused);

    internal void NotifyFocus(bool focused) => OnApplicationFocus(focused);

    internal void NotifyQuit() => OnApplicationQuit();

    /// <summary>The work that ends here may switch the component on again or destroy it; it hears that only afterwards.</summary>
    private void Disable()
    {
        _isBeingDisabled = true;
        Cancel(ref _whileEnabled);
        Guard.RunWith(this, static component => component.ReleaseOnDisable());
        Guard.RunWith(this, static component => component.OnDisabled());
        _isBeingDisabled = false;
        if (IsDestroyed)
            RunDestroyed();
        else
            Refresh();
    }

    private void RunDestroyed()
    {
        Cancel(ref _whileAlive);
        if (_isCreated)
            Guard.RunWith(this, static component => component.OnDestroyed());
    }

    private static void Run(Func<CancellationToken, Task> work, CancellationToken owner)
    {
        if (!owner.IsCancellationRequested)
            work(owner).Forget();
    }

    private static void Cancel(ref CancellationTokenSource? source)
    {
        CancellationTokenSource? ending = source;
        source = null;
        if (ending is not null)
            Guard.RunWith(ending, static tokens => tokens.Cancel());
    }
}
