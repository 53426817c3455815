using System.IO.Compression;
using System.Text;
using System.Text.Json;
using Microsoft.Extensions.DependencyInjection;
using Quorvanta.Core.Levels.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Levels;

/// <summary>The level service without the rest of the game, on a disk that a test can watch or break.</summary>
internal sealed class LevelsRig : IDisposable
{
    // Of the last days that a version can name, so that no release is newer.
    public const int OldVersion = 999912300;
    public const int NewVersion = 999912310;

    private HeadlessGame? _game;

    public TestMachine Machine { get; } = new();
    public WatchedDisk Disk { get; } = new();
    public HeadlessGame Game => _game!;
    public LevelsManager Levels { get; private set; } = null!;

    /// <summary>True for each load of this run that succeeded, false for each that failed.</summary>
    public List<bool> Outcomes { get; } = [];

    public string Folder => Path.Combine(Machine.DataFolder, "English");
    public string[] Files =>
        [.. Directory.GetFileSystemEntries(Folder).Select(path => Path.GetFileName(path)).Order(StringComparer.Ordinal)];
    public string[] Complaints => [.. Game.App.Console.Lines.Where(line => line.Level != ConsoleLevel.Info).Select(line => line.Text)];

    /// <summary>A pack whose levels all carry the given name, by which a test tells one pack from another.</summary>
    public static byte[] Pack(string name, IEnumerable<int> numbers, string language = "English") => JsonSerializer.SerializeToUtf8Bytes(new
    {
        Levels = numbers.ToDictionary(n => n, n => new GameLevel
        {
            MainWord = "CAT",
            AnswerWords = ["ACT", "CAT"],
            MinLength = 3,
            LevelNumber = n,
            Language = language,
            Name = name,
        }),
    });

    public static byte[] Archive(string name, int count) => Gzip(Pack(name, Enumerable.Range(1, count)));

    public static byte[] Gzip(byte[] content)
    {
        using var archive = new MemoryStream();
        using (var gzip = new GZipStream(archive, CompressionLevel.Fastest))
            gzip.Write(content);
        return archive.ToArray();
    }

    /// <summary>Lets the server offer one archive as both packs.</summary>
    public void Offer(int version, byte[] archive)
    {
        string list = $$"""{"Informations":[{"Lable":"MainLevels","Version":{{version}}},{"Lable":"DailyLevels","Version":{{version}}}]}""";
        Machine.Network.Answer("LevelsInformation.txt", 200, Encoding.UTF8.GetBytes(list));
        Machine.Network.Answer("Levels.json.gz", 200, archive);
    }

    /// <summary>Starts a new run on the same machine. No language is set yet.</summary>
    public void Boot()
    {
        _game?.Frame();
        _game?.Dispose();
        _game = HeadlessGame.StartEmpty(Machine);
        _game.App.Services = new ServiceCollection()
            .AddSingleton<LevelDisk>(Disk)
            .AddSingleton(_ => Game.App.Stage.Window.AddChild("Levels").Add<LevelsManager>())
            .BuildServiceProvider();
        Levels = LevelsManager.Instance;
        Outcomes.Clear();
        LevelsManager.OnLevelsLoaded += () => Outcomes.Add(true);
        LevelsManager.OnLevelsLoadFailed += () => Outcomes.Add(false);
    }

    /// <summary>A new run, up to the end of its first load, which must succeed.</summary>
    public void Start(string language = "English", bool realTime = false)
    {
        Boot();
        Game.Await(LanguageHandler.SetLanguage(language));
        Game.AdvanceUntil(() => Outcomes.Count > 0, realTime: realTime);
        Assert.Equal([true], Outcomes);
    }

    /// <summary>Checks that every main level is there and of one pack, and answers that pack's name and size.</summary>
    public (string? Name, int Count) MainPack()
    {
        GameLevel[] levels = [.. Enumerable.Range(0, Levels.GetLastLevelNumber() + 1).Select(index => Levels.GetMainLevel(index)!)];
        Assert.Equal(Enumerable.Range(1, levels.Length), levels.Select(level => level.LevelNumber));
        return (Assert.Single(levels.Select(level => level.Name).Distinct()), levels.Length);
    }

    public void Dispose()
    {
        _game?.Dispose();
        Machine.Dispose();
    }

    internal sealed class WatchedDisk : LevelDisk
    {
        public Action? BeforeChange { get; set; }
        public long? FreeSpace { get; set; }

        public override void Write(string path, ReadOnlySpan<byte> bytes)
        {
            BeforeChange?.Invoke();
            base.Write(path, bytes);
        }

        public override void Move(string source, string destination)
        {
            BeforeChange?.Invoke();
            base.Move(source, destination);
        }

        public override void Delete(string path)
        {
            BeforeChange?.Invoke();
            base.Delete(path);
        }

        public override long? GetAvailableFreeSpace(string folder) => FreeSpace ?? base.GetAvailableFreeSpace(folder);
    }
}
