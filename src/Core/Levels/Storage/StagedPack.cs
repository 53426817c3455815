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
    public static StagedPack FromArchive(LevelFolder folder, MainLevelsChunks chunks, LevelsAsset pack, byte[] archive)
    {
        byte[] content = GzipArchive.Decompress(archive);
        LevelPack levels = LevelPack.Parse(content);
        return new StagedPack(folder, chunks, pack).Stage(staged =>
        {
            folder.EnsureStorageCapacity(pack, archive.Length, content.Length);
            if (pack.IsMainLevels)
                staged.AddChunks(levels);
            else
                staged.AddFile(pack.JsonFileName, "decompress", content);

            // Kept, so that lost chunks can be built again without a network.
            staged.AddFile(pack.ZipFileName, "download", archive);
        });
    }

    /// <inheritdoc cref="FromArchive"/>
    public static StagedPack FromMainLevels(LevelFolder folder, MainLevelsChunks chunks, LevelsAsset pack, LevelPack levels) =>
        new StagedPack(folder, chunks, pack).Stage(staged => staged.AddChunks(levels));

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

    private void AddChunks(LevelPack levels)
    {
        _chunksFolder = _folder.NewWorkFolderPath("staging");
        _chunks.Stage(levels, _pack.CurrentVersion, _chunksFolder);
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
