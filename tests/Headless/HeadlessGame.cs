using System.Collections.Concurrent;
using System.Diagnostics;
using Quorvanta.Desktop;
using Quorvanta.Game.Startup;

namespace Quorvanta.Headless;

/// <summary>
/// The real game without window, sound device or network. Time moves only when the test says so. Use it from synchronous
/// tests: what would be awaited goes through <see cref="Await{T}"/>, which runs the frames that it needs.
/// </summary>
public sealed partial class HeadlessGame : IDisposable
{
    private static readonly TimeSpan FrameLength = TimeSpan.FromTicks(166_667);
    private static readonly TimeSpan LongestOutsideWork = TimeSpan.FromMinutes(2);

    private readonly ConcurrentQueue<Exception> _failures = new();
    private readonly List<AnalyticsEvent> _events = [];
    private readonly bool _ownsMachine;
    private readonly Action? _awaitWindowFrame;
    private bool _isNewcomer;

    private HeadlessGame(TestMachine? machine)
    {
        _ownsMachine = machine is null;
        Machine = machine ?? new TestMachine();
        Boot();
    }

    private HeadlessGame(App app, Action awaitFrame) => (App, _awaitWindowFrame, Machine) = (app, awaitFrame, null!);

    /// <summary>Where a window would draw. Tells how much real time the frame took.</summary>
    public event Action<TimeSpan>? FrameRan;

    public TestMachine Machine { get; }
    public App App { get; private set; } = null!;

    /// <summary>Unless set, an exception that the game only logged fails the test in the frame where it happens.</summary>
    public bool ExpectsFailures { get; set; }

    public IEnumerable<string> Errors => App.Console.Lines.Where(line => line.Level == ConsoleLevel.Error).Select(line => line.Text);

    /// <summary>The analytics events of this run, oldest first, with only the properties that their senders gave them.</summary>
    public IReadOnlyList<AnalyticsEvent> Events => _events;

    /// <summary>The engine alone, with an empty stage.</summary>
    public static HeadlessGame StartEmpty(TestMachine? machine = null) => new(machine);

    /// <summary>The game before its first frame. Only here does a new player meet the language question.</summary>
    public static HeadlessGame Launch(TestMachine? machine = null)
    {
        var game = new HeadlessGame(machine) { _isNewcomer = true };
        game.StartGame();
        return game;
    }

    /// <summary>The game on the first screen after the splash, for a player who has had the language question.</summary>
    public static HeadlessGame Start(TestMachine? machine = null)
    {
        var game = new HeadlessGame(machine);
        game.StartGame();
        game.PassSplash();
        return game;
    }

    /// <summary>The same eyes and hands for a game that runs in its real window. It has no <see cref="Machine"/>.</summary>
    /// <param name="awaitFrame">Lets the window run one frame, and holds it again.</param>
    public static HeadlessGame Attach(App app, Action awaitFrame) => new(app, awaitFrame);

    public T Get<T>() where T : class
    {
        App.MakeCurrent();
        return App.Service<T>();
    }

    /// <summary>Ends the game and starts it again on the same machine. A killed game keeps only what its frames had committed.</summary>
    public void Restart(bool kill = false)
    {
        if (!kill)
            Quit();
        DisposeApp();
        Boot();
        StartGame();
        PassSplash();
    }

    /// <summary>As closing the window does.</summary>
    public void Quit()
    {
        App.MakeCurrent();
        App.Quit();
        AdvanceUntil(() => App.ExitCode is not null, realTime: Machine.Medium is not Engine.Storage.MemoryMedium);
    }

    public void Frame(int count = 1)
    {
        for (int i = 0; i < count; i++)
            RunFrame(FrameLength);
    }

    public void Advance(double seconds) => Frame((int)Math.Round(seconds / FrameLength.TotalSeconds));

    public void Advance(TimeSpan time) => Advance(time.TotalSeconds);

    /// <param name="realTime">
    /// For what happens outside the game, such as a real socket: the clock then runs no faster than a real one.
    /// </param>
    public void AdvanceUntil(Func<bool> condition, double mostSeconds = 30, bool realTime = false,
        [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(condition))] string awaited = "")
    {
        for (int frames = 0; !condition(); frames++)
        {
            if (frames * FrameLength.TotalSeconds > mostSeconds)
                throw new TimeoutException($"Not within {mostSeconds} s: {awaited}\n{Describe()}");
            if (realTime)
                Thread.Sleep(FrameLength);
            Frame();
        }
    }

    public void Await(Task task, double mostSeconds = 30, bool realTime = false)
    {
        AdvanceUntil(() => task.IsCompleted, mostSeconds, realTime);
        task.GetAwaiter().GetResult();
    }

    public T Await<T>(Task<T> task, double mostSeconds = 30, bool realTime = false)
    {
        Await((Task)task, mostSeconds, realTime);
        return task.Result;
    }

    public void Resize(int pixelWidth, int pixelHeight) => Do(() => App.Stage.Resize(pixelWidth, pixelHeight));

    public void Minimise() => Do(() => App.SetPaused(true));

    public void Restore() => Do(() => App.SetPaused(false));

    public void SetFocus(bool focused) => Do(() => App.SetFocus(focused));

    public void Dispose()
    {
        DisposeApp();
        if (_ownsMachine)
            Machine.Dispose();
    }

    /// <summary>Background jobs may still be drawing with what it frees.</summary>
    private void DisposeApp()
    {
        AwaitBackgroundJobs();
        App.Dispose();
    }

    private void Boot()
    {
        App = Machine.Boot();
        _events.Clear();
        Analytics.Tracked += _events.Add;
        App.FailureReported += _failures.Enqueue;

        // The game only warns of an event that it had to throw away, and no test would notice.
        App.Console.LineWritten += line =>
        {
            if (line.Text.StartsWith("[Velmora.Analytics] Event rejected", StringComparison.Ordinal))
                _failures.Enqueue(new InvalidOperationException(line.Text));
        };
    }

    private void StartGame()
    {
        if (!_isNewcomer)
            PlayerPrefsUtility.SetDate("language_question", Machine.Clock.GetUtcNow().Date);
        if (!_isNewcomer && !Machine.PointsAtChallenge)
            PlayerPrefsUtility.SetDate("monthly_challenge_tutorial", Machine.Clock.GetUtcNow().Date);
        if (!_isNewcomer && !Machine.PointsAtProfile)
            PlayerPrefsUtility.SetDate("profile_tutorial", Machine.Clock.GetUtcNow().Date);
        Composition.StartGame(App);
    }

    private void PassSplash() =>
        AdvanceUntil(() => App.Services is not null && Get<IUiManager>().CurrentMain is not ("" or ViewNames.SplashScreen),
            awaited: "the splash ends");

    private void RunFrame(TimeSpan length)
    {
        if (_awaitWindowFrame is not null)
        {
            _awaitWindowFrame();
            return;
        }

        App.MakeCurrent();
        AwaitBackgroundJobs();
        Machine.Clock.Advance(length);
        long start = Stopwatch.GetTimestamp();
        App.RunFrame();
        FrameRan?.Invoke(Stopwatch.GetElapsedTime(start));
        if (!ExpectsFailures && _failures.TryDequeue(out Exception? failure))
            throw new InvalidOperationException("The game reported a failure.", failure);
    }

    private void Do(Action hostEvent)
    {
        App.MakeCurrent();
        hostEvent();
        Frame();
    }

    private void AwaitBackgroundJobs()
    {
        if (App.HasBackgroundJobs && !SpinWait.SpinUntil(() => !App.HasBackgroundJobs, LongestOutsideWork))
            throw new TimeoutException("A background job does not end. Does it wait for a frame?");
    }
}
