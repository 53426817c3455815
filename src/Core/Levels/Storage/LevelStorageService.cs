namespace Quorvanta.Core.Levels.Storage;

/// <summary>
/// The stored packs of one language. Reading, unpacking and staging run in the background; a save is committed on the main
/// thread, and only while the load that asked for it is still the current one.
/// </summary>
internal sealed class LevelStorageService
{
    private const int MaxCachedMainLevelChunks = 3;

    private readonly LevelFolder _folder;
    private readonly MainLevelsChunks _chunks;
    private readonly SemaphoreSlim _jobs;

    /// <summary>By the number of their first level, the least recently used first.</summary>
    private readonly OrderedDictionary<int, LevelPack> _cachedChunks = [];

    /// <param name="jobs">Admits one job at a time. Shared by all languages: a superseded load's job may still run.</param>
    public LevelStorageService(LevelFolder folder, string applicationVersion, SemaphoreSlim jobs) =>
        (_folder, _chunks, _jobs) = (folder, new MainLevelsChunks(folder, applicationVersion), jobs);

    /// <summary>Whether an error means that a pack cannot be had from the disk: it is damaged, or the disk fails.</summary>
    public static bool IsPackFailure(Exception error) => error is InvalidDataException || LevelDisk.IsFailure(error);

    /// <exception cref="InvalidDataException">The archive does not hold a pack that can be played.</exception>
    /// <exception cref="LevelStorageWriteException">The disk would not take it.</exception>
    public Task SaveDownloadedArchiveAsync(LevelsAsset pack, byte[] archive, CancellationToken superseded) =>
        SaveAsync(pack, () => StagedPack.FromArchive(_folder, _chunks, pack, archive), superseded);

    /// <summary>Stores a main pack that came from elsewhere as chunks. False, with the reason logged, when that fails.</summary>
    public async Task<bool> SplitMainLevelsToChunksAsync(LevelsAsset main, LevelPack levels, string source, CancellationToken superseded)
    {
        try
        {
            await SaveAsync(main, () => StagedPack.FromMainLevels(_folder, _chunks, main, levels), superseded);
            return true;
        }
        catch (Exception e) when (IsPackFailure(e))
        {
            MyDebug.LogWarning($"MainLevels chunk update deferred. Source: {source}. {e.Message}");
            return false;
        }
    }

    /// <summary>Makes sure that a complete set of chunks is stored, building it from the whole pack or its archive if need be.</summary>
    public async Task<bool> PrepareMainLevelsLocalStorageAsync(LevelsAsset main, CancellationToken superseded)
    {
        if (IsMainLevelsStorageReady(main))
            return true;

        try
        {
            await SaveAsync(main, () => StageStoredMainPack(main), superseded);
        }
        catch (Exception e) when (IsPackFailure(e))
        {
            ReportFailedPreparation(e);
        }

        return IsMainLevelsStorageReady(main);
    }

    /// <summary>Reads the chunk of a level in the background. None, with the reason logged, when it is missing or damaged.</summary>
    public async Task<LevelPack?> LoadMainLevelsChunkAsync(int index, CancellationToken superseded)
    {
        int start = MainLevelsChunks.StartOf(index);
        LevelPack? chunk = _cachedChunks.GetValueOrDefault(start) ?? await App.Current.RunInBackground(() => ReadChunk(start));
        superseded.ThrowIfCancellationRequested();
        return Remember(start, chunk);
    }

    /// <summary>The chunk of a level, at once. A lost or damaged file is built anew, unless a job is at work on the files.</summary>
    public LevelPack? LoadMainLevelsChunk(int index, LevelsAsset main)
    {
        int start = MainLevelsChunks.StartOf(index);
        string path = _chunks.PathOf(start);
        if ((_cachedChunks.GetValueOrDefault(start) ?? (File.Exists(path) ? ReadChunk(start) : null)) is { } chunk)
            return Remember(start, chunk);

        if (_jobs.CurrentCount > 0)
        {
            // Without an archive to rebuild from, the gap makes the next load split the built-in pack again.
            _folder.Disk.TryDelete(path);
            try
            {
                using StagedPack? staged = StageStoredMainPack(main);
                Commit(main, staged);
            }
            catch (Exception e) when (IsPackFailure(e))
            {
                ReportFailedPreparation(e);
            }
        }

        return Remember(start, ReadChunk(start));
    }

    /// <summary>The stored copy of a pack that is kept in one file. None when there is none, or it is damaged.</summary>
    public Task<LevelPack?> ReadWholePackAsync(LevelsAsset pack) => App.Current.RunInBackground(() =>
    {
        string path = _folder.PathOf(pack.JsonFileName);
        return File.Exists(path)
            ? ReadOrReport(() => LevelPack.Parse(File.ReadAllBytes(path)), $"The stored pack is unreadable: {path}")
            : null;
    });

    /// <summary>Brings the files of the older layout into the language's folder.</summary>
    public void MigrateLegacyFiles(LevelsAsset pack)
    {
        try
        {
            foreach (string fileName in (string[])[pack.JsonFileName, pack.ZipFileName])
            {
                if (_folder.TryMoveLegacyFile(fileName) is not { } legacyName)
                    continue;

                MyDebug.Info($"Migrated legacy levels file: {legacyName}");
                if (pack.IsMainLevels)
                    DeleteMainLevelsChunks(pack);
            }
        }
        catch (Exception e) when (LevelDisk.IsFailure(e))
        {
            MyDebug.LogWarning($"Legacy level migration deferred because storage is unavailable for {pack.Label}: {e.Message}");
        }
    }

    /// <summary>Deletes the chunks and the meta file, and forgets the levels in memory. The whole pack and its archive stay.</summary>
    public void DeleteMainLevelsChunks(LevelsAsset? main)
    {
        _cachedChunks.Clear();
        main?.ClearRuntimeData();
        DeleteOrReport(_chunks.Delete, "the main level chunks");
    }

    public void DeletePersistentLevelFiles(LevelsAsset pack)
    {
        DeleteOrReport(() => _folder.Disk.Delete(_folder.PathOf(pack.JsonFileName)), pack.JsonFileName);
        DeleteOrReport(() => _folder.Disk.Delete(_folder.PathOf(pack.ZipFileName)), pack.ZipFileName);
        if (pack.IsMainLevels)
            DeleteMainLevelsChunks(pack);
    }

    /// <summary>Sweeps away the staging folders, backups and temporary files of killed runs, once a whole pack stands.</summary>
    public void RemoveLeftovers()
    {
        if (_jobs.CurrentCount > 0 && _chunks.ReadReadyCount() > 0)
            DeleteOrReport(_folder.RemoveLeftovers, "the leftovers of earlier saves");
    }

    private static void ReportFailedPreparation(Exception error)
    {
        if (LevelDisk.IsFailure(error))
            MyDebug.LogWarning($"MainLevels local migration deferred because storage is unavailable. {error.Message}");
        else
            MyDebug.LogError($"The stored MainLevels pack is unusable; the built-in fallback will be used. {error}");
    }

    private static LevelPack? ReadOrReport(Func<LevelPack> read, string context)
    {
        try
        {
            return read();
        }
        catch (Exception e) when (IsPackFailure(e))
        {
            MyDebug.LogException(e, context);
            return null;
        }
    }

    private static void DeleteOrReport(Action delete, string what)
    {
        try
        {
            delete();
        }
        catch (Exception e) when (LevelDisk.IsFailure(e))
        {
            MyDebug.LogError($"Deleting {what} failed: {e}");
        }
    }

    private bool IsMainLevelsStorageReady(LevelsAsset main)
    {
        int count = _chunks.ReadReadyCount();
        main.SetTotalLevelsCount(count);
        return count > 0;
    }

    private async Task SaveAsync(LevelsAsset pack, Func<StagedPack?> stage, CancellationToken superseded)
    {
        // Without the token: a cancelled wait would continue on the thread pool first.
        await _jobs.WaitAsync(CancellationToken.None);
        try
        {
            superseded.ThrowIfCancellationRequested();
            using StagedPack? staged = await App.Current.RunInBackground(stage);
            superseded.ThrowIfCancellationRequested();
            Commit(pack, staged);
        }
        finally
        {
            _jobs.Release();
        }
    }

    private void Commit(LevelsAsset pack, StagedPack? staged)
    {
        if (staged is not null && pack.IsMainLevels)
            _cachedChunks.Clear();
        staged?.Commit();
    }

    /// <summary>Chunks from the whole-pack file or, failing that, from the archive. None when neither is stored.</summary>
    private StagedPack? StageStoredMainPack(LevelsAsset main)
    {
        string wholePack = _folder.PathOf(main.JsonFileName);
        string archive = _folder.PathOf(main.ZipFileName);
        if (File.Exists(wholePack))
        {
            try
            {
                MyDebug.Info("Migrating old MainLevels.json to chunked storage.");
                return StagedPack.FromMainLevels(_folder, _chunks, main, LevelPack.Parse(File.ReadAllBytes(wholePack)));
            }
            catch (InvalidDataException e) when (File.Exists(archive))
            {
                MyDebug.LogException(e, "SplitMainLevelsToChunks failed");
            }
        }

        if (!File.Exists(archive))
            return null;

        MyDebug.Info("Uncompressing old MainLevels.json.gz for local migration.");
        return StagedPack.FromMainLevels(_folder, _chunks, main, LevelPack.Parse(GzipArchive.Decompress(File.ReadAllBytes(archive))));
    }

    private LevelPack? ReadChunk(int start) =>
        ReadOrReport(() => _chunks.Read(start), $"LoadMainLevelsChunkData failed: {_chunks.PathOf(start)}");

    private LevelPack? Remember(int start, LevelPack? chunk)
    {
        if (chunk is null)
            return null;

        _cachedChunks.Remove(start);
        _cachedChunks.Add(start, chunk);
        if (_cachedChunks.Count > MaxCachedMainLevelChunks)
            _cachedChunks.RemoveAt(0);
        return chunk;
    }
}
