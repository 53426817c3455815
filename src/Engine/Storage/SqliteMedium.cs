using Microsoft.Data.Sqlite;

namespace Quorvanta.Engine.Storage;

/// <summary>One SQLite file in the player's data folder. All work on it runs off the caller's thread, one job after another.</summary>
public sealed class SqliteMedium(string folder, Action<string> logError) : IStoreMedium
{
    public const string FileName = "player.db";
    public const string KeyFileName = "player.key";

    private const int SqliteCorrupt = 11;
    private const int SqliteNotADatabase = 26;

    private readonly string _path = Path.Combine(folder, FileName);
    private readonly Dictionary<RowKey, object?> _unwritten = [];
    private Task _lastJob = Task.CompletedTask;
    private SqliteConnection? _connection;

    public Task<StoreContents> OpenAsync()
    {
        Task<StoreContents> opening = Task.Run(Open);
        _lastJob = opening;
        return opening;
    }

    public Task WriteAsync(IReadOnlyDictionary<RowKey, object?> changes, bool durable) => Enqueue(() => Write(changes, durable));

    public Task CloseAsync() => Enqueue(() => _connection?.Dispose());

    private Task Enqueue(Action job) => _lastJob = _lastJob.ContinueWith(_ => job(), TaskScheduler.Default);

    private StoreContents Open()
    {
        Directory.CreateDirectory(folder);
        byte[] key = InstallationKey.LoadOrCreate(Path.Combine(folder, KeyFileName), logError);
        try
        {
            return new StoreContents(ConnectAndRead(), key);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is SqliteCorrupt or SqliteNotADatabase)
        {
            logError($"[Store] The player's data cannot be read and was set aside: {e.Message}");
            _connection?.Dispose();
            foreach (string file in new[] { _path, _path + "-wal", _path + "-shm" }.Where(File.Exists))
                File.Move(file, file + ".damaged", overwrite: true);
            return new StoreContents(ConnectAndRead(), key);
        }
    }

    private Dictionary<RowKey, object> ConnectAndRead()
    {
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = _path, Pooling = false }.ToString());
        _connection.Open();
        Execute("""
            PRAGMA journal_mode = WAL;
            PRAGMA synchronous = NORMAL;
            CREATE TABLE IF NOT EXISTS entries (
                encrypted INTEGER NOT NULL, name TEXT NOT NULL, value NOT NULL, PRIMARY KEY (encrypted, name));
            """);

        using SqliteCommand select = Command("SELECT encrypted, name, value FROM entries");
        using SqliteDataReader reader = select.ExecuteReader();
        var rows = new Dictionary<RowKey, object>();
        while (reader.Read())
            rows[new RowKey(reader.GetBoolean(0), reader.GetString(1))] = reader.GetValue(2);
        return rows;
    }

    private void Write(IReadOnlyDictionary<RowKey, object?> changes, bool durable)
    {
        // What a full disk refused goes with the next write: a later frame must not be stored without an earlier one.
        foreach ((RowKey key, object? value) in changes)
            _unwritten[key] = value;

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
