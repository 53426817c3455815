using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvanta.Services;

/// <summary>
/// What the services remember, as texts by shelf and key. It is a file apart from the player's data, as a server's would be,
/// and is opened only when an endpoint needs it.
/// </summary>
public sealed class ServiceStore(string path) : IDisposable
{
    private readonly Lock _gate = new();
    private SqliteConnection? _connection;

    public static ServiceStore InMemory() => new(":memory:");

    public string? Get(string shelf, string key) =>
        Run("SELECT value FROM entries WHERE shelf = $shelf AND key = $key", command => (string?)command.ExecuteScalar(), shelf, key);

    public void Set(string shelf, string key, string value) =>
        Run("REPLACE INTO entries VALUES ($shelf, $key, $value)", command => command.ExecuteNonQuery(), shelf, key, value);

    /// <summary>False, and nothing changes, when the key is taken.</summary>
    public bool TryAdd(string shelf, string key, string value) =>
        Run("INSERT OR IGNORE INTO entries VALUES ($shelf, $key, $value)", command => command.ExecuteNonQuery(), shelf, key, value) == 1;

    public void Delete(string shelf, string key) =>
        Run("DELETE FROM entries WHERE shelf = $shelf AND key = $key", command => command.ExecuteNonQuery(), shelf, key);

    /// <summary>All that <paramref name="work"/> writes is kept, or none of it: also when it throws. Transactions may nest.</summary>
    public T Transaction<T>(Func<T> work)
    {
        lock (_gate)
        {
            Execute("SAVEPOINT work");
            try
            {
                T result = work();
                Execute("RELEASE work");
                return result;
            }
            catch
            {
                Undo();
                throw;
            }
        }
    }

    /// <summary>The values of a shelf, in the order they were last written.</summary>
    public List<string> Values(string shelf) => Run("SELECT value FROM entries WHERE shelf = $shelf ORDER BY rowid", ReadTexts, shelf);

    public void Dispose()
    {
        lock (_gate)
            _connection?.Dispose();
    }

    private static List<string> ReadTexts(SqliteCommand command)
    {
        List<string> texts = [];
        using SqliteDataReader rows = command.ExecuteReader();
        while (rows.Read())
            texts.Add(rows.GetString(0));
        return texts;
    }

    private void Execute(string sql) => Run(sql, command => command.ExecuteNonQuery(), shelf: "");

    private void Undo()
    {
        // After some failures, a full disk for one, SQLite has rolled back by itself.
        if (_connection is not null && SQLitePCL.raw.sqlite3_get_autocommit(_connection.Handle) == 0)
            Execute("ROLLBACK TO work; RELEASE work");
    }

    private T Run<T>(string sql, Func<SqliteCommand, T> execute, string shelf, string key = "", string value = "")
    {
        lock (_gate)
        {
            using SqliteCommand command = (_connection ??= Open()).CreateCommand();
            command.CommandText = sql;
            command.Parameters.AddWithValue("$shelf", shelf);
            command.Parameters.AddWithValue("$key", key);
            command.Parameters.AddWithValue("$value", value);
            return execute(command);
        }
    }

    private SqliteConnection Open()
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);

        try
        {
            return Connect();
        }
        catch (SqliteException e) when (e.SqliteErrorCode is SQLITE_ERROR or SQLITE_CORRUPT or SQLITE_NOTADB)
        {
            Console.Error.WriteLine($"[Services] Their data was damaged; it is set aside and begun anew: {e.Message}");
            File.Move(path, path + ".damaged", overwrite: true);
            File.Delete(path + "-wal");
            return Connect();
        }
    }

    private SqliteConnection Connect()
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            connection.Open();

            // One by one: after a statement that answers a row, the failures of later ones in the same command are swallowed.
            Ask("PRAGMA journal_mode = WAL");
            Ask("PRAGMA synchronous = NORMAL");
            Ask("""
                CREATE TABLE IF NOT EXISTS entries (shelf TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (shelf, key));
                """);
            Ask("SELECT shelf, key, value FROM entries LIMIT 1");
            return Ask("PRAGMA quick_check(1)") is string verdict and not "ok"
                ? throw new SqliteException(verdict, SQLITE_CORRUPT)
                : connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }

        object? Ask(string sql)
        {
            using var command = new SqliteCommand(sql, connection);
            return command.ExecuteScalar();
        }
    }
}
