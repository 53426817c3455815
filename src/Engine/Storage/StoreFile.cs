using System.Text;
using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvanta.Engine.Storage;

/// <summary>The SQLite file of a store: its rows, and a seal that every transaction renews with their checksum.</summary>
internal sealed class StoreFile(string path) : IDisposable
{
    /// <summary>How long each read and write waits for a file that another program has locked. Quitting waits with them.</summary>
    private const int SecondsForLock = 1;

    private const string SelectRows = "SELECT encrypted, name, value FROM entries";

    private SqliteConnection? _connection;

    // Not a full disk or a lock, which pass. SQLITE_ERROR is what a garbled header or schema makes of our fixed statements.
    public static bool IsDamage(Exception failure) =>
        failure is InvalidDataException or SqliteException { SqliteErrorCode: SQLITE_ERROR or SQLITE_CORRUPT or SQLITE_NOTADB };

    /// <summary>A file from before the seals reads as generation 0, and gets its seal with the next write.</summary>
    /// <exception cref="Exception">One that <see cref="IsDamage"/>, unless the file is sound.</exception>
    public StoreImage Read()
    {
        if (!Path.Exists(path))
            throw new InvalidDataException("The file is missing.");

        bool forbidsWriting = File.Exists(path) && HeaderForbidsWriting();
        Connect(path);
        if (forbidsWriting)
            throw new InvalidDataException("The header is garbled.");

        var image = new StoreImage();
        ReadRows(SelectRows, image);
        if (Scalar("SELECT 1 FROM sqlite_schema WHERE name = 'seal'") is null)
            return image.Rows.Count > 0 ? image : throw new InvalidDataException("The file is empty.");

        if (Scalar("SELECT generation FROM seal") is not long generation
            || !Equals(Scalar("SELECT checksum FROM seal"), image.Checksum ^ generation))
            throw new InvalidDataException("The values do not match their checksum.");

        image.Generation = generation;
        return image;
    }

    /// <summary>The rows that can still be had after <see cref="Read"/> has found damage.</summary>
    public StoreImage Rescue()
    {
        // A scan ends at the first bad page, so one comes from either end.
        var rescued = new StoreImage();
        foreach (string query in _connection is null ? [] : new[] { $"{SelectRows} ORDER BY rowid DESC", SelectRows })
        {
            try
            {
                ReadRows(query, rescued);
            }
            catch (Exception e) when (IsDamage(e))
            {
                continue;
            }
        }

        return rescued;
    }

    /// <summary>Brings the named rows into the state they have in the image, all or none.</summary>
    public void Write(StoreImage image, IReadOnlyCollection<RowKey> changed, bool durable)
    {
        if (_connection is null)
            Connect(path);
        try
        {
            Commit(image, changed, durable);
        }
        catch (SqliteException e) when (e.SqliteExtendedErrorCode == SQLITE_READONLY)
        {
            // When it was opened, the file or one of its logs could only be read: a backup held it. SQLite never tries again by itself.
            Connect(path);
            Commit(image, changed, durable);
        }
    }

    /// <summary>Makes the file anew from an image. One that lay in its place is set aside.</summary>
    public void Replace(StoreImage image, bool durable)
    {
        if (!File.Exists(path))
        {
            Connect(path);
            Commit(image, image.Rows.Keys, durable);
            return;
        }

        // The old file stays in its place until the new one is whole: a kill or a full disk must not leave an empty store.
        string draft = path + "~", aside = path + ".damaged";
        Dispose();
        File.Delete(draft);
        Connect(draft);
        Execute("PRAGMA journal_mode = DELETE"); // only the one file is moved, so nothing may wait in a log beside it
        Commit(image, image.Rows.Keys, durable: true);
        Dispose();
        if (File.Exists(path + "-wal"))
            File.Move(path + "-wal", aside + "-wal", overwrite: true);

        // The log's index stays behind if another program has the old file open. It would refuse every write to the new one.
        File.Delete(path + "-shm");
        File.Replace(draft, path, aside);
        Connect(path);
    }

    public void Dispose()
    {
        _connection?.Dispose();
        _connection = null;
    }

    // As bytes: read as a string, a text would end at its first NUL, and no longer match the checksum.
    private static object Value(SqliteDataReader row, int column) =>
        row[column] is var value and not string ? value : Encoding.UTF8.GetString(row.GetFieldValue<byte[]>(column));

    /// <summary>Beside a read-only file SQLite leaves read-only logs, which refuse every write even once the file is mended.</summary>
    private void UnlockLogs()
    {
        foreach (FileInfo log in new FileInfo[] { new(path + "-wal"), new(path + "-shm") })
        {
            if (log is { Exists: true, IsReadOnly: true } && !new FileInfo(path).IsReadOnly)
                log.IsReadOnly = false;
        }
    }

    /// <summary>SQLite takes an unknown "write version" for a file of the future, which it reads and never writes.</summary>
    private bool HeaderForbidsWriting()
    {
        const int WriteVersionOffset = 18, LatestWriteVersion = 2;
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite) { Position = WriteVersionOffset };

        // Where files cannot be locked, the first start leaves an empty one, and SQLite would wait for its lock in vain.
        if (file.Length == 0)
            throw new InvalidDataException("The file is empty.");
        return file.ReadByte() > LatestWriteVersion;
    }

    private void Commit(StoreImage image, IEnumerable<RowKey> changed, bool durable)
    {
        Execute(durable ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
        using SqliteTransaction transaction = _connection!.BeginTransaction();
        Execute("""
            CREATE TABLE IF NOT EXISTS entries (
                encrypted INTEGER NOT NULL, name TEXT NOT NULL, value NOT NULL, PRIMARY KEY (encrypted, name));
            """);
        Execute("CREATE TABLE IF NOT EXISTS seal (generation INTEGER NOT NULL, checksum INTEGER NOT NULL)");
        using SqliteCommand upsert = Command("INSERT OR REPLACE INTO entries VALUES ($encrypted, $name, $value)");
        using SqliteCommand delete = Command("DELETE FROM entries WHERE encrypted = $encrypted AND name = $name");
        foreach (RowKey key in changed)
        {
            SqliteCommand command = image.Rows.TryGetValue(key, out object? value) ? upsert : delete;
            command.Parameters.Clear();
            command.Parameters.AddWithValue("$encrypted", key.IsEncrypted);
            command.Parameters.AddWithValue("$name", key.Name);
            if (value is not null)
                command.Parameters.AddWithValue("$value", value);
            command.ExecuteNonQuery();
        }

        // Also without a change: SQLite syncs only a transaction that wrote something, and earlier ones may still wait in a cache.
        long generation = image.Generation + 1;
        Execute(FormattableString.Invariant(
            $"REPLACE INTO seal (rowid, generation, checksum) VALUES (1, {generation}, {image.Checksum ^ generation})"));
        transaction.Commit();
        image.Generation = generation;
    }

    private void Connect(string file)
    {
        UnlockLogs();
        try
        {
            Connect(file, lockingMode: "NORMAL");
        }
        catch (SqliteException e) when (e.SqliteErrorCode is SQLITE_IOERR)
        {
            // A full disk has no room for the log's index. Holding the file alone, SQLite keeps that index in memory.
            Connect(file, lockingMode: "EXCLUSIVE");
        }
    }

    private void Connect(string file, string lockingMode)
    {
        Dispose();
        var connection = new SqliteConnection(
            new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = SecondsForLock }.ToString());
        connection.Open();
        _connection = connection;

        // One by one: after a statement that answers a row, the failures of later ones in the same command are swallowed.
        Execute($"PRAGMA locking_mode = {lockingMode}");
        Execute("PRAGMA journal_mode = WAL");
    }

    private void ReadRows(string query, StoreImage image)
    {
        using SqliteCommand select = Command(query);
        using SqliteDataReader row = select.ExecuteReader();
        while (row.Read())
        {
            if (row[0] is not long encrypted || Value(row, 1) is not string name
                || Value(row, 2) is not ((long or string or byte[]) and var value))
                throw new InvalidDataException("A row is garbled.");
            image.Set(new RowKey(encrypted != 0, name), value);
        }
    }

    private object? Scalar(string sql)
    {
        using SqliteCommand command = Command(sql);
        return command.ExecuteScalar();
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
