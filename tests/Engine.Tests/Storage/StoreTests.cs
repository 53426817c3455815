using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Engine.Tests.Storage;

public sealed class StoreTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("quorvanta-").FullName;
    private readonly List<string> _errors = [];

    private string DatabasePath => Path.Combine(_folder, SqliteMedium.FileName);

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task Values_come_back_after_a_restart_and_the_halves_stay_apart()
    {
        await Run(store =>
        {
            store.Plain.SetInt("shared", 1);
            store.Plain.SetString("digits", "007");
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
            Assert.Equal(float.NaN, store.Plain.GetFloat("nan"));
            Assert.Equal("باران", store.Encrypted.GetString("shared"));
            Assert.Equal(long.MinValue, store.Encrypted.GetLong("ticks"));
            Assert.Equal(0.1 + 0.2, store.Encrypted.GetDouble("time"));
            Assert.Equal(["a|b", "", "ابر"], store.Encrypted.GetStringArray("words"));
        });
        Assert.Empty(_errors);
        Assert.DoesNotMatch("password|sesame", Encoding.Latin1.GetString(File.ReadAllBytes(DatabasePath)));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(_folder, SqliteMedium.KeyFileName)));
    }

    [Fact]
    public Task A_refused_array_leaves_the_old_one() => Run(store =>
    {
        store.Encrypted.SetStringArray("words", ["kept"]);
        foreach (string?[] refused in new string?[][] { [], [null], [new string('x', 256)] })
            Assert.False(store.Encrypted.SetStringArray("words", refused));
        Assert.Equal(["kept"], store.Encrypted.GetStringArray("words"));
    });

    [Fact]
    public async Task An_edited_value_throws_and_does_not_pass_for_absent()
    {
        await Run(store => store.Encrypted.SetInt("coins", 5));
        Sql("UPDATE entries SET value = randomblob(length(value))");

        await Run(store =>
        {
            Assert.True(store.Encrypted.HasKey("coins"));
            Assert.ThrowsAny<CryptographicException>(() => store.Encrypted.GetInt("coins"));
        });
    }

    [Fact]
    public async Task An_unreadable_file_is_set_aside_and_the_game_goes_on()
    {
        await Run(store => store.Plain.SetInt("level", 2));
        File.WriteAllText(DatabasePath, new string('x', 5000));

        await Run(store => store.Plain.SetInt("level", 3));
        await Run(store => Assert.Equal(3, store.Plain.GetInt("level")));

        Assert.Single(_errors);
        Assert.True(File.Exists(DatabasePath + ".damaged"));
    }

    [Fact]
    public async Task A_damaged_page_costs_only_its_own_values_and_saving_goes_on()
    {
        const int PageSize = 4096, Count = 400;
        await Run(store => Parallel.For(0, Count, i => store.Encrypted.SetInt($"level-{i}", 1)));
        byte[] sound = File.ReadAllBytes(DatabasePath);

        // The first two pages are the way to all others.
        for (int page = 2; page < sound.Length / PageSize; page++)
        {
            byte[] damaged = [.. sound];
            damaged.AsSpan(page * PageSize, PageSize).Clear();
            File.WriteAllBytes(DatabasePath, damaged);

            await Run(store => Parallel.For(0, Count, i => store.Encrypted.SetInt($"gift-{i}", 1)));

            await Run(store =>
            {
                Assert.Equal(Count, Enumerable.Range(0, Count).Sum(i => store.Encrypted.GetInt($"gift-{i}")));
                Assert.InRange(Enumerable.Range(0, Count).Sum(i => store.Encrypted.GetInt($"level-{i}")), Count - 70, Count);
            });
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("half a key")]
    public async Task A_lost_key_is_reported_and_destroys_nothing(string? remains)
    {
        string keyPath = Path.Combine(_folder, SqliteMedium.KeyFileName);
        await Run(store => store.Encrypted.SetInt("coins", 5));
        byte[] backup = File.ReadAllBytes(keyPath);
        File.Delete(keyPath);
        if (remains is not null)
            File.WriteAllText(keyPath, remains);

        await Run(store => store.Encrypted.SetInt("coins", store.Encrypted.GetInt("coins") + 1));

        Assert.Single(_errors);
        Assert.Equal(remains, Directory.GetFiles(_folder, "*.damaged").Select(File.ReadAllText).SingleOrDefault());
        File.WriteAllBytes(keyPath, backup);
        await Run(store => Assert.Equal(5, store.Encrypted.GetInt("coins")));
    }

    [Fact]
    public async Task A_failed_write_fails_its_payment_and_is_made_up_for_by_the_next()
    {
        Store store = Open();
        await store.Opened;
        Sql("CREATE TRIGGER full BEFORE INSERT ON entries BEGIN SELECT RAISE(ABORT, 'disk full'); END");
        store.Plain.SetInt("first", 1);
        Task payment = store.CommitDurablyAsync();
        await store.Commit();
        await Assert.ThrowsAsync<IOException>(() => payment);

        Sql("DROP TRIGGER full");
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
            if (i % 1000 == 0)
                store.Commit();
        }));

        await Run(store => Assert.DoesNotContain(Enumerable.Range(0, Count), i => store.Encrypted.GetInt($"event-{i}", -1) != i));
    }

    [Fact]
    public async Task A_first_start_without_room_runs_from_memory_and_is_stored_once_there_is_some()
    {
        // A folder in the key's place refuses the write, as a full disk does.
        DirectoryInfo obstacle = Directory.CreateDirectory(Path.Combine(_folder, SqliteMedium.KeyFileName));
        Store store = Open();
        store.Encrypted.SetInt("level", 2);
        Task payment = store.CommitDurablyAsync();
        await store.Commit();
        await Assert.ThrowsAsync<IOException>(() => payment);

        obstacle.Delete();
        await store.CloseAsync();

        await Run(next => Assert.Equal(2, next.Encrypted.GetInt("level")));
    }

    private Store Open() => new(new SqliteMedium(_folder, _errors.Add), _errors.Add, () => { });

    private async Task Run(Action<Store> session)
    {
        Store store = Open();
        session(store);
        await store.CloseAsync();
    }

    private void Sql(string sql)
    {
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        using var command = new SqliteCommand(sql, connection);
        command.ExecuteNonQuery();
    }
}
