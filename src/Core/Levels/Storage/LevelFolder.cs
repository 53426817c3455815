namespace Quorvanta.Core.Levels.Storage;

/// <summary>The folder with the level files of one language. It never changes its language, so background work may hold on to it.</summary>
internal sealed class LevelFolder(string dataFolder, string language, LevelDisk disk)
{
    private const long MinimumFreeStorageReserveBytes = 8 * 1024 * 1024;
    private const string WorkFolderPrefix = ".MainLevels-";

    public string Language => language;

    public LevelDisk Disk => disk;

    public string FullPath { get; } = Path.Combine(dataFolder, language);

    public string PathOf(string fileName) => Path.Combine(FullPath, fileName);

    public void EnsureExists() => Directory.CreateDirectory(FullPath);

    /// <summary>A new name for a folder that lives for one save.</summary>
    public string NewWorkFolderPath(string purpose) => PathOf($"{WorkFolderPrefix}{purpose}-{Guid.NewGuid():N}");

    /// <summary>A new name beside the file, so that the one can be renamed over the other.</summary>
    public string NewTemporaryPath(string fileName, string purpose) => PathOf($"{fileName}.{purpose}-{Guid.NewGuid():N}.tmp");

    /// <exception cref="LevelStorageWriteException">Saving would leave the disk all but full.</exception>
    public void EnsureStorageCapacity(LevelsAsset pack, long archiveBytes, long contentBytes)
    {
        // The main pack twice: the old chunks stay until the new ones stand.
        long required = contentBytes * (pack.IsMainLevels ? 2 : 1) + archiveBytes + MinimumFreeStorageReserveBytes;
        if (disk.GetAvailableFreeSpace(FullPath) is { } available && available < required)
            throw new LevelStorageWriteException(pack.Label, required, available);
    }

    /// <summary>Moves a file of the older layout, where all languages shared the data folder, unless its place is taken.</summary>
    /// <returns>The name it had, when it was moved.</returns>
    public string? TryMoveLegacyFile(string fileName)
    {
        string legacy = Path.Combine(dataFolder, language + fileName);
        if (!File.Exists(legacy) || File.Exists(PathOf(fileName)))
            return null;

        EnsureExists();
        disk.Move(legacy, PathOf(fileName));
        return language + fileName;
    }

    /// <summary>Sweeps away what a killed save left behind. No save may be under way.</summary>
    public void RemoveLeftovers()
    {
        foreach (string path in Directory.GetDirectories(FullPath, WorkFolderPrefix + "*").Concat(Directory.GetFiles(FullPath, "*.tmp")))
            disk.TryDelete(path);
    }
}
