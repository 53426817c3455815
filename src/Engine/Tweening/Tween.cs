using System.Runtime.CompilerServices;

namespace Quorvanta.Engine.Tweening;

public enum LoopKind { Restart, Yoyo }

/// <summary>
/// Motion over time. It starts with the next frame and ends by itself when its target is destroyed. A killed tween never
/// completes: its callback is not called, and awaiting it ends as a cancellation.
/// </summary>
public abstract class Tween
{
    /// <summary>As a loop count.</summary>
    public const int Endless = -1;

    private TaskCompletionSource? _end;
    private CancellationToken _owner;
    private Action? _onStart;
    private Action? _onUpdate;
    private Action? _onComplete;
    private Action? _onKill;
    private float _delay;
    private int _loops = 1;
    private LoopKind _loopKind;
    private int _cycle;
    private double _elapsed;
    private bool _hasBegun;
    private bool _isAtEnd;
    private bool _isUnscaled;
    private bool _hasEnded;
    private bool _isCompleting;

    private protected Tween()
    {
        BeganInFrame = App.Current.Time.Frame;
        App.Current.Tweens.Add(this);
    }

    public object? Target { get; private set; }
    public object? Id { get; private set; }

    /// <summary>Neither completed nor killed.</summary>
    public bool IsActive => !_hasEnded && !IsOrphaned;

    internal long BeganInFrame { get; }
    internal bool IsNested { get; set; }
    internal bool HasEnded => _hasEnded;
    internal bool IsUnderWay => _hasBegun && !_isAtEnd;
    internal bool IsEndless => _loops < 0;
    internal float TotalSeconds => _delay + CycleSeconds * Math.Max(1, _loops);

    private protected abstract float CycleSeconds { get; }

    private bool IsOrphaned =>
        _owner.IsCancellationRequested || Target is SceneObject { IsDestroyed: true } or Component { IsDestroyed: true };

    public static Tween Float(float from, float to, float seconds, Action<float> set, Ease? ease = null) =>
        new ValueTween<float>(() => from, _ => to, set, float.Lerp, seconds, ease);

    public static Tween Int(int from, int to, float seconds, Action<int> set, Ease? ease = null) =>
        new ValueTween<int>(() => from, _ => to, set, (a, b, t) => (int)Math.Round(a + ((double)b - a) * t), seconds, ease);

    /// <summary>From whatever the value is when the tween begins to move.</summary>
    public static Tween Float(Func<float> get, float to, float seconds, Action<float> set, Ease? ease = null) =>
        new ValueTween<float>(get, _ => to, set, float.Lerp, seconds, ease);

    public static Tween Vector(Func<Vector2> get, Vector2 to, float seconds, Action<Vector2> set, Ease? ease = null) =>
        new ValueTween<Vector2>(get, _ => to, set, Vector2.Lerp, seconds, ease);

    public static Tween After(float seconds, Action callback) => Sequence().AppendInterval(seconds).OnComplete(callback);

    public static Sequence Sequence() => new();

    /// <summary>Ends the tweens that have this target or this id, where they stand or (<paramref name="complete"/>) at their end.</summary>
    public static void KillAll(object targetOrId, bool complete = false) => App.Current.Tweens.Kill(targetOrId, complete);

    public static bool IsRunning(object targetOrId) => App.Current.Tweens.IsRunning(targetOrId);

    public Tween Delayed(float seconds) => With(ref _delay, seconds);

    public Tween Looped(int count = Endless, LoopKind kind = LoopKind.Restart) => With(ref _loops, count).With(ref _loopKind, kind);

    /// <summary>Runs on real time, whatever the time scale.</summary>
    public Tween Unscaled(bool unscaled = true) => With(ref _isUnscaled, unscaled);

    /// <summary>
    /// Kills the tween with its owner: pass a component's <c>WhileEnabled</c> or <c>WhileAlive</c>, or the token of the work.
    /// </summary>
    public Tween BoundTo(CancellationToken owner) => With(ref _owner, owner);

    public Tween WithTarget(object target)
    {
        Target = target;
        return this;
    }

    public Tween WithId(object id)
    {
        Id = id;
        return this;
    }

    public Tween OnStart(Action callback) => With(ref _onStart, _onStart + callback);

    public Tween OnUpdate(Action callback) => With(ref _onUpdate, _onUpdate + callback);

    public Tween OnComplete(Action callback) => With(ref _onComplete, _onComplete + callback);

    public Tween OnKill(Action callback) => With(ref _onKill, _onKill + callback);

    public void Kill()
    {
        if (_hasEnded)
            return;
        _hasEnded = true;
        _isAtEnd = false;
        KillNested();
        _onKill?.Invoke();
        _end?.TrySetCanceled();
    }

    /// <summary>Jumps to the end and completes. An endless tween has none, and is killed.</summary>
    public void Complete()
    {
        // The jump runs the callbacks, and one of them may be what asked for it.
        if (_isCompleting)
            return;
        _isCompleting = true;
        if (IsActive && !IsEndless)
            Seek(double.MaxValue);
        Kill();
    }

    public Task AsTask()
    {
        if (IsOrphaned)
            Kill();
        if (_hasEnded)
            return _isAtEnd ? Task.CompletedTask : Task.FromCanceled(new CancellationToken(true));
        if (_end is null)
        {
            _end = new TaskCompletionSource();
            CancellationTokenRegistration watch = _owner.Register(Kill);
            _end.Task.ContinueWith(
                _ => watch.Unregister(), CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
        }

        return _end.Task;
    }

    public TaskAwaiter GetAwaiter() => AsTask().GetAwaiter();

    internal void Advance(GameTime time)
    {
        if (IsOrphaned)
            Kill();
        else
            Seek(_elapsed += _isUnscaled ? time.UnscaledDelta : time.Delta);
    }

    internal void Seek(double seconds)
    {
        seconds -= _delay;
        if (_hasEnded || (seconds < 0 && !_hasBegun))
            return;
        if (!_hasBegun)
        {
            _hasBegun = true;
            Begin();
            _onStart?.Invoke();
        }

        float length = CycleSeconds;
        bool isAtEnd = !IsEndless && seconds >= length * _loops - 1e-4;
        int cycle = isAtEnd ? _loops - 1 : length > 0 ? (int)(Math.Max(0, seconds) / length) : 0;
        float within = isAtEnd ? length : (float)Math.Max(0, seconds - (double)cycle * length);
        if (cycle > _cycle)
        {
            Play(length);
            if (_loopKind == LoopKind.Restart)
                RewindCycle();
        }

        _cycle = cycle;
        Play(within);
        if (!_hasEnded)
            _onUpdate?.Invoke();
        if (_hasEnded || isAtEnd == _isAtEnd)
            return;

        _isAtEnd = isAtEnd;
        if (isAtEnd)
            Finish();
    }

    /// <summary>Lets a nested tween play again, from the values it first began with.</summary>
    internal void Rewind()
    {
        _cycle = 0;
        _isAtEnd = false;
        RewindCycle();
    }

    private protected virtual void Begin()
    {
    }

    private protected virtual void RewindCycle()
    {
    }

    private protected virtual void KillNested()
    {
    }

    private protected abstract void Apply(float secondsIntoCycle);

    /// <summary>Does nothing once a callback has ended the tween.</summary>
    private void Play(float secondsIntoCycle)
    {
        if (!_hasEnded)
            Apply(_loopKind == LoopKind.Yoyo && _cycle % 2 == 1 ? CycleSeconds - secondsIntoCycle : secondsIntoCycle);
    }

    private void Finish()
    {
        _hasEnded = !IsNested;
        try
        {
            _onComplete?.Invoke();
        }
        finally
        {
            _end?.TrySetResult();
        }
    }

    private Tween With<T>(ref T setting, T value)
    {
        setting = value;
        return this;
    }
}
