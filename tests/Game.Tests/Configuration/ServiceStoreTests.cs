/*
 * Checks a store of texts, addressed by shelf and key, that lives in one SQLite file. Each test
 * makes its own TestMachine and puts services.db in that machine's data folder. The store is then
 * reopened, locked out by a second connection, or given a file that was prepared or altered by
 * hand. A store is disposed before its file is reopened or edited, so that the next one has only
 * the file to go by.
 */
using System.Text;
using Microsoft.Data.Sqlite;
using Quorvanta.Headless;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class ServiceStoreTests
{
    [Fact]
    public void What_the_services_remember_outlives_their_run()
    {
        using var machine = new TestMachine();
        string path = Path.Combine(machine.DataFolder, "services.db");
        using (var first = new ServiceStore(path))
        {
            first.Set("accounts", "a", "old");
            first.Set("accounts", "a", "new");
            // The value holds a NUL and half of a surrogate pair, which has no valid UTF-8 form.
            // Set must take it without throwing and without harm to the other shelf.
            first.Set("events", "a", "another shelf, with \0 and \ud800 from a stranger");
        }

        using var second = new ServiceStore(path);

        Assert.False(second.TryAdd("accounts", "a", "taken"));
        Assert.True(second.TryAdd("accounts", "b", "added"));
        // The refused TryAdd left "new" in place, and the second Set replaced "old" instead of
        // adding a row, so the shelf holds two values.
        Assert.Equal(["new", "added"], second.Values("accounts"));
        Assert.Null(second.Get("events", "b"));
    }

    [Fact]
    public void A_file_from_before_the_checksums_is_kept()
    {
        using var machine = new TestMachine();
        string path = Path.Combine(Directory.CreateDirectory(machine.DataFolder).FullName, "services.db");
        // Without pooling, disposing the connection closes the file; a pooled one would stay open
        // behind the store's back.
        using (var old = new SqliteConnection($"Data Source={path};Pooling=false"))
        {
            old.Open();
            using var command = new SqliteCommand("""
                CREATE TABLE entries (shelf TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (shelf, key));
                INSERT INTO entries VALUES ('accounts', 'a', 'old');
                """, old);
            command.ExecuteNonQuery();
        }

        // The first run meets the old table, the second meets whatever the first run made of it.
        // The value must survive both.
        for (int run = 0; run < 2; run++)
        {
            using var store = new ServiceStore(path);
            Assert.Equal("old", store.Get("accounts", "a"));
        }
    }

    [Fact]
    public void A_program_that_has_locked_the_file_holds_up_a_service_for_a_moment_only()
    {
        using var machine = new TestMachine();
        string path = Path.Combine(machine.DataFolder, "services.db");
        using var store = new ServiceStore(path);
        store.Set("accounts", "a", "old");
        using var other = new SqliteConnection($"Data Source={path};Pooling=false");
        other.Open();
        // BeginTransaction takes SQLite's write lock at once, so no command is needed to keep the
        // store from writing.
        using (other.BeginTransaction())
        {
            long start = TimeProvider.System.GetTimestamp();
            Assert.Throws<SqliteException>(() => store.Set("accounts", "a", "lost"));
            // The library's own default is to retry for 30 seconds, so the store has to give up
            // sooner than that.
            Assert.InRange(TimeProvider.System.GetElapsedTime(start).TotalSeconds, 0, 5);
        }

        Assert.Equal("old", store.Get("accounts", "a"));
        store.Set("accounts", "a", "new");
        Assert.Equal("new", store.Get("accounts", "a"));
    }

    // One bit, where the text stands last: the header's name, its write version, the table's definition, a value, a key in the index.
    [Theory]
    [InlineData("SQLite format")]
    [InlineData("\u0002\u0002\0@  ")]
    [InlineData("TEXT NOT NULL")]
    [InlineData("old")]
    [InlineData("accounts")]
    public void A_damaged_file_is_set_aside_and_begun_anew(string damagedText)
    {
        using var machine = new TestMachine();
        string path = Path.Combine(machine.DataFolder, "services.db");
        using (var first = new ServiceStore(path))
            first.Set("accounts", "a", "old");
        byte[] bytes = File.ReadAllBytes(path);
        // Flipping the lowest bit turns the "o" of "old" into "n", which is still well-formed
        // text. A text that is not found gives index -1 and throws, so no case can pass on an
        // undamaged file.
        bytes[bytes.AsSpan().LastIndexOf(Encoding.ASCII.GetBytes(damagedText))] ^= 1;
        File.WriteAllBytes(path, bytes);

        using var second = new ServiceStore(path);
        second.Set("accounts", "b", "new");

        // Nothing is carried over from the damaged file, not even entries that could still be
        // read; its bytes are kept unchanged under the new name.
        Assert.Equal(["new"], second.Values("accounts"));
        Assert.Equal(bytes, File.ReadAllBytes(path + ".damaged"));
    }
}
