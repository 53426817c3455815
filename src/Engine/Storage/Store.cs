namespace Quorvanta.Engine.Storage;

/// <summary>
/// The player's data: held in memory, usable from any thread, and written to its medium one frame at a time,
/// so that a kill keeps all of a frame's writes or none.
/// </summary>
public sealed class Store
{
    private readonly IStoreMedium _medium;
    private readonly Action<string> _logError;
    private readonly Action _requestFrame;
    private readonly Task<StoreContents> _opening;
    private readonly Lock _gate = new();
    private Dictionary<RowKey, object?> _changes = [];
    private TaskCompletionSource? _durableCommit;
    private Task _lastWrite = Task.CompletedTask;
    private bool _isCommitDue;
    private bool _isClosed;

    /// <param name="requestFrame">Wakes an idle loop, so that <see cref="Commit"/> is called soon.</param>
    public Store(IStoreMedium medium, Action<string> logError, Action requestFrame)
    {
        (_medium, _logError, _requestFrame) = (medium, logError, requestFrame);
        _opening = medium.OpenAsync();
        Plain = new PlainPreferences(this);
        Encrypted = new EncryptedPreferences(this, logError);
    }

    /// <summary>The medium refused a commit; its changes go with the next one. Raised on any thread.</summary>
    public event Action? WriteFailed;

    /// <summary>The medium is at work. It may be held up for long, by a program that has locked the file.</summary>
    public bool IsWriting => !_lastWrite.IsCompleted;

    /// <summary>Using the store before this has ended blocks until it has.</summary>
    public Task Opened => _opening;

    /// <summary>
    /// This run began with damaged or outdated data and took the spare copy instead. That holds everything up to the last start, quit or
    /// <see cref="CommitDurablyAsync"/>; what was written after it is lost, though a server may have seen it.
    /// </summary>
    public bool CameFromSpare => Contents.CameFromSpare;

    public Preferences Plain { get; }

    /// <summary>Shares no entry with <see cref="Plain"/>, even under the same key.</summary>
    public EncryptedPreferences Encrypted { get; }

    internal StoreContents Contents => _opening.GetAwaiter().GetResult();

    /// <summary>Makes the commit due at the end of this frame, as every write does. It never splits the frame's writes.</summary>
    public void Save()
    {
        lock (_gate)
        {
            if (_isCommitDue)
                return;
            _isCommitDue = true;
        }

        _requestFrame();
    }

    /// <summary>Ends when everything written up to the end of this frame would survive a loss of power; fails if it would not.</summary>
    public Task CommitDurablyAsync()
    {
        Task committed;
        lock (_gate)
        {
            ObjectDisposedException.ThrowIf(_isClosed, this);
            committed = (_durableCommit ??= new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)).Task;
        }

        Save();
        return committed;
    }

    /// <summary>
    /// <see cref="CommitDurablyAsync"/>, answering false when the disk refuses or the store is closed. What depends on the writes must
    /// then not leave the machine.
    /// </summary>
    /// <param name="report">Hears why. The store logs a refusal of the disk in any case.</param>
    public async Task<bool> TryCommitAsync(Action<Exception>? report = null)
    {
        try
        {
            await CommitDurablyAsync();
            return true;
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            report?.Invoke(e);
            return false;
        }
    }

    /// <summary>Hands the frame's writes to the medium. The loop calls this; the task never fails.</summary>
    public Task Commit()
    {
        lock (_gate)
        {
            _isCommitDue = false;
            return _isClosed || (_changes.Count == 0 && _durableCommit is null) ? Task.CompletedTask : Flush(_durableCommit is not null);
        }
    }

    /// <summary>The last commit. Later writes stay in memory.</summary>
    public Task CloseAsync()
    {
        lock (_gate)
        {
            if (_isClosed)
                return Task.CompletedTask;
            _isClosed = true;
            return Task.WhenAll(Flush(durable: true), _medium.CloseAsync());
        }
    }

    internal object? ReadRow(RowKey key)
    {
        Dictionary<RowKey, object> rows = Contents.Rows;
        lock (_gate)
            return rows.GetValueOrDefault(key);
    }

    internal void WriteRow(RowKey key, object? value)
    {
        Dictionary<RowKey, object> rows = Contents.Rows;
        lock (_gate)
        {
            if (Equals(rows.GetValueOrDefault(key), value))
                return;

            if (value is null)
                rows.Remove(key);
            else
                rows[key] = value;
            _changes[key] = value;
        }

        Save();
    }

    private Task Flush(bool durable)
    {
        Task write = _medium.WriteAsync(_changes, durable);
        TaskCompletionSource? waiting = _durableCommit;
        (_changes, _durableCommit) = ([], null);
        return _lastWrite = ReportAsync(write, waiting);
    }

    private async Task ReportAsync(Task write, TaskCompletionSource? waiting)
    {
        try
        {
            await write.ConfigureAwait(false);
            waiting?.SetResult();
        }
        catch (Exception e)
        {
            _logError($"[Store] The player's data could not be written: {e.Message}");
            waiting?.SetException(new IOException("The player's data could not be written.", e));
            WriteFailed?.Invoke();
        }
    }
}
