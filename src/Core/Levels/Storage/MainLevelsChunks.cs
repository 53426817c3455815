using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Quorvanta.Core.Levels.Storage;

/// <summary>
/// The main pack on disk: files of a hundred levels each, and a meta file with the total.
/// The meta file vouches for the chunks: it is the first to go and the last to come.
/// </summary>
internal sealed class MainLevelsChunks(LevelFolder folder, string applicationVersion)
{
    public const int ChunkSize = 100;
    public const string MetaFileName = "MainLevels_Meta.json";

    private const int StorageFormatVersion = 2;

    // Persian letters as they are, not as escapes of three times the size. No web page ever reads these files.
    private static readonly JsonWriterOptions Compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>The number of the first level in the chunk that holds a 0-based index: 1, 101, 201…</summary>
    public static int StartOf(int index) => index / ChunkSize * ChunkSize + 1;

    public string PathOf(int start) => folder.PathOf(FileNameOf(start));

    /// <exception cref="InvalidDataException">The chunk is damaged, or it contradicts the meta file's total.</exception>
    public LevelPack Read(int start, int total)
    {
        LevelPack chunk = LevelPack.ReadFile(PathOf(start));
        return chunk.Count == Math.Min(ChunkSize, total - start + 1)
            ? chunk
            : throw new InvalidDataException($"A chunk of {chunk.Count} levels from {start} on does not fit a total of {total}.");
    }

    /// <summary>The number of stored levels, or 0 unless a meta file of this format and all its chunks are there.</summary>
    public int ReadReadyCount()
    {
        int count = ReadMetaCount();
        for (int start = 1; start <= count; start += ChunkSize)
        {
            if (!File.Exists(PathOf(start)))
                return 0;
        }

        // A chunk beyond the total: the total is damaged, and would end the game early.
        return count > 0 && !File.Exists(PathOf(StartOf(count - 1) + ChunkSize)) ? count : 0;
    }

    /// <summary>The pack's level keys in ascending order. Keys that are no level numbers are left out.</summary>
    /// <exception cref="InvalidDataException">The numbers are not exactly 1 to n.</exception>
    public static string[] GetOrderedKeys(LevelPack pack)
    {
        (int Number, string Key)[] levels =
        [
            .. pack.Keys.Select(key => (Number: int.TryParse(key, out int number) ? number : 0, Key: key))
                .Where(level => level.Number > 0)
                .OrderBy(level => level.Number),
        ];
        if (levels.Length == 0)
            throw new InvalidDataException("MainLevels json has no numeric level keys.");
        if (levels.Where((level, index) => level.Number != index + 1).Any())
        {
            throw new InvalidDataException("MainLevels json contains missing or non-contiguous level keys. "
                + $"Count: {levels.Length}, Min: {levels[0].Number}, Max: {levels[^1].Number}");
        }

        return [.. levels.Select(level => level.Key)];
    }

    /// <summary>Writes the chunks and the meta file of a pack into a folder of their own; the stored pack is not touched.</summary>
    public void Stage(LevelPack pack, int version, string stagingFolder)
    {
        string[] keys = GetOrderedKeys(pack);
        Directory.CreateDirectory(stagingFolder);
        var buffer = new ArrayBufferWriter<byte>();

        for (int first = 0; first < keys.Length; first += ChunkSize)
        {
            WriteObject(FileNameOf(first + 1), json =>
            {
                json.WriteStartObject(LevelPack.LevelsMember);
                foreach (string key in keys.Skip(first).Take(ChunkSize))
                {
                    json.WritePropertyName(key);
                    pack[key].WriteTo(json);
                }

                json.WriteEndObject();
            });
        }

        WriteObject(MetaFileName, json =>
        {
            json.WriteNumber("TotalCount", keys.Length);
            json.WriteNumber("ChunkSize", ChunkSize);
            json.WriteNumber("StorageFormatVersion", StorageFormatVersion);
            json.WriteString("LocalBuildVersion", applicationVersion);
            json.WriteNumber("LevelsVersion", version);
        });

        void WriteObject(string fileName, Action<Utf8JsonWriter> writeMembers)
        {
            buffer.ResetWrittenCount();
            using (var json = new Utf8JsonWriter(buffer, Compact))
            {
                json.WriteStartObject();
                writeMembers(json);
                json.WriteEndObject();
            }

            folder.Disk.Write(Path.Combine(stagingFolder, fileName), buffer.WrittenSpan);
        }
    }

    /// <summary>Swaps the stored chunks for the staged ones. A failure puts the old ones back and is passed on.</summary>
    public void Commit(string stagingFolder)
    {
        string backupFolder = folder.NewWorkFolderPath("backup");
        Directory.CreateDirectory(backupFolder);
        Stack<(string From, string To)> done = [];
        try
        {
            foreach (string file in FilesMetaFirst(folder.FullPath))
                Move(file, backupFolder);
            foreach (string file in Enumerable.Reverse(FilesMetaFirst(stagingFolder)))
                Move(file, folder.FullPath);
        }
        catch (Exception e) when (LevelDisk.IsFailure(e))
        {
            // Undone in reverse, so the old meta file only returns to a complete set of its own chunks.
            foreach ((string from, string to) in done)
                folder.Disk.Move(to, from);
            folder.Disk.TryDelete(backupFolder);
            throw;
        }

        folder.Disk.TryDelete(backupFolder);

        void Move(string file, string toFolder)
        {
            string destination = Path.Combine(toFolder, Path.GetFileName(file));
            folder.Disk.Move(file, destination);
            done.Push((file, destination));
        }
    }

    public void Delete()
    {
        foreach (string file in FilesMetaFirst(folder.FullPath))
            folder.Disk.Delete(file);
    }

    private static string FileNameOf(int start) => $"MainLevels_{start:0000}_{start + ChunkSize - 1:0000}.json";

    private static string[] FilesMetaFirst(string path) => Directory.Exists(path)
        ? [.. Directory.GetFiles(path, "MainLevels_*.json").OrderBy(file => Path.GetFileName(file) != MetaFileName)]
        : [];

    /// <summary>An unreadable meta file counts as none: the chunks are then built anew.</summary>
    private int ReadMetaCount()
    {
        string path = folder.PathOf(MetaFileName);
        if (!File.Exists(path))
            return 0;

        try
        {
            JsonElement meta = JsonElement.Parse(File.ReadAllText(path));
            return Number("StorageFormatVersion") == StorageFormatVersion && Number("ChunkSize") == ChunkSize ? Number("TotalCount") : 0;

            int Number(string name) =>
                meta.TryGetProperty(name, out JsonElement value) && int.TryParse(value.ToString(), out int n) ? n : 0;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException || LevelDisk.IsFailure(e))
        {
            MyDebug.LogError($"ReadMainLevelsMetaCount failed: {e}");
            return 0;
        }
    }
}
