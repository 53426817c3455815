/*
 * Holds the frame loop's pending waits as tasks, each with a due frame, a due time or a condition.
 * Wait adds them; ResumeDue and ResumeEndOfFrame each take only their own kinds through Resume,
 * which completes those that are due and then drops the completed ones. Cancelling a token
 * completes its task at once, but the entry stays in the list until the next Resume.
 */
namespace Quorvanta.Engine.Waiting;

internal enum WaitKind { Frames, GameSeconds, RealSeconds, Condition, EndOfFrame }

/// <summary>The waits of one game, resumed in the order in which they began.</summary>
internal sealed class WaitList(GameTime time)
{
    /// <summary>Thirty frames of a sixtieth must make half a second, whatever the rounding.</summary>
    private const double Tolerance = 1e-4;

    private readonly List<Waiter> _waiters = [];

    public bool CountsFrames => _waiters.Exists(static waiter => waiter.Kind is WaitKind.Frames or WaitKind.EndOfFrame);

    /// <summary>
    /// Infinite without a running delay, negative when one is overdue. Game seconds are divided by
    /// the scale: 3 left at scale 2 count as 1.5.
    /// </summary>
    public double SecondsToNextDelay
    {
        get
        {
            double soonest = double.PositiveInfinity;
            foreach (Waiter waiter in _waiters)
            {
                if (waiter.Kind == WaitKind.RealSeconds)
                    soonest = Math.Min(soonest, waiter.Due - time.RealNow);
                else if (waiter.Kind == WaitKind.GameSeconds && time.Delta > 0 && time.Scale > 0)
                    soonest = Math.Min(soonest, (waiter.Due - time.Now) / time.Scale);
            }

            return soonest;
        }
    }

    public Task Add(WaitKind kind, double due, Func<bool>? condition, CancellationToken cancel)
    {
        if (cancel.IsCancellationRequested)
            return Task.FromCanceled(cancel);

        var waiter = new Waiter(kind, due, condition, time.Frame);
        waiter.Registration = cancel.UnsafeRegister(static (state, token) => ((Waiter)state!).TrySetCanceled(token), waiter);
        _waiters.Add(waiter);
        return waiter.Task;
    }

    public bool ResumeDue() => Resume(endOfFrame: false);

    public void ResumeEndOfFrame() => Resume(endOfFrame: true);

    public void CancelAll()
    {
        // A copy, because a cancelled task may run its continuation at once, and a wait added
        // there would break the enumeration.
        foreach (Waiter waiter in _waiters.ToArray())
            waiter.TrySetCanceled();
        _waiters.Clear();
    }

    private bool Resume(bool endOfFrame)
    {
        bool any = false;
        // The count is taken beforehand: waits added by continuations during the loop are left for
        // a later call.
        for (int i = 0, count = _waiters.Count; i < count; i++)
        {
            Waiter waiter = _waiters[i];
            if (waiter.Task.IsCompleted || waiter.Kind == WaitKind.EndOfFrame != endOfFrame)
                continue;
            try
            {
                if (!IsDue(waiter))
                    continue;
                // Does not block on a cancellation already running; TrySetResult then decides
                // which came first.
                waiter.Registration.Unregister();
                any |= waiter.TrySetResult();
            }
            catch (Exception e)
            {
                // A condition that throws fails only its own wait, and the loop goes on.
                waiter.Registration.Unregister();
                waiter.TrySetException(e);
            }
        }

        _waiters.RemoveAll(static waiter => waiter.Task.IsCompleted);
        return any;
    }

    /// <summary>
    /// Apart from end-of-frame waits, none is due in the frame it began, so even zero seconds last
    /// until another frame.
    /// </summary>
    private bool IsDue(Waiter waiter) => waiter.Kind switch
    {
        WaitKind.EndOfFrame => true,
        _ when waiter.BeganInFrame == time.Frame => false,
        WaitKind.Frames => time.Frame >= waiter.Due,
        WaitKind.GameSeconds => time.Now >= waiter.Due - Tolerance,
        WaitKind.RealSeconds => time.RealNow >= waiter.Due - Tolerance,
        _ => waiter.Condition!(),
    };

    private sealed class Waiter(WaitKind kind, double due, Func<bool>? condition, long beganInFrame) : TaskCompletionSource
    {
        public WaitKind Kind => kind;
        public double Due => due;
        public Func<bool>? Condition => condition;
        public long BeganInFrame => beganInFrame;
        public CancellationTokenRegistration Registration { get; set; }
    }
}
