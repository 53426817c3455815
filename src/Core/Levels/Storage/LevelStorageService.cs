namespace Quorvanta.Core.Levels.Storage;

/// <summary>
/// The stored packs of one language. Reading and saving run in the background. A save is committed only while the load that
/// asked for it is still the current one.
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

    /// <summary>A save is at work on the files.</summary>
    public bool IsBusy => _jobs.CurrentCount == 0;

    /// <summary>Whether an error means that a pack cannot be had from the disk: it is damaged, or the disk fails.</summary>
    public static bool IsPackFailure(Exception error) => error is InvalidDataException || LevelDisk.IsFailure(error);

    /// <exception cref="InvalidDataException">The archive does not hold a pack that can be played.</exception>
    /// <exception cref="LevelStorageWriteException">The disk would not take it.</exception>
    public Task SaveDownloadedArchiveAsync(LevelsAsset pack, byte[] archive, int leastLevels, CancellationToken superseded) =>
        SaveAsync(pack, () => StagedPack.FromArchive(_folder, _chunks, pack, archive, leastLevels), superseded);

    /// <summary>Stores the built-in main pack as chunks. False, with the reason logged, when that fails.</summary>
    public async Task<bool> SplitMainLevelsToChunksAsync(LevelsAsset main, LevelPack levels, string source, CancellationToken superseded)
    {
        try
        {
            await SaveAsync(main, () => StagedPack.FromMainLevels(_folder, _chunks, main, levels, main.BuiltIn.Version), superseded);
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

    /// <summary>Reads the chunk of a level in the background. None, with the reason logged, unless that level can be played.</summary>
    public async Task<LevelPack?> LoadMainLevelsChunkAsync(int index, LevelsAsset main, CancellationToken superseded)
    {
        LevelPack? cached = _cachedChunks.GetValueOrDefault(MainLevelsChunks.StartOf(index));
        LevelPack? chunk = await App.Current.RunInBackground(() => CheckedChunk(index, main, cached));
        superseded.ThrowIfCancellationRequested();
        return Remember(index, chunk);
    }

    /// <summary>
    /// The chunk of a level, at once. When that level cannot be played, the chunks are built anew from the archive, unless a job
    /// is at work on the files. None when that does not help.
    /// </summary>
    public LevelPack? LoadMainLevelsChunk(int index, LevelsAsset main)
    {
        LevelPack? chunk = CheckedChunk(index, main, _cachedChunks.GetValueOrDefault(MainLevelsChunks.StartOf(index)));
        if (chunk is not null || IsBusy)
            return Remember(index, chunk);

        try
        {
            using StagedPack? staged = StageStoredMainPack(main);
            _cachedChunks.Clear();
            staged?.Commit();
            return staged is not null && IsMainLevelsStorageReady(main) ? Remember(index, CheckedChunk(index, main, null)) : null;
        }
        catch (Exception e) when (IsPackFailure(e))
        {
            ReportFailedPreparation(e);
            return null;
        }
    }

    /// <summary>The stored copy of a pack that is kept in one file, or else its archive. None when neither is sound.</summary>
    public Task<LevelPack?> ReadWholePackAsync(LevelsAsset pack) =>
        App.Current.RunInBackground(() => ReadIfStored(pack.JsonFileName, LevelPack.ReadFile) ?? ReadArchive(pack));

    /// <summary>None when there is none, or it is damaged.</summary>
    public LevelPack? ReadArchive(LevelsAsset pack) => ReadIfStored(pack.ZipFileName, Unpack);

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
        if (!IsBusy && _chunks.ReadReadyCount() > 0)
            DeleteOrReport(_folder.RemoveLeftovers, "the leftovers of earlier saves");
    }

    private static void ReportFailedPreparation(Exception error)
    {
        if (LevelDisk.IsFailure(error))
            MyDebug.LogWarning($"MainLevels local migration deferred because storage is unavailable. {error.Message}");
        else
            MyDebug.LogError($"The stored MainLevels pack is unusable; the built-in fallback will be used. {error}");
    }

    private static LevelPack Unpack(string archive) => LevelPack.Parse(GzipArchive.Decompress(File.ReadAllBytes(archive)));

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
            await App.Current.RunInBackground(() =>
            {
                using StagedPack? staged = stage();
                superseded.ThrowIfCancellationRequested();
                staged?.Commit();
            });
        }
        finally
        {
            // Also after a failure, which may come when the new chunks already stand.
            if (pack.IsMainLevels)
                _cachedChunks.Clear();
            _jobs.Release();
        }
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
                return StagedPack.FromMainLevels(_folder, _chunks, main, LevelPack.ReadFile(wholePack), main.CurrentVersion);
            }
            catch (InvalidDataException e) when (File.Exists(archive))
            {
                MyDebug.LogException(e, "SplitMainLevelsToChunks failed");
            }
        }

        if (!File.Exists(archive))
            return null;

        MyDebug.Info("Uncompressing old MainLevels.json.gz for local migration.");
        return StagedPack.FromMainLevels(_folder, _chunks, main, Unpack(archive), main.CurrentVersion);
    }

    private LevelPack? ReadIfStored(string fileName, Func<string, LevelPack> read)
    {
        string path = _folder.PathOf(fileName);
        return File.Exists(path) ? ReadOrReport(() => read(path), $"The stored pack is unreadable: {path}") : null;
    }

    private LevelPack? CheckedChunk(int index, LevelsAsset main, LevelPack? cached)
    {
        int start = MainLevelsChunks.StartOf(index);
        return ReadOrReport(Read, $"LoadMainLevelsChunkData failed: {_chunks.PathOf(start)}");

        LevelPack Read()
        {
            LevelPack chunk = cached ?? _chunks.Read(start, main.AllLevelsCount);
            return chunk.FindMainLevelFault(index, _folder.Language) is { } fault ? throw new InvalidDataException(fault) : chunk;
        }
    }

    private LevelPack? Remember(int index, LevelPack? chunk)
    {
        if (chunk is null)
            return null;

        int start = MainLevelsChunks.StartOf(index);
        _cachedChunks.Remove(start);
        _cachedChunks.Add(start, chunk);
        if (_cachedChunks.Count > MaxCachedMainLevelChunks)
            _cachedChunks.RemoveAt(0);
        return chunk;
    }
}
