using Microsoft.Data.Sqlite;

namespace Quorvanta.Engine.Storage;

/// <summary>
/// A SQLite file in the player's data folder, its key, and a spare copy of both that takes over when either is damaged.
/// All work on them runs off the caller's thread, one job after another.
/// </summary>
public sealed class SqliteMedium(string folder, Action<string> logError) : IStoreMedium
{
    public const string FileName = "player.db";
    public const string KeyFileName = "player.key";
    public const string SpareFileName = "player.spare";

    private readonly StoreFile _file = new(Path.Combine(folder, FileName));
    private readonly string _keyPath = Path.Combine(folder, KeyFileName);
    private readonly string _sparePath = Path.Combine(folder, SpareFileName);
    private Task _lastJob = Task.CompletedTask;
    private int _writesDue;

    /// <summary>What the file should hold. The spare is made from this, so damage on the disk never reaches it.</summary>
    private StoreImage _image = new();
    private byte[] _key = [];

    // What a full or locked file refused goes with the next write: a later frame must not be stored without an earlier one.
    private readonly HashSet<RowKey> _unwritten = [];
    private bool _isKeyUnwritten;
    private bool _isFileUnwritten;

    private bool HasUnwritten => _isKeyUnwritten || _isFileUnwritten || _unwritten.Count > 0;

    public Task<StoreContents> OpenAsync()
    {
        Task<StoreContents> opening = _lastJob.ContinueWith(_ => Open(), TaskScheduler.Default);
        _lastJob = opening.ContinueWith(_ => WriteSpare(), default, TaskContinuationOptions.OnlyOnRanToCompletion, TaskScheduler.Default);
        return opening;
    }

    public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable)
    {
        Interlocked.Increment(ref _writesDue);
        return Enqueue(() =>
        {
            bool isLast = Interlocked.Decrement(ref _writesDue) == 0;
            if (_key.Length == 0)
                throw new InvalidOperationException("The store could not be opened.");

            foreach ((RowKey key, object? value) in changes)
                Change(key, value);

            // While one waits for a locked file, others gather. The last takes them along, or each would wait again.
            if (!durable && !isLast)
                return;

            try
            {
                WriteUnwritten(durable);
            }
            finally
            {
                // Before the write is reported: what has been confirmed to a server or a shop is in the spare too.
                if (durable)
                    WriteSpare();
            }
        });
    }

    public Task CloseAsync() => Enqueue(_file.Dispose);

    private static bool IsDiskFailure(Exception failure) => failure is IOException or UnauthorizedAccessException or SqliteException;

    private Task Enqueue(Action job) => _lastJob = _lastJob.ContinueWith(_ => job(), TaskScheduler.Default);

    private StoreContents Open()
    {
        _unwritten.Clear();
        _file.Dispose();
        byte[]? filedKey = FileInUse.Outwait(() => InstallationKey.Read(_keyPath));
        bool cameFromSpare = ChooseContents(filedKey, SpareCopy.Read(_sparePath, logError));
        _isKeyUnwritten = !_key.SequenceEqual(filedKey);
        if (!InstallationKey.IsMarkedIn(_image, _key))
        {
            (RowKey name, byte[] mark) = InstallationKey.Mark(_key);
            Change(name, mark);
        }

        try
        {
            if (HasUnwritten)
                WriteUnwritten(durable: false);
        }
        catch (Exception e) when (IsDiskFailure(e))
        {
            logError($"[Store] The player's data stays in memory until the disk takes it: {e.Message}");
        }

        return new StoreContents(new(_image.Rows), _key, cameFromSpare);
    }

    /// <summary>Settles rows and key, and answers whether they are the spare's. Rows of file and spare are never mixed.</summary>
    private bool ChooseContents(byte[]? filedKey, SpareCopy? spare)
    {
        bool isNewPlayer = spare is null && !File.Exists(_keyPath) && !Path.Exists(Path.Combine(folder, FileName));
        string? damage = null;
        try
        {
            _image = FileInUse.Outwait(_file.Read);
        }
        catch (Exception e) when (StoreFile.IsDamage(e))
        {
            (_image, damage) = (_file.Rescue(), e.Message);
        }

        // Neither an older file nor a rescued one can be relied on to hold a mark.
        byte[]? key = new[] { filedKey, spare?.Key }.OfType<byte[]>()
            .FirstOrDefault(candidate => _image.Generation == 0 || InstallationKey.IsMarkedIn(_image, candidate));

        if (spare is not null && (damage ?? WhyTheSpareIsBetter(spare, key)) is { } reason)
        {
            logError($"[Store] The player's data gives way to its spare copy: {reason}");
            (_image, _key, _isFileUnwritten) = (spare.Image, spare.Key, true);
            return true;
        }

        (_key, _isFileUnwritten) = (key ?? InstallationKey.Create(), damage is not null);
        if (isNewPlayer)
            return false;

        if (damage is not null)
            logError($"[Store] The player's data is damaged and has no spare copy; {_image.Rows.Count} values were rescued: {damage}");

        // Rows written under a lost key stay in the store, unseen, in case a backup brings the key back.
        if (key is null)
            logError("[Store] The installation key is missing or damaged, and has no spare copy. Encrypted values start afresh.");
        else if (key != filedKey)
            logError("[Store] The installation key is missing or damaged, and is replaced by its spare copy.");
        return false;
    }

    /// <summary>For a file that reads as sound. One whose log was damaged does: SQLite drops the commits without a word.</summary>
    private string? WhyTheSpareIsBetter(SpareCopy spare, byte[]? key) =>
        key is null ? "No key fits the file."
        : key.SequenceEqual(spare.Key) && _image.Generation < spare.Image.Generation ? "The file has lost its latest commits."
        : null;

    private void Change(RowKey key, object? value)
    {
        _image.Set(key, value);
        _unwritten.Add(key);
    }

    private void WriteUnwritten(bool durable)
    {
        if (_isKeyUnwritten)
        {
            InstallationKey.Write(_keyPath, _key);
            _isKeyUnwritten = false;
        }

        try
        {
            if (!_isFileUnwritten)
                _file.Write(_image, _unwritten, durable);
        }
        catch (Exception e) when (StoreFile.IsDamage(e))
        {
            // Opening never touches the index. Left damaged, it would refuse the writes of every run to come.
            logError($"[Store] The player's data is damaged on the disk, and is written anew: {e.Message}");
            _isFileUnwritten = true;
        }

        if (_isFileUnwritten)
            _file.Replace(_image, durable);
        _isFileUnwritten = false;
        _unwritten.Clear();
    }

    private void WriteSpare()
    {
        try
        {
            // What the file refuses may have no later write. The spare then counts as the newer one, and takes over at the next start.
            if (HasUnwritten)
                _image.Generation++;
            new SpareCopy(_image, _key).Write(_sparePath);
        }
        catch (Exception e) when (IsDiskFailure(e))
        {
            logError($"[Store] The spare copy could not be renewed: {e.Message}");
        }
    }
}
