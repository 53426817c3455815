namespace Quorvanta.Engine.Waiting;

/// <summary>Brings every <c>await</c> of the main thread back to it.</summary>
internal sealed class MainThreadQueue(App app) : SynchronizationContext
{
    private readonly Lock _gate = new();
    private readonly SortedList<long, (SendOrPostCallback Callback, object? State)> _results = [];
    private List<(SendOrPostCallback Callback, object? State)> _posted = [];
    private List<(SendOrPostCallback Callback, object? State)> _running = [];

    public bool HasWork
    {
        get
        {
            lock (_gate)
                return _posted.Count + _results.Count > 0;
        }
    }

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (_gate)
            _posted.Add((d, state));
        app.Platform.Wake();
    }

    /// <summary>For the end of a background job.</summary>
    public void PostResult(long job, Action deliver)
    {
        lock (_gate)
            _results.Add(job, (static state => ((Action)state!)(), deliver));
        app.Platform.Wake();
    }

    public override void Send(SendOrPostCallback d, object? state) =>
        throw new NotSupportedException("Nothing may block on the main thread.");

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Runs what was posted before this call; what that posts waits for the next one.</summary>
    public bool RunPosted()
    {
        lock (_gate)
            (_posted, _running) = (_running, _posted);
        return Run();
    }

    /// <summary>In the order in which the jobs began: which thread was faster must not decide how a game goes on.</summary>
    public bool RunResults()
    {
        lock (_gate)
        {
            _running.AddRange(_results.Values);
            _results.Clear();
        }

        return Run();
    }

    private bool Run()
    {
        bool any = _running.Count > 0;
        foreach (var work in _running)
            Guard.RunWith(work, static posted => posted.Callback(posted.State));
        _running.Clear();
        return any;
    }
}
