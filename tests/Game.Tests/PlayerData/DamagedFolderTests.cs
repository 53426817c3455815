/*
 * Checks that a player keeps level and coins, and can go on playing, when files in the data folder
 * are missing or corrupt or the disk refuses writes. One game is played once and its files are
 * held in memory; the constructor writes them to a new folder for each case. Damage or an SQL edit
 * then spoils them before a game or the storage medium opens that folder. Other tests use a
 * MemoryMedium, which can be given spoilt rows or told to refuse or delay writes.
 */
using System.Text;
using Microsoft.Data.Sqlite;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.PlayerData;

/// <summary>A player who has won level 34 and quit comes back, offline, to a folder that has suffered.</summary>
public sealed class DamagedFolderTests : IDisposable
{
    private const string Db = SqliteMedium.FileName, Key = SqliteMedium.KeyFileName, Spare = SqliteMedium.SpareFileName;
    private const string Chunk = "English/MainLevels_0001_0100.json", Archive = "English/MainLevels.json.gz";

    /// <summary>
    /// Made on first use and shared by the cases, so the game is played once. The byte arrays must
    /// not be changed in place, or one case would spoil the next. Lazy also keeps an exception: if
    /// Play fails, the cases that follow fail with it.
    /// </summary>
    private static readonly Lazy<(Dictionary<string, byte[]> Files, int Coins)> Played = new(Play);

    private readonly TestMachine _machine = new();
    private readonly List<string> _log = [];

    public DamagedFolderTests()
    {
        foreach ((string file, byte[] bytes) in Played.Value.Files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(PathOf(file))!);
            File.WriteAllBytes(PathOf(file), bytes);
        }

        _machine.Medium = new SqliteMedium(_machine.DataFolder, _log.Add);
        // With no network, spoilt level files cannot be fetched again, so recovery has to come
        // from what is on the machine.
        _machine.Network.Refuse();
    }

    public void Dispose() => _machine.Dispose();

    [Theory]
    [InlineData("missing", Db)]
    [InlineData("empty", Db)]
    [InlineData("last page cut", Db)]
    [InlineData("junk in front", Db)]
    [InlineData("missing", Key)]
    [InlineData("early bit", Key)]
    [InlineData("late bit", Key)]
    [InlineData("missing", Db, Key)]
    [InlineData("late bit", Spare)]
    [InlineData("empty", Chunk)]
    [InlineData("wrong answer", Chunk)]
    [InlineData("wrong answer", Chunk, Archive)]
    [InlineData("junk in front", "English/MainLevels_Meta.json", "English/DailyLevels.json")]
    public void Level_and_coins_are_kept_and_the_level_can_be_won(string damage, params string[] files)
    {
        Array.ForEach(files, file => Damage(file, damage));

        using var game = HeadlessGame.Start(_machine);
        Assert.Equal((34, Played.Value.Coins), (Prefs.UnlockedLevel, Prefs.Coins));
        // The spare is expected exactly when the database file is among the spoilt ones; a lost or
        // changed key alone must not lead to it.
        Assert.Equal(files.Contains(Db), game.App.Store.CameFromSpare);
        Assert.NotEmpty(_log.Concat(game.Errors));
        int coins = Win(game);

        // Cleared so that the check below sees the second start alone, which must open the
        // repaired database itself and have nothing to report.
        _log.Clear();
        game.Restart();

        Assert.Equal((35, coins, false), (Prefs.UnlockedLevel, Prefs.Coins, game.App.Store.CameFromSpare));
        Assert.Empty(_log);
    }

    [Fact]
    public void A_wrong_bit_in_any_encrypted_value_brings_back_the_whole_spare()
    {
        StoreContents sound = OpenAndClose();
        foreach ((RowKey key, object value) in sound.Rows.Where(row => row.Key.IsEncrypted))
        {
            // Pooling is off so that disposing the connection closes the file before the medium
            // opens it again.
            using (var connection = new SqliteConnection($"Data Source={PathOf(Db)};Pooling=False"))
            {
                connection.Open();
                using var edit = new SqliteCommand("UPDATE entries SET value = $value WHERE name = $name", connection);
                edit.Parameters.AddRange([new SqliteParameter("$value", Flip((byte[])value, ^1)), new SqliteParameter("$name", key.Name)]);
                edit.ExecuteNonQuery();
            }

            StoreContents opened = OpenAndClose();

            Assert.True(opened.CameFromSpare);
            Assert.Equal(sound.Rows, opened.Rows);
        }
    }

    [Fact]
    public void Without_a_spare_a_wrong_bit_in_any_encrypted_value_still_lets_a_level_be_won()
    {
        StoreContents sound = OpenAndClose();
        foreach ((RowKey key, object value) in sound.Rows.Where(row => row.Key.IsEncrypted))
        {
            // The rows are copied before one is replaced, so sound stays intact and each round has
            // a single wrong value.
            _machine.Medium = new MemoryMedium(sound with { Rows = new(sound.Rows) { [key] = Flip((byte[])value, ^1) } });
            using var game = HeadlessGame.Start(_machine);
            game.Advance(1);
            if (game.Shows("Home/Play"))
                game.Tap("Home/Play");
            game.Advance(1.5);
            game.FinishLevel();
        }
    }

    [Theory]
    [InlineData("English", true)]
    [InlineData("Persian", true)]
    [InlineData("English", false)]
    [InlineData("English", true, true)]
    [InlineData("English", false, true)]
    public void A_disk_that_goes_on_refusing_is_mentioned_once_a_minute(string language, bool isLasting, bool isLocked = false)
    {
        var disk = new MemoryMedium();
        var unlocked = new TaskCompletionSource();
        using var machine = new TestMachine { Medium = disk, Prepare = _ => Prefs.Language = language };
        using var game = HeadlessGame.Start(machine);
        string notice = LocalizationUtils.GetLocalizedString("STORAGE/CANNOT_SAVE");
        if (isLocked)
            disk.Unlocked = unlocked.Task;
        else
            disk.RefusesWrites = true;

        int toasts = 0;
        bool wasShown = false;
        for (int second = 0; second < 90; second++)
        {
            // A change each second keeps something waiting to be saved, so the disk's refusal is
            // met again and again.
            Prefs.LastLevelScore++;
            game.Advance(1);
            if (!isLasting)
            {
                disk.RefusesWrites = false;
                unlocked.TrySetResult();
            }

            bool isShown = game.Shows("ErrorToast/Message");
            // The count rises only when the notice has just appeared, so a toast that stays for
            // several seconds counts once.
            if (isShown && !wasShown && ++toasts == 1)
                game.SavePicture($"cannot-save-{language}");
            Assert.True(!isShown || language != "English" || game.Shows(notice));
            wasShown = isShown;
        }

        // At one notice a minute, 90 seconds have room for two; trouble that is over after the
        // first second must give none.
        Assert.Equal(isLasting ? 2 : 0, toasts);
        // Ends a lasting lock before the game is disposed. The Try form is needed because a short
        // lock was already released in the loop.
        unlocked.TrySetResult();
    }

    [Fact]
    public void The_notice_about_the_disk_waits_for_the_end_of_the_word()
    {
        using HeadlessGame game = PlayScreen.Open(30);
        ((MemoryMedium)game.Machine.Medium).RefusesWrites = true;
        Prefs.LastLevelScore++;
        // The press is held on the first letter, so the word stays unfinished for the whole 15
        // seconds.
        game.PressAt(game.WayOf(game.Level.AnswerWords[0])[0]);
        game.Advance(15);
        Assert.False(game.Shows("ErrorToast"));

        game.Release();
        game.WaitFor("ErrorToast", mostSeconds: 1);
    }

    private static (Dictionary<string, byte[]>, int) Play()
    {
        using var machine = new TestMachine { Prepare = _ => PlayScreen.GivePast(34) };
        // Assert.Fail as the log turns a complaint from the medium into a failure, so the snapshot
        // comes from a run without one.
        machine.Medium = new SqliteMedium(machine.DataFolder, Assert.Fail);
        using var game = HeadlessGame.Start(machine);
        int coins = Win(game);
        game.Quit();
        return (Directory.GetFiles(machine.DataFolder, "*", SearchOption.AllDirectories)
            .ToDictionary(path => Path.GetRelativePath(machine.DataFolder, path), File.ReadAllBytes), coins);
    }

    private static int Win(HeadlessGame game)
    {
        game.EnterLevel();
        game.FinishLevel();
        game.Advance(3);
        return Prefs.Coins;
    }

    private static byte[] Flip(byte[] bytes, Index place)
    {
        // Works on a copy because callers use the array again. XOR with 4 changes one bit: 0x41
        // becomes 0x45.
        byte[] flipped = [.. bytes];
        flipped[place] ^= 4;
        return flipped;
    }

    private string PathOf(string file) => Path.Combine(_machine.DataFolder, file);

    private StoreContents OpenAndClose()
    {
        StoreContents contents = _machine.Medium.OpenAsync().Result;
        _machine.Medium.CloseAsync().Wait();
        return contents;
    }

    private void Damage(string file, string damage)
    {
        byte[] bytes = File.ReadAllBytes(PathOf(file));
        File.Delete(PathOf(file));
        if (damage == "missing")
            return;

        // "Junk in front" keeps the length and zeroes the first 16 bytes, where SQLite has its
        // header string. The last arm serves "wrong answer": it puts QQ before the first answer of
        // each level, so AB becomes QQAB. On a gzip archive the UTF-8 round trip alone does the
        // harm, because the header byte 0x8B is not valid there and comes back as other bytes.
        File.WriteAllBytes(PathOf(file), damage switch
        {
            "empty" => [],
            "last page cut" => bytes[..^4096],
            "junk in front" => [.. new byte[16], .. bytes[16..]],
            "early bit" => Flip(bytes, 3),
            "late bit" => Flip(bytes, ^3),
            _ => Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(bytes).Replace("\"AnswerWords\":[\"", "\"AnswerWords\":[\"QQ")),
        });
    }
}
