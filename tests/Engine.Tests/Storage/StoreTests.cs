/*
 * Puts the store through restarts, damage, lost keys, locks and failed writes, using real files in
 * a temporary folder. Most tests consist of sessions: Run opens a store, acts on it and closes it,
 * so a value seen in a later session has been through the disk. Between sessions the tests edit
 * the database with Sql, or overwrite or delete the database, the key or the spare copy. Errors of
 * the store and of its medium gather in one list, and many tests check how many there are. A test
 * that needs the store while it is open, or without a proper close, calls Open itself.
 */
using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests.Storage;

public sealed class StoreTests : IDisposable
{
    /// <summary>
    /// Each test case has its own folder, because xUnit creates the class anew for each. A store
    /// has to be closed before Dispose, since Windows deletes no file that is held open.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;
    private readonly List<string> _errors = [];

    private string DatabasePath => Path.Combine(_folder, SqliteMedium.FileName);

    private string KeyPath => Path.Combine(_folder, SqliteMedium.KeyFileName);

    private string SparePath => Path.Combine(_folder, SqliteMedium.SpareFileName);

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task Values_come_back_after_a_restart_and_the_halves_stay_apart()
    {
        await Run(store =>
        {
            // The same name is used in both halves with different values, and is later deleted
            // from the plain half alone.
            store.Plain.SetInt("shared", 1);
            store.Plain.SetString("digits", "007");
            store.Plain.SetString("odd\0name", "a\0b\ud800");
            store.Plain.SetString("empty", "");
            store.Plain.SetFloat("nan", float.NaN);
            store.Plain.SetBool("gone", true);
            store.Encrypted.SetString("shared", "باران");
            store.Encrypted.SetString("password", "open sesame");
            store.Encrypted.SetLong("ticks", long.MinValue);
            store.Encrypted.SetDouble("time", 0.1 + 0.2);
            store.Encrypted.SetStringArray("words", ["a|b", "", "ابر"]);
        });
        await Run(store => store.Plain.DeleteKey("shared"));
        await Run(store => store.Plain.DeleteKey("gone"));

        await Run(store =>
        {
            Assert.False(store.Plain.HasKey("gone") || store.Plain.HasKey("shared") || store.Plain.HasKey("password"));
            Assert.Equal("007", store.Plain.GetString("digits"));
            Assert.Equal("a\0b\ufffd", store.Plain.GetString("odd\0name"));
            // Assert.Equal compares floats with Equals, for which NaN equals NaN, unlike the ==
            // operator.
            Assert.Equal(float.NaN, store.Plain.GetFloat("nan"));
            Assert.Equal("باران", store.Encrypted.GetString("shared"));
            Assert.Equal(long.MinValue, store.Encrypted.GetLong("ticks"));
            // The sum is 0.30000000000000004, not 0.3, so a value rounded on its way through the
            // file would fail here.
            Assert.Equal(0.1 + 0.2, store.Encrypted.GetDouble("time"));
            Assert.Equal(["a|b", "", "ابر"], store.Encrypted.GetStringArray("words"));
        });
        Assert.Empty(_errors);
        // Latin-1 turns each byte into one character, so a binary file can be searched as text.
        // "password" is a key's name and "sesame" part of its value: neither may be readable.
        Assert.All([DatabasePath, SparePath], path => Assert.DoesNotMatch("password|sesame", File.ReadAllText(path, Encoding.Latin1)));
        foreach (string secret in new[] { KeyPath, SparePath })
        {
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(secret));
        }
    }

    [Fact]
    public Task A_refused_array_leaves_the_old_one() => Run(store =>
    {
        store.Encrypted.SetStringArray("words", ["kept"]);
        // Refused are an empty array, a null element and an element of 256 characters.
        // SetStringArray answers false and must not have touched the stored value.
        foreach (string?[] refused in new string?[][] { [], [null], [new string('x', 256)] })
            Assert.False(store.Encrypted.SetStringArray("words", refused));
        Assert.Equal(["kept"], store.Encrypted.GetStringArray("words"));
    });

    [Fact]
    public async Task Without_a_spare_an_edited_value_is_logged_once_kept_aside_and_read_as_its_default()
    {
        await Run(store => store.Encrypted.SetInt("coins", 5));
        // The encrypted half hides its names in the file, so the row cannot be looked up as
        // "coins". It is found as the one with the highest rowid.
        Sql("UPDATE entries SET value = zeroblob(40) WHERE rowid = (SELECT max(rowid) FROM entries)");
        // With the spare copy in place the value would be restored, and the default would not be
        // seen.
        File.Delete(SparePath);

        await Run(store =>
        {
            Assert.Throws<CryptographicException>(() => store.Encrypted.GetStringOrThrow("coins"));
            // The value is read with a default twice after the throwing read, and yet one error
            // about it is logged in all.
            Assert.Equal((7, 7), (store.Encrypted.GetInt("coins", 7), store.Encrypted.GetInt("coins", 7)));
        });
        await Run(store => Assert.False(store.Encrypted.HasKey("coins")));

        Assert.Single(_errors, error => error.Contains("\"coins\""));
        // The damaged bytes stay in the table although the key counts as missing. SQLite's
        // integers arrive as long, hence 1L.
        Assert.Equal(1L, Sql("SELECT count(*) FROM entries WHERE value = zeroblob(40)"));
    }

    [Fact]
    public async Task The_spare_holds_the_last_durable_commit_whole_and_nothing_of_the_damaged_file()
    {
        Store killed = Open(out SqliteMedium medium);
        killed.Encrypted.SetString("note", "owed");
        killed.Encrypted.SetInt("coins", 5);
        Task payment = killed.CommitDurablyAsync();
        await killed.Commit();
        await payment;
        // These changes follow the durable commit and are committed in the ordinary way, so they
        // reach the database but not the spare copy.
        killed.Encrypted.DeleteKey("note");
        killed.Encrypted.SetInt("coins", 105);
        killed.Plain.SetInt("later", 1);
        await killed.Commit();
        // Closing the medium alone leaves out the store's own closing steps, as when the process
        // is killed.
        await medium.CloseAsync();
        // An edit past the store breaks the file's checksum. The next start then takes the spare
        // copy as a whole: "note" is back, "coins" is 5 rather than 105, and "later" is gone.
        Sql("UPDATE entries SET value = 3 WHERE name = 'later'");

        // The first start restores from the spare copy. The second finds a sound file again, with
        // the same values, and logs nothing more.
        foreach (bool isFirstStart in new[] { true, false })
        {
            await Run(store => Assert.Equal(
                (isFirstStart, "owed", 5, false),
                (store.CameFromSpare, store.Encrypted.GetString("note"), store.Encrypted.GetInt("coins"), store.Plain.HasKey("later"))));
        }

        Assert.Single(_errors);
    }

    [Fact]
    public async Task A_file_from_before_the_checksum_is_read_and_is_protected_from_then_on()
    {
        // The table is made by hand without any checksum, and such a file must be accepted without
        // an error.
        Sql("""
            CREATE TABLE entries (encrypted INTEGER NOT NULL, name TEXT NOT NULL, value NOT NULL, PRIMARY KEY (encrypted, name));
            INSERT INTO entries VALUES (0, 'level', 800);
            """);
        File.WriteAllBytes(KeyPath, RandomNumberGenerator.GetBytes(64));
        await Run(store => Assert.Equal(800, store.Plain.GetInt("level")));
        Assert.Empty(_errors);

        // The session before has added the checksum and a spare copy. This edit is therefore
        // noticed, and the next session reads 800 and not 801.
        Sql("UPDATE entries SET value = 801 WHERE name = 'level'");

        await Run(store => Assert.Equal(800, store.Plain.GetInt("level")));
    }

    [Fact]
    public async Task A_wrong_bit_in_header_schema_rows_or_index_costs_no_value()
    {
        await Run(store => store.Encrypted.SetInt("coins", 5));
        byte[] sound = File.ReadAllBytes(DatabasePath), spare = File.ReadAllBytes(SparePath);

        // Bytes 16 to 31 of an SQLite header hold the page size, the format versions and the page
        // count, so each is tried, zero or not. Elsewhere every fifth byte is tried if it is not
        // zero.
        foreach (int place in Enumerable.Range(0, sound.Length).Where(i => i is >= 16 and < 32 || (sound[i] != 0 && i % 5 == 0)))
        {
            byte[] damaged = [.. sound];
            // The remainder is taken before the shift, so the place also picks the bit: place 21
            // gives 21 % 8 = 5 and flips the bit worth 32.
            damaged[place] ^= (byte)(1 << place % 8);
            File.WriteAllBytes(DatabasePath, damaged);
            // The spare copy is put back as well, because the sessions of the round before have
            // stored 6 in it.
            File.WriteAllBytes(SparePath, spare);

            // Adding one to what is read shows both that 5 was found and that the file can be
            // written again: the next session must see 6. The place is in the comparison so that a
            // failure tells which byte it was.
            await Run(store => store.Encrypted.SetInt("coins", store.Encrypted.GetInt("coins") + 1));
            await Run(store => Assert.Equal((place, 6), (place, store.Encrypted.GetInt("coins"))));
        }
    }

    [Fact]
    public async Task Without_a_spare_an_unreadable_file_is_set_aside_and_the_game_goes_on()
    {
        await Run(store => store.Plain.SetInt("level", 2));
        File.Delete(SparePath);
        // Text in place of the database has no SQLite header, so no single row can be rescued from
        // it.
        File.WriteAllText(DatabasePath, new string('x', 5000));

        await Run(store => store.Plain.SetInt("level", 3));
        await Run(store => Assert.Equal(3, store.Plain.GetInt("level")));

        Assert.Single(_errors);
        // The unreadable file is kept under a new name beside the fresh one.
        Assert.True(File.Exists(DatabasePath + ".damaged"));
    }

    [Fact]
    public async Task Without_a_spare_a_damaged_page_costs_only_its_own_values_and_saving_goes_on()
    {
        const int PageSize = 4096, Count = 400;
        // Four hundred values spread over several pages, so that one cleared page takes a part of
        // them and not all.
        await Run(store => Parallel.For(0, Count, i => store.Encrypted.SetInt($"level-{i}", 1)));
        byte[] sound = File.ReadAllBytes(DatabasePath);

        // The first two pages are the way to all others.
        for (int page = 2; page < sound.Length / PageSize; page++)
        {
            byte[] damaged = [.. sound];
            damaged.AsSpan(page * PageSize, PageSize).Clear();
            File.WriteAllBytes(DatabasePath, damaged);
            File.Delete(SparePath);

            // New values are written into the damaged file. All 400 must arrive, even where their
            // place in the order falls on the cleared page.
            await Run(store => Parallel.For(0, Count, i => store.Encrypted.SetInt($"gift-{i}", 1)));

            await Run(store =>
            {
                Assert.Equal(Count, Enumerable.Range(0, Count).Sum(i => store.Encrypted.GetInt($"gift-{i}")));
                // Each level is 1, so the sum tells how many are left. One page may cost up to 70
                // of the 400.
                Assert.InRange(Enumerable.Range(0, Count).Sum(i => store.Encrypted.GetInt($"level-{i}")), Count - 70, Count);
            });
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("half a key")]
    public async Task Without_a_spare_a_lost_key_is_reported_and_destroys_nothing(string? remains)
    {
        await Run(store => store.Encrypted.SetInt("coins", 5));
        byte[] backup = File.ReadAllBytes(KeyPath);
        File.Delete(KeyPath);
        File.Delete(SparePath);
        if (remains is not null)
            File.WriteAllText(KeyPath, remains);

        // Without its key the 5 cannot be read, so this session stores a value made from the
        // default. That must not overwrite the row written with the old key, which is read again
        // once the key is back.
        await Run(store => store.Encrypted.SetInt("coins", store.Encrypted.GetInt("coins") + 1));

        Assert.Single(_errors);
        // A useless key file is set aside with its content. Where there was none, no ".damaged"
        // file may exist, which also shows that the database was left in its place.
        Assert.Equal(remains, Directory.GetFiles(_folder, "*.damaged").Select(File.ReadAllText).SingleOrDefault());
        File.WriteAllBytes(KeyPath, backup);
        await Run(store => Assert.Equal(5, store.Encrypted.GetInt("coins")));
    }

    [Fact]
    public async Task A_failed_write_fails_its_payment_and_is_made_up_for_by_the_next()
    {
        Store store = Open();
        // The table has to exist before a trigger can be put on it, so the test waits for the
        // opening.
        await store.Opened;
        Sql("CREATE TRIGGER full BEFORE INSERT ON entries BEGIN SELECT RAISE(ABORT, 'disk full'); END");
        store.Plain.SetInt("first", 1);
        Task payment = store.CommitDurablyAsync();
        // The ordinary commit completes without an exception although its write failed. The
        // failure is told through the durable commit's task.
        await store.Commit();
        await Assert.ThrowsAsync<IOException>(() => payment);

        Sql("DROP TRIGGER full");
        // Nothing is set again: closing writes what the failed commit still owed.
        await store.CloseAsync();

        await Run(next => Assert.Equal(1, next.Plain.GetInt("first")));
    }

    [Fact]
    public async Task Fifty_thousand_keys_from_many_threads_all_arrive()
    {
        const int Count = 50_000;
        await Run(store => Parallel.For(0, Count, i =>
        {
            store.Encrypted.SetInt($"event-{i}", i);
            // Fifty commits fall between the writes of other threads, so values keep changing
            // while a write is under way.
            if (i % 1000 == 0)
                store.Commit();
        }));

        // The default of -1 tells a missing key from event-0, whose value is 0.
        await Run(store => Assert.DoesNotContain(Enumerable.Range(0, Count), i => store.Encrypted.GetInt($"event-{i}", -1) != i));
    }

    [Fact]
    public async Task A_first_start_without_room_runs_from_memory_and_is_stored_once_there_is_some()
    {
        // A folder in the key's place refuses the write, as a full disk does.
        DirectoryInfo obstacle = Directory.CreateDirectory(Path.Combine(_folder, SqliteMedium.KeyFileName));
        Store store = Open();
        // The store takes values although it cannot store its key. The durable commit must still
        // fail, as nothing has reached the disk.
        store.Encrypted.SetInt("level", 2);
        Task payment = store.CommitDurablyAsync();
        await store.Commit();
        await Assert.ThrowsAsync<IOException>(() => payment);

        obstacle.Delete();
        // With the obstacle gone, closing tries again and stores what was held in memory.
        await store.CloseAsync();

        await Run(next => Assert.Equal(2, next.Encrypted.GetInt("level")));
    }

    [Fact]
    public async Task A_file_that_could_only_be_read_when_it_was_opened_is_written_once_it_can_be()
    {
        var level = new RowKey(IsEncrypted: false, "level");
        await Run(store => store.Plain.SetInt(level.Name, 2));
        StoreImage image;
        // The image is read through another StoreFile while the file is sound, because the one
        // under test cannot read it at first.
        using (var sound = new StoreFile(DatabasePath))
            image = sound.Read();

        // What another program's hold does on Windows, and a read-only file to anyone but root, this header does everywhere.
        SetWriteVersion(3);
        using (var file = new StoreFile(DatabasePath))
        {
            Assert.Throws<InvalidDataException>(file.Read);
            // The same StoreFile must be able to write after its failed read, so it may not hold
            // on to the read-only state it met first.
            SetWriteVersion(2);
            image.Set(level, 3L);
            file.Write(image, [level], durable: false);
        }

        await Run(store => Assert.Equal(3, store.Plain.GetInt(level.Name)));

        void SetWriteVersion(byte version)
        {
            using FileStream file = File.OpenWrite(DatabasePath);
            // Byte 18 of an SQLite header is the write version. SQLite treats a file with a
            // version above 2 as read-only, and 2 stands for write-ahead logging.
            file.Position = 18;
            file.WriteByte(version);
        }
    }

    [Theory]
    [InlineData(SqliteMedium.FileName)]
    [InlineData(SqliteMedium.FileName + "-wal")]
    [InlineData(SqliteMedium.KeyFileName)]
    [InlineData(SqliteMedium.SpareFileName)]
    public async Task A_start_waits_for_what_another_program_holds_for_a_moment(string file)
    {
        await Run(store => store.Plain.SetInt("level", 2));
        Action release = Hold(Path.Combine(_folder, file));

        Store waiting = Open();
        // If the delay wins, the store was still waiting after 200 milliseconds. The hold is
        // released before anything is asserted, so that a failure leaves none behind.
        Task first = await Task.WhenAny(waiting.Opened, Task.Delay(200));
        release();

        Assert.NotSame(waiting.Opened, first);
        // The test does not await Opened here, so the read itself has to wait for the values to be
        // loaded.
        Assert.Equal(2, waiting.Plain.GetInt("level"));
        await waiting.CloseAsync();
        Assert.Empty(_errors);

        // Outside Windows nobody's hold keeps SQLite from its log, but a folder in its place does.
        static Action Hold(string path) => File.Exists(path)
            ? new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.None).Dispose
            : Directory.CreateDirectory(path).Delete;
    }

    [Fact]
    public void A_file_is_replaced_as_soon_as_nothing_is_in_the_way()
    {
        DirectoryInfo obstacle = Directory.CreateDirectory(Path.Combine(_folder, "device"));
        // The folder disappears after 100 milliseconds, while Write is already under way. A Write
        // that gave up at its first refusal would throw.
        Task.Delay(100).ContinueWith(_ => obstacle.Delete());

        AtomicFile.Write(obstacle.FullName, "new"u8);

        Assert.Equal("new", File.ReadAllText(obstacle.FullName));
    }

    [Fact]
    public async Task A_program_that_has_locked_the_file_delays_quitting_by_seconds_and_costs_no_value()
    {
        using (var other = new HeadlessProcess(StoreLock.Command, _folder))
        {
            // Blocks until the other process has written a line, so that the store is not opened
            // before the lock is there.
            other.ReadLine();
            Store store = Open();
            await store.Opened;
            for (int level = 1; level <= 20; level++)
            {
                store.Plain.SetInt("level", level);
                _ = store.Commit();
            }

            // Closing may not wait for the lock without end: after 15 seconds WaitAsync throws.
            await store.CloseAsync().WaitAsync(TimeSpan.FromSeconds(15));

            // Still locked, the file gives way to the spare copy, and the new one takes every write.
            _errors.Clear();
            // The 20 can come from the spare copy alone, as the database is still locked. The
            // session stores 21, which must still be there when the other process has ended.
            await Run(next => next.Plain.SetInt("level", next.Plain.GetInt("level") + 1));
            Assert.Single(_errors);
        }

        await Run(next => Assert.Equal(21, next.Plain.GetInt("level")));
    }

    [Fact]
    public async Task An_empty_file_that_cannot_be_locked_gives_way_to_the_spare_copy()
    {
        // Some network folders lock no file at all. There, the first start leaves an empty one behind.
        await Run(store => store.Plain.SetInt("level", 2));
        File.Delete(DatabasePath);
        using var other = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        other.Open();
        using var hold = new SqliteCommand("BEGIN EXCLUSIVE", other);
        hold.ExecuteNonQuery();
        // SQLite has created the file for the lock but writes no page before the first change, so
        // its length is 0. The transaction stays open until the method ends.
        Assert.Equal(0, new FileInfo(DatabasePath).Length);

        await Run(store => Assert.Equal(2, store.Plain.GetInt("level")));
    }

    private Store Open() => Open(out _);

    private Store Open(out SqliteMedium medium) => new(medium = new SqliteMedium(_folder, _errors.Add), _errors.Add, () => { });

    /// <summary>
    /// The session acts at once, without awaiting Opened, and needs no commit of its own, since
    /// closing writes what is left.
    /// </summary>
    private async Task Run(Action<Store> session)
    {
        Store store = Open();
        session(store);
        await store.CloseAsync();
    }

    private object? Sql(string sql)
    {
        // A pooled connection would keep the file open after its disposal and get in the way of
        // the next session or of deleting the folder.
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        using var command = new SqliteCommand(sql, connection);
        // Gives the first column of the first row, or null for statements that return no rows,
        // such as UPDATE.
        return command.ExecuteScalar();
    }
}
