using System.Security.Cryptography;
using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvanta.Services;

/// <summary>
/// What the services remember, as texts by shelf and key. It is a file apart from the player's data, as a server's would be,
/// and is opened only when an endpoint needs it.
/// </summary>
/// <param name="isDurable">Each write is on the disk before it ends. Without that, a loss of power may cost the latest ones.</param>
public sealed class ServiceStore(string path, bool isDurable = false) : IDisposable
{
    public const string FileName = "services.db";

    private const string Columns = "shelf TEXT 1, key TEXT 2, value TEXT 0";
    private const string NewRow = "INTO entries VALUES ($shelf, $key, $value, checksum(CAST($shelf || $key || $value || 'text' AS BLOB)))";
    private const string RowChecksum = "checksum(CAST(shelf || key || value || typeof(value) AS BLOB))";

    private readonly Lock _gate = new();
    private SqliteConnection? _connection;

    public static ServiceStore InMemory() => new(":memory:");

    public string? Get(string shelf, string key) =>
        Run("SELECT value FROM entries WHERE shelf = $shelf AND key = $key", command => (string?)command.ExecuteScalar(), shelf, key);

    public void Set(string shelf, string key, string value) =>
        Run($"REPLACE {NewRow}", command => command.ExecuteNonQuery(), shelf, key, value);

    /// <summary>False, and nothing changes, when the key is taken.</summary>
    public bool TryAdd(string shelf, string key, string value) =>
        Run($"INSERT OR IGNORE {NewRow}", command => command.ExecuteNonQuery(), shelf, key, value) == 1;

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
    public List<string> Values(string shelf) => Select("SELECT value FROM entries WHERE shelf = $shelf ORDER BY rowid", ReadText, shelf);

    public List<string> Keys(string shelf) => Select("SELECT key FROM entries WHERE shelf = $shelf", ReadText, shelf);

    /// <summary>For what neither a key nor a whole shelf can answer.</summary>
    /// <param name="sql">Over the table "entries" with its columns shelf, key and value.</param>
    public List<T> Select<T>(string sql, Func<SqliteDataReader, T> read, string shelf = "") => Run(sql, command =>
    {
        List<T> found = [];
        using SqliteDataReader rows = command.ExecuteReader();
        while (rows.Read())
            found.Add(read(rows));
        return found;
    }, shelf);

    /// <summary>Moves the log into the file, and that onto the disk.</summary>
    public void Dispose()
    {
        lock (_gate)
        {
            _connection?.Dispose();
            _connection = null;
        }
    }

    private static string ReadText(SqliteDataReader row) => row.GetString(0);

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
        catch (SqliteException e) when (IsDamage(e))
        {
            Console.Error.WriteLine($"[Services] Their data was damaged; it is set aside and begun anew: {e.Message}");
            File.Move(path, path + ".damaged", overwrite: true);
            File.Delete(path + "-wal");
            File.Delete(path + "-shm"); // It stays behind if another program has the old file open, and would refuse every write.
            return Connect();
        }
    }

    // SQLite only reads a file whose header asks for a later way of writing than it knows. Byte 18 says which: 1 or 2.
    private bool IsDamage(SqliteException failure) =>
        failure.SqliteErrorCode is SQLITE_ERROR or SQLITE_CORRUPT or SQLITE_NOTADB
        || (failure.SqliteErrorCode == SQLITE_READONLY && File.ReadAllBytes(path).ElementAtOrDefault(18) > 2);

    private SqliteConnection Connect()
    {
        // Whoever asks a service waits for it, in a game even the picture: a file that another program has locked fails soon.
        var connection = new SqliteConnection(
            new SqliteConnectionStringBuilder { DataSource = path, Pooling = false, DefaultTimeout = 1 }.ToString());
        try
        {
            connection.Open();
            connection.CreateFunction("checksum", (byte[]? row) => BitConverter.ToInt64(SHA256.HashData(row ?? [])));

            // One by one: after a statement that answers a row, the failures of later ones in the same command are swallowed.
            Ask("PRAGMA journal_mode = WAL");
            Ask(isDurable ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
            Ask("""
                CREATE TABLE IF NOT EXISTS entries (shelf TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (shelf, key));
                """);
            if (AskColumns() == Columns)
                Ask("ALTER TABLE entries ADD COLUMN checksum INTEGER");
            if (FindDamage() is { } damage)
                throw new SqliteException(damage, SQLITE_CORRUPT);

            // Rows of an older version, and rows edited by hand.
            Ask($"UPDATE entries SET checksum = {RowChecksum} WHERE checksum IS NULL");
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }

        // SQLite checks the structure of its file, but would not notice a wrong bit inside a text.
        string? FindDamage() =>
            AskColumns() != $"{Columns}, checksum INTEGER 0" ? "The table has other columns."
            : Ask("PRAGMA integrity_check(1)") is string verdict and not "ok" ? verdict
            : Ask($"SELECT 1 FROM entries WHERE checksum != {RowChecksum}") is not null ? "A row does not match its checksum."
            : null;

        string? AskColumns() =>
            Ask("SELECT group_concat(name || ' ' || type || ' ' || pk, ', ') FROM pragma_table_info('entries')") as string;

        object? Ask(string sql)
        {
            using var command = new SqliteCommand(sql, connection);
            return command.ExecuteScalar();
        }
    }
}
