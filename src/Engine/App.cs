using System.Collections.Concurrent;
using Quorvanta.Engine.Net;
using Quorvanta.Engine.Storage;
using SkiaSharp;

namespace Quorvanta.Engine;

/// <summary>One running game. Its host (the window or the headless player) feeds it input and calls <see cref="RunFrame"/>.</summary>
public sealed class App : IDisposable
{
    private static readonly AsyncLocal<App?> Running = new();
    private static readonly TimeSpan QuitBudget = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan AmbientInterval = TimeSpan.FromSeconds(1.0 / 30);
    private static readonly TimeSpan RestInterval = TimeSpan.FromSeconds(0.1);

    private readonly ConcurrentDictionary<Type, object> _shared = new();
    private readonly List<Func<CancellationToken, Task>> _lastSteps = [];
    private readonly SynchronizationContext? _outerContext = SynchronizationContext.Current;
    private readonly MainThreadQueue _queue;
    private readonly Renderer _renderer;
    private readonly Func<bool> _isNetworkReachable;
    private int _mainThreadId;
    private int _backgroundJobs;
    private long _lastJob;
    private bool _isBusy;
    private bool _hasDrawn;

    static App()
    {
        // What an observer throws would otherwise be printed past the log.
        R3.ObservableSystem.RegisterUnhandledExceptionHandler(failure => Current.ReportFailure(failure));

        // Only after this does Skia use the processor's wide instructions: gradients and scaling take a half to a quarter of the time.
        SKGraphics.Init();
    }

    /// <summary>Also makes the new game the current one, so it must be called from synchronous code.</summary>
    public App(AppOptions options)
    {
        Platform = options.Platform;
        Clock = options.Clock;
        Chance = options.Chance;
        _isNetworkReachable = options.IsNetworkReachable;
        ReachFromBrowser = options.ReachFromBrowser;
        Device = options.Device;
        DataFolder = options.DataFolder;
        Version = options.Version;
        IsDevelopmentBuild = options.IsDevelopmentBuild;
        Arguments = options.Arguments;
        Console = new GameConsole(options.ConsoleEcho);
        Time = new GameTime(Clock);
        _queue = new MainThreadQueue(this);
        MakeCurrent();
        Settings = options.Settings;
        Store = new Store(options.StoreMedium, Console.Error, Platform.Wake);
        Http = new Http(options.HttpHandler, Clock);
        Waits = new WaitList(Time);
        Stage = new Stage();
        Input = new PlayerInput(this);
        Assets = new AssetLoader(this, options.ContentFolder);
        Audio = new AudioMixer(options.AudioDevice, Clock, Assets.PathOf("audio"));
        _renderer = new Renderer(Stage);
    }

    /// <summary>After <see cref="Draw"/>: where a frame's cost can be read from inside the real program.</summary>
    public event Action? FrameDrawn;

    /// <summary>The system is short of memory.</summary>
    public event Action? LowMemory;

    /// <summary>A second start of the program handed its arguments over.</summary>
    public event Action<IReadOnlyList<string>>? ArgumentsReceived;

    /// <summary>An exception that nobody caught or awaited. It is on the console already. May come from any thread.</summary>
    public event Action<Exception>? FailureReported;

    public static App Current => Running.Value ?? throw new InvalidOperationException("No game is running here.");

    public IPlatform Platform { get; }
    public TimeProvider Clock { get; }
    public Random Chance { get; }
    public GameTime Time { get; }
    public Stage Stage { get; }
    public PlayerInput Input { get; }
    public AssetLoader Assets { get; }
    public AudioMixer Audio { get; }
    public GameConsole Console { get; }
    public Settings Settings { get; }
    public Store Store { get; }
    public Http Http { get; }
    public Func<Uri, BrowserPage> ReachFromBrowser { get; }
    public DeviceFacts Device { get; }
    public string DataFolder { get; }
    public string Version { get; }
    public bool IsDevelopmentBuild { get; }
    public IReadOnlyList<string> Arguments { get; }

    /// <summary>The game's container: what <c>Construct</c> methods are filled from.</summary>
    public IServiceProvider? Services { get; set; }

    public int TargetFrameRate { get; set; } = 60;
    public bool IsPaused { get; private set; }
    public bool HasFocus { get; private set; } = true;
    public bool IsQuitting { get; private set; }

    /// <summary>Set once quitting has run to its end. The host then leaves its loop.</summary>
    public int? ExitCode { get; private set; }

    /// <summary>Whether the device says it has a network. Whether anything answers there is another question.</summary>
    public bool IsNetworkReachable => _isNetworkReachable();

    public bool IsMainThread => Environment.CurrentManagedThreadId == _mainThreadId;
    public bool HasBackgroundJobs => Volatile.Read(ref _backgroundJobs) > 0;

    /// <summary>How long after the start of the last frame the next one is due, unless input or posted work comes first.</summary>
    public TimeSpan FrameInterval
    {
        get
        {
            TimeSpan full = TimeSpan.FromSeconds(1.0 / TargetFrameRate);
            if (_queue.HasWork || (!IsPaused && (_isBusy || Tweens.HasFiniteTweens || Waits.CountsFrames || Lifecycle.HasStartsDue)))
                return full;

            // Drifting petals and a breathing button look the same at half the rate, and nobody watches a window in the background.
            TimeSpan pace = !IsPaused && HasFocus && (_hasDrawn || Tweens.HasTweens) ? AmbientInterval : RestInterval;
            return TimeSpan.FromSeconds(
                Math.Clamp(Waits.SecondsToNextDelay, full.TotalSeconds, Math.Max(pace.TotalSeconds, full.TotalSeconds)));
        }
    }

    internal WaitList Waits { get; }
    internal TweenRunner Tweens { get; } = new();
    internal Lifecycle Lifecycle { get; } = new();
    internal BitmapCache Bitmaps { get; } = new();

    /// <summary>The running game's one <typeparamref name="T"/>: where a static facade keeps its state.</summary>
    public static T Shared<T>() where T : class, new() => (T)Current._shared.GetOrAdd(typeof(T), static _ => new T());

    public static T Service<T>() where T : class => (T)Current.Resolve(typeof(T));

    /// <summary>Makes the calling thread this game's main thread and <see cref="Current"/> this game.</summary>
    public void MakeCurrent()
    {
        if (Running.Value != this)
            Running.Value = this;
        _mainThreadId = Environment.CurrentManagedThreadId;
        SynchronizationContext.SetSynchronizationContext(_queue);
    }

    public void RunFrame()
    {
        MakeCurrent();
        Time.Advance(asked: FrameInterval, IsPaused);
        _hasDrawn = false;
        _isBusy = false;

        // Before the input, which begins new jobs: they never end within the frame, however quick they are.
        _isBusy |= _queue.RunResults();

        // Whatever input or posted work changed, a waiting condition may want to see it in the very next frame.
        _isBusy |= Input.Dispatch();
        _isBusy |= _queue.RunPosted();
        Lifecycle.RunStarts();
        Lifecycle.RunUpdates();
        Tweens.Advance(this);
        _isBusy |= Waits.ResumeDue();
        Lifecycle.RunStarts();
        Lifecycle.RunLateUpdates();
        Lifecycle.RunLayout(Stage);
        Waits.ResumeEndOfFrame();
        Store.Commit();
    }

    /// <summary>Repaints what changed since the last call on a canvas that keeps its pixels, and answers where.</summary>
    public ReadOnlySpan<SKRectI> Draw(SKCanvas canvas, bool everything = false)
    {
        ReadOnlySpan<SKRectI> changed = _renderer.DrawChanges(canvas, everything);
        _hasDrawn = changed.Length > 0;
        Guard.RunEach(FrameDrawn);
        return changed;
    }

    /// <summary>The window's content as it stands now. The caller disposes it.</summary>
    public SKImage TakePicture()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Stage.PixelSize.Width, Stage.PixelSize.Height));
        _renderer.DrawCopy(surface.Canvas);
        return surface.Snapshot();
    }

    /// <summary>For motion made in <c>Update</c>: asks for the next frame at the full rate.</summary>
    public void KeepAwake() => _isBusy = true;

    /// <summary>Runs the action on the main thread in a later frame. Works from any thread.</summary>
    public void Post(Action action) => _queue.Post(static state => ((Action)state!)(), action);

    /// <summary>For work off the main thread: the headless player holds its clock until these jobs have ended.</summary>
    public Task<T> RunInBackground<T>(Func<T> work)
    {
        var result = new TaskCompletionSource<T>();
        long number = Interlocked.Increment(ref _lastJob);
        Interlocked.Increment(ref _backgroundJobs);
        ThreadPool.QueueUserWorkItem(_ =>
        {
            Action end;
            try
            {
                T value = work();
                end = () => result.SetResult(value);
            }
            catch (OperationCanceledException e)
            {
                end = () => result.SetCanceled(e.CancellationToken);
            }
            catch (Exception e)
            {
                end = () => result.SetException(e);
            }

            // Counted off only now, so that the next frame resumes whoever awaits the job.
            _queue.PostResult(number, end);
            Interlocked.Decrement(ref _backgroundJobs);
        });
        return result.Task;
    }

    public Task RunInBackground(Action work) => RunInBackground(() =>
    {
        work();
        return true;
    });

    public void ReportFailure(Exception failure)
    {
        Console.Error(failure.ToString());
        FailureReported?.Invoke(failure);
    }

    public void SetPaused(bool paused)
    {
        if (paused == IsPaused)
            return;
        IsPaused = paused;
        Audio.Suspended = paused;
        Input.CancelPointer();
        Lifecycle.Broadcast(component => component.NotifyPause(paused));
    }

    public void SetFocus(bool focused)
    {
        if (focused == HasFocus)
            return;
        HasFocus = focused;
        if (!focused)
            Input.CancelPointer();
        Lifecycle.Broadcast(component => component.NotifyFocus(focused));
    }

    public void ReportLowMemory() => Guard.RunEach(LowMemory);

    public void ReceiveArguments(IReadOnlyList<string> arguments) => Guard.RunEach(ArgumentsReceived, arguments);

    /// <summary>Registers a last step. All of them run side by side when the game quits, and share two seconds.</summary>
    public void OnQuit(Func<CancellationToken, Task> lastStep) => _lastSteps.Add(lastStep);

    /// <summary>Begins the one road out. Frames must go on until <see cref="ExitCode"/> is set.</summary>
    public void Quit(int exitCode = 0)
    {
        if (IsQuitting)
            return;
        IsQuitting = true;
        QuitAsync(exitCode).Forget();
    }

    public void Dispose()
    {
        MakeCurrent();
        Stage.Window.Destroy();
        Tweens.KillAll();
        Waits.CancelAll();
        (Services as IDisposable)?.Dispose();
        foreach (IDisposable state in _shared.Values.OfType<IDisposable>())
            state.Dispose();
        Audio.Dispose();
        Bitmaps.Dispose();
        Assets.Dispose();
        SynchronizationContext.SetSynchronizationContext(_outerContext is MainThreadQueue ? null : _outerContext);
    }

    internal object Resolve(Type service) =>
        Services?.GetService(service) ?? throw new InvalidOperationException($"No service {service.Name} is registered.");

    private async Task QuitAsync(int exitCode)
    {
        Lifecycle.Broadcast(component => component.NotifyQuit());
        using var budget = new CancellationTokenSource(QuitBudget, Clock);
        try
        {
            await Task.WhenAll(_lastSteps.ToArray().Select(async step => await step(budget.Token))).WaitAsync(budget.Token);
        }
        catch (OperationCanceledException)
        {
            Console.Warning("[App] A last step was still running when the time for quitting ran out.");
        }
        catch (Exception e)
        {
            ReportFailure(e);
        }

        // Not before: quitting may have begun in the middle of a frame whose writes belong together.
        await Wait.EndOfFrame();
        await Store.CloseAsync();
        ExitCode = exitCode;
    }
}
