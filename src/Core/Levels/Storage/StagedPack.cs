namespace Quorvanta.Core.Levels.Storage;

/// <summary>
/// A pack that is checked and written out beside the stored one, but not in use yet. Staging is the slow half of a save and may
/// run on any thread; committing is a handful of renames. Disposing removes whatever was not committed.
/// </summary>
internal sealed class StagedPack : IDisposable
{
    private readonly LevelFolder _folder;
    private readonly MainLevelsChunks _chunks;
    private readonly LevelsAsset _pack;
    private readonly List<(string Temporary, string Destination)> _files = [];
    private string? _chunksFolder;

    private StagedPack(LevelFolder folder, MainLevelsChunks chunks, LevelsAsset pack) => (_folder, _chunks, _pack) = (folder, chunks, pack);

    /// <exception cref="InvalidDataException">The archive does not hold a pack that can be played.</exception>
    /// <exception cref="LevelStorageWriteException">The disk would not take it.</exception>
    public static StagedPack FromArchive(LevelFolder folder, MainLevelsChunks chunks, LevelsAsset pack, byte[] archive, int leastLevels)
    {
        byte[] content = GzipArchive.Decompress(archive);
        LevelPack levels = LevelPack.Parse(content);
        EnsureUseful(levels, pack, folder.Language, leastLevels);
        return new StagedPack(folder, chunks, pack).Stage(staged =>
        {
            folder.EnsureStorageCapacity(pack, archive.Length, content.Length);
            if (pack.IsMainLevels)
                staged.AddChunks(levels, pack.CurrentVersion);
            else
                staged.AddFile(pack.JsonFileName, "decompress", content);

            // Kept, so that lost chunks can be built again without a network.
            staged.AddFile(pack.ZipFileName, "download", archive);
        });
    }

    /// <inheritdoc cref="FromArchive"/>
    public static StagedPack FromMainLevels(LevelFolder folder, MainLevelsChunks chunks, LevelsAsset pack, LevelPack levels, int version) =>
        new StagedPack(folder, chunks, pack).Stage(staged => staged.AddChunks(levels, version));

    /// <exception cref="LevelStorageWriteException">The disk would not take it.</exception>
    public void Commit() => AsStorageWrite(() =>
    {
        if (_chunksFolder is not null)
            _chunks.Commit(_chunksFolder);
        foreach ((string temporary, string destination) in _files)
            _folder.Disk.Move(temporary, destination);

        // The chunks now hold the main pack; an older whole file would win over the archive at the next rebuild.
        if (_pack.IsMainLevels)
            _folder.Disk.TryDelete(_folder.PathOf(_pack.JsonFileName));
    });

    public void Dispose()
    {
        if (_chunksFolder is not null)
            _folder.Disk.TryDelete(_chunksFolder);
        foreach ((string temporary, _) in _files)
            _folder.Disk.TryDelete(temporary);
    }

    private static void EnsureUseful(LevelPack levels, LevelsAsset pack, string language, int leastLevels)
    {
        IReadOnlyList<string> keys = pack.IsMainLevels ? MainLevelsChunks.GetOrderedKeys(levels) : levels.Keys;
        if (keys.Count < leastLevels)
            throw new InvalidDataException($"The pack has {keys.Count} levels, and the player needs {leastLevels}.");

        // Side by side: a first start waits for this.
        string?[] faults = new string?[keys.Count];
        Parallel.For(0, keys.Count, new ParallelOptions { MaxDegreeOfParallelism = 3 }, index =>
            faults[index] = pack.IsMainLevels ? levels.FindMainLevelFault(index, language) : levels.FindFault(keys[index], language));
        if (Array.Find(faults, fault => fault is not null) is { } first)
            throw new InvalidDataException(first);
    }

    private StagedPack Stage(Action<StagedPack> write)
    {
        try
        {
            AsStorageWrite(() =>
            {
                _folder.EnsureExists();
                write(this);
            });
            return this;
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    private void AddChunks(LevelPack levels, int version)
    {
        _chunksFolder = _folder.NewWorkFolderPath("staging");
        _chunks.Stage(levels, version, _chunksFolder);
    }

    private void AddFile(string fileName, string purpose, byte[] bytes)
    {
        _files.Add((_folder.NewTemporaryPath(fileName, purpose), _folder.PathOf(fileName)));
        _folder.Disk.Write(_files[^1].Temporary, bytes);
    }

    private void AsStorageWrite(Action write)
    {
        try
        {
            write();
        }
        catch (Exception e) when (LevelDisk.IsFailure(e) && e is not LevelStorageWriteException)
        {
            throw new LevelStorageWriteException(_pack.Label, e);
        }
    }
}
