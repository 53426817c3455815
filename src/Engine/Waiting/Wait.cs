using System.Runtime.CompilerServices;

namespace Quorvanta.Engine.Waiting;

/// <summary>Waiting on the frame loop, from the main thread. Cancelling ends a wait at once, so <c>finally</c> runs at once.</summary>
public static class Wait
{
    public static Task NextFrame(CancellationToken cancel = default) => Frames(1, cancel);

    public static Task Frames(int count, CancellationToken cancel = default) =>
        App.Current.Waits.Add(WaitKind.Frames, App.Current.Time.Frame + count, null, cancel);

    /// <summary>After this frame's late updates and layout.</summary>
    public static Task EndOfFrame(CancellationToken cancel = default) => App.Current.Waits.Add(WaitKind.EndOfFrame, 0, null, cancel);

    public static Task Seconds(double seconds, CancellationToken cancel = default) =>
        App.Current.Waits.Add(WaitKind.GameSeconds, App.Current.Time.Now + seconds, null, cancel);

    /// <summary>Goes on whatever the time scale, and while the window is minimised.</summary>
    public static Task RealSeconds(double seconds, CancellationToken cancel = default) =>
        App.Current.Waits.Add(WaitKind.RealSeconds, App.Current.Time.RealNow + seconds, null, cancel);

    /// <summary>Ends at once if the condition already holds; otherwise it is asked once a frame.</summary>
    public static Task Until(Func<bool> condition, CancellationToken cancel = default) =>
        !cancel.IsCancellationRequested && condition()
            ? Task.CompletedTask
            : App.Current.Waits.Add(WaitKind.Condition, 0, condition, cancel);

    /// <summary>Continues on the main thread: at once if already there.</summary>
    public static MainThreadSwitch MainThread() => new(App.Current);

    /// <summary>Lets a task run on unwatched. Its failure reaches the log; its cancellation is no failure.</summary>
    public static void Forget(this Task task)
    {
        if (task.IsCompletedSuccessfully)
            return;

        task.ContinueWith(
            static (failed, app) => ((App)app!).ReportFailure(failed.Exception!.InnerException!),
            App.Current,
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default);
    }

    public readonly struct MainThreadSwitch(App app) : INotifyCompletion
    {
        public bool IsCompleted => app.IsMainThread;

        public MainThreadSwitch GetAwaiter() => this;

        public void OnCompleted(Action continuation) => app.Post(continuation);

        public void GetResult()
        {
        }
    }
}
