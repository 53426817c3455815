using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvanta.Engine.Storage;

/// <summary>One SQLite file in the player's data folder. All work on it runs off the caller's thread, one job after another.</summary>
public sealed class SqliteMedium(string folder, Action<string> logError) : IStoreMedium
{
    public const string FileName = "player.db";
    public const string KeyFileName = "player.key";

    private const string SelectRows = "SELECT encrypted, name, value FROM entries";

    private readonly string _path = Path.Combine(folder, FileName);
    private readonly string _keyPath = Path.Combine(folder, KeyFileName);
    private readonly Dictionary<RowKey, object?> _unwritten = [];
    private Task _lastJob = Task.CompletedTask;
    private SqliteConnection? _connection;

    /// <summary>Set while a first start has found no room for the store; the first write that does creates it.</summary>
    private byte[]? _keyOfUncreatedStore;

    public Task<StoreContents> OpenAsync()
    {
        Task<StoreContents> opening = Task.Run(Open);
        _lastJob = opening;
        return opening;
    }

    public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable) => Enqueue(() => Write(changes, durable));

    public Task CloseAsync() => Enqueue(() => _connection?.Dispose());

    private Task Enqueue(Action job) => _lastJob = _lastJob.ContinueWith(_ => job(), TaskScheduler.Default);

    // Not a full disk or a lock, which pass. SQLITE_ERROR is what a garbled header or schema makes of our fixed statements.
    private static bool IsDamage(Exception failure) =>
        failure is InvalidDataException or SqliteException { SqliteErrorCode: SQLITE_ERROR or SQLITE_CORRUPT or SQLITE_NOTADB };

    private StoreContents Open()
    {
        bool isNew = !File.Exists(_path);
        byte[] key = InstallationKey.Create();
        var rows = new Dictionary<RowKey, object>();
        try
        {
            Directory.CreateDirectory(folder);
            key = InstallationKey.LoadOrCreate(_keyPath, isExpected: !isNew, logError);
            Connect(_path);
            Read(SelectRows, rows);
        }
        catch (Exception e) when (IsDamage(e))
        {
            rows = Rebuild(e);
        }
        catch (Exception e) when (isNew && e is IOException or SqliteException { SqliteErrorCode: SQLITE_FULL or SQLITE_IOERR })
        {
            // Only a newcomer may play on: for anyone else an empty store would pass for their progress.
            logError($"[Store] The player's data stays in memory until the disk has room: {e.Message}");
            _keyOfUncreatedStore = key;
        }

        return new StoreContents(rows, key);
    }

    private void Connect(string path)
    {
        try
        {
            Connect(path, lockingMode: "NORMAL");
        }
        catch (SqliteException e) when (e.SqliteErrorCode is SQLITE_IOERR)
        {
            // A full disk has no room for the log's index. Holding the file alone, SQLite keeps that index in memory.
            Connect(path, lockingMode: "EXCLUSIVE");
        }
    }

    private void Connect(string path, string lockingMode)
    {
        _connection?.Dispose();
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        _connection.Open();

        // One by one: after a statement that answers a row, the failures of later ones in the same command are swallowed.
        Execute($"PRAGMA locking_mode = {lockingMode}");
        Execute("PRAGMA journal_mode = WAL");
        Execute("PRAGMA synchronous = NORMAL");
        Execute("""
            CREATE TABLE IF NOT EXISTS entries (
                encrypted INTEGER NOT NULL, name TEXT NOT NULL, value NOT NULL, PRIMARY KEY (encrypted, name));
            """);
    }

    private void Read(string query, Dictionary<RowKey, object> rows)
    {
        using SqliteCommand select = Command(query);
        using SqliteDataReader reader = select.ExecuteReader();
        while (reader.Read())
        {
            if (reader[0] is not long encrypted || reader[1] is not string name || reader[2] is not { } value || value is DBNull)
                throw new InvalidDataException("A row is garbled.");
            rows[new RowKey(encrypted != 0, name)] = value;
        }
    }

    /// <summary>Sets the damaged file aside and starts a new one with the rows that can still be read, which it answers.</summary>
    private Dictionary<RowKey, object> Rebuild(Exception damage)
    {
        // A scan ends at the first bad page, so one comes from either end.
        var rescued = new Dictionary<RowKey, object>();
        foreach (string query in new[] { $"{SelectRows} ORDER BY rowid DESC", SelectRows })
        {
            try
            {
                Read(query, rescued);
            }
            catch (Exception e) when (IsDamage(e))
            {
                damage = e;
            }
        }

        foreach ((RowKey key, object value) in rescued)
            _unwritten.TryAdd(key, value);

        // The old file stays in its place until the new one is whole: a kill or a full disk must not leave an empty store.
        string draft = _path + "~", aside = _path + ".damaged";
        try
        {
            File.Delete(draft);
            Connect(draft);
            Execute("PRAGMA journal_mode = DELETE"); // only the one file is moved, so nothing may wait in a log beside it
            WriteUnwritten(durable: true);
            _connection!.Dispose();
            if (File.Exists(_path + "-wal"))
                File.Move(_path + "-wal", aside + "-wal", overwrite: true);
            File.Replace(draft, _path, aside);
        }
        finally
        {
            Connect(_path);
        }

        logError($"[Store] The player's data was damaged and is set aside; {rescued.Count} values were rescued: {damage.Message}");
        return rescued;
    }

    private void Write(IReadOnlyDictionary<RowKey, object?> changes, bool durable)
    {
        // What a full disk refused goes with the next write: a later frame must not be stored without an earlier one.
        foreach ((RowKey key, object? value) in changes)
            _unwritten[key] = value;

        if (_keyOfUncreatedStore is not null)
        {
            AtomicFile.Write(_keyPath, _keyOfUncreatedStore);
            Connect(_path);
            _keyOfUncreatedStore = null;
        }

        try
        {
            WriteUnwritten(durable);
        }
        catch (Exception e) when (IsDamage(e))
        {
            // Opening never touches the index. Left damaged, it would refuse the writes of every run to come.
            Rebuild(e);
        }
    }

    private void WriteUnwritten(bool durable)
    {
        Execute(durable ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
        using SqliteTransaction transaction = _connection!.BeginTransaction();
        using SqliteCommand upsert = Command("INSERT OR REPLACE INTO entries VALUES ($encrypted, $name, $value)");
        using SqliteCommand delete = Command("DELETE FROM entries WHERE encrypted = $encrypted AND name = $name");
        foreach ((RowKey key, object? value) in _unwritten)
        {
            SqliteCommand command = value is null ? delete : upsert;
            command.Parameters.Clear();
            command.Parameters.AddWithValue("$encrypted", key.IsEncrypted);
            command.Parameters.AddWithValue("$name", key.Name);
            if (value is not null)
                command.Parameters.AddWithValue("$value", value);
            command.ExecuteNonQuery();
        }

        // SQLite syncs only a transaction that wrote something, and earlier ones may still wait in the system's cache.
        if (durable)
            Execute("PRAGMA user_version = 1");
        transaction.Commit();
        _unwritten.Clear();
    }

    private void Execute(string sql)
    {
        using SqliteCommand command = Command(sql);
        command.ExecuteNonQuery();
    }

    private SqliteCommand Command(string sql)
    {
        SqliteCommand command = _connection!.CreateCommand();
        command.CommandText = sql;
        return command;
    }
}
