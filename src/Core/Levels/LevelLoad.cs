using System.Text;
using Quorvanta.Core.Levels.Storage;
using Quorvanta.Engine.Net;

namespace Quorvanta.Core.Levels;

/// <summary>
/// One load of a language's packs: the pack list, then both packs side by side. Each pack comes from the server when that has a
/// newer one, else from storage, else from the game's own content.
/// </summary>
/// <param name="superseded">Cancelled when a newer load takes over; this one then stops at its next step and changes nothing more.</param>
internal sealed class LevelLoad(LevelKeeper keeper, LevelDownloadService downloads, CancellationToken superseded)
{
    /// <summary>Those whose last loading ended in the game's own content.</summary>
    private readonly HashSet<LevelsAsset> _builtInPacks = [];

    private LevelStorageService Storage => keeper.Storage;

    /// <summary>Answers whether the level that the player will start with can be played.</summary>
    public async Task<bool> RunAsync()
    {
        HashSet<string> builtInLabels = await UpdatePackListAsync();
        await Task.WhenAll(UpdatePackAsync(keeper.MainLevels, builtInLabels), UpdatePackAsync(keeper.DailyLevels, builtInLabels));
        superseded.ThrowIfCancellationRequested();

        int requested = Prefs.GetStartupRequestedMainLevel();
        bool isPlayable = LevelSelectionService.TryGetPlayableMainLevelIndex(keeper, requested, out _);
        if (!isPlayable && keeper.MainLevels is { } main)
        {
            MyDebug.LogWarning($"Main level {requested} is not playable from cache/server. Recovering bundled main levels.");
            await LoadBuiltInMainLevelsAsync(main);
            await RebuildOrderAsync();
            isPlayable = LevelSelectionService.TryGetPlayableMainLevelIndex(keeper, requested, out _);
        }

        Storage.RemoveLeftovers();
        return isPlayable;
    }

    /// <returns>The labels of the packs that the game itself has in a newer version than the server or the stored list.</returns>
    private async Task<HashSet<string>> UpdatePackListAsync()
    {
        string address = $"levels/{keeper.Language}/LevelsInformation.json";
        string? builtInText = await ReadBuiltInAsync(address, Encoding.UTF8.GetString);
        LevelsInformation? builtIn = LevelsInformation.TryParse(builtInText);
        if (builtIn is null && builtInText is not null)
            MyDebug.LogWarning($"Local LevelsInformation is invalid. Address: {address}");

        LevelsInformation known = await DownloadPackListAsync()
            ?? LevelsInformation.TryParse(Prefs.GetLatestLevelsInformation(keeper.Language))
            ?? LevelsInformation.TryParse(DefaultData.GetDefaultLevelsInformation())
            ?? LevelsInformation.Empty;

        builtIn ??= LevelsInformation.Empty;
        LevelsInformation merged = known.MergeNewer(builtIn, out HashSet<string> builtInLabels);

        // Stored only once it was applied: a list that fails here would fail every later start.
        keeper.UpdateInformation(merged, builtIn);
        Prefs.SetLatestLevelsInformation(keeper.Language, merged.ToJson());
        return builtInLabels;
    }

    private async Task<LevelsInformation?> DownloadPackListAsync()
    {
        HttpResult answer = await downloads.DownloadListAsync();
        superseded.ThrowIfCancellationRequested();
        if (answer.IsSuccess && LevelsInformation.TryParse(answer.Text) is { } list)
        {
            WebsiteFinder.RefreshGeneratedFailure();
            return list;
        }

        WebsiteFinder.RecordGeneratedFailure();
        if (answer.IsSuccess)
        {
            MyDebug.LogError("Wrong levels information is in server; cached/default information is kept. "
                + "Server LevelsInformation has no valid Informations entries.");
        }
        else
        {
            MyDebug.Info($"Levels information download error: {answer.Error}");
        }

        return null;
    }

    private async Task UpdatePackAsync(LevelsAsset? pack, HashSet<string> builtInLabels)
    {
        if (pack is null)
            return;

        Storage.MigrateLegacyFiles(pack);
        if (builtInLabels.Contains(pack.Label))
        {
            if (pack.IsOutdated)
                Storage.DeletePersistentLevelFiles(pack);
            if (await LoadPackAsync(pack))
                pack.UpdateVersion();
            return;
        }

        // Loading makes it outdated when the stored pack is beyond repair.
        if (!pack.IsOutdated && await LoadPackAsync(pack) && !pack.IsOutdated)
            return;

        // A version counts as stored only once it is in use; otherwise the next load tries again.
        bool isSaved = await DownloadPackAsync(pack);
        _builtInPacks.Remove(pack);
        if (await LoadPackAsync(pack) && isSaved && !_builtInPacks.Contains(pack))
            pack.UpdateVersion();
    }

    private async Task<bool> DownloadPackAsync(LevelsAsset pack)
    {
        HttpResult answer = await downloads.DownloadPackAsync(pack);
        superseded.ThrowIfCancellationRequested();
        try
        {
            if (answer.IsSuccess)
            {
                await Storage.SaveDownloadedArchiveAsync(pack, answer.Body, await LeastLevelsAsync(pack), superseded);
                WebsiteFinder.RefreshGeneratedFailure();
                return true;
            }

            MyDebug.Info($"Levels download error for {pack.Label}: {answer.Error}");
        }
        catch (LevelStorageWriteException e)
        {
            string detail = e.RequiredBytes >= 0 ? $"Required bytes: {e.RequiredBytes}, available bytes: {e.AvailableBytes}. " : "";
            MyDebug.LogWarning($"Levels download could not be saved for {pack.Label}. {detail}"
                + "Existing local levels were kept and the download will be retried later.");
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // Whatever a server sends, it must not cost the player the packs that are there.
            MyDebug.LogError($"DownloadLevelsGzip failed for {pack.Label}; local levels are kept. {e.Message}");
        }

        WebsiteFinder.RecordGeneratedFailure();
        return false;
    }

    /// <summary>A new main pack must reach the player's level, or at least as far as the one that it replaces.</summary>
    private async Task<int> LeastLevelsAsync(LevelsAsset pack)
    {
        if (!pack.IsMainLevels)
            return 1;

        int replaced = await Storage.PrepareMainLevelsLocalStorageAsync(pack, superseded) ? pack.AllLevelsCount : pack.BuiltIn.Count;
        return Math.Min(Prefs.GetMainLevel(keeper.Language) + 1, replaced);
    }

    /// <summary>Loads what is stored, or else the built-in pack, and answers whether there is something to play.</summary>
    private async Task<bool> LoadPackAsync(LevelsAsset pack)
    {
        superseded.ThrowIfCancellationRequested();
        if (pack.IsMainLevels)
        {
            if (!await LoadStoredMainLevelsAsync(pack))
                await LoadBuiltInMainLevelsAsync(pack);
            await RebuildOrderAsync();
        }
        else if ((await Storage.ReadWholePackAsync(pack) ?? await FallBackToBuiltInPackAsync(pack)) is { } levels)
        {
            pack.SetLevelsData(levels);
        }

        superseded.ThrowIfCancellationRequested();
        pack.IsLoaded = true;
        return pack.HasUsableLevelsData;
    }

    private async Task<bool> LoadStoredMainLevelsAsync(LevelsAsset main)
    {
        if (!await Storage.PrepareMainLevelsLocalStorageAsync(main, superseded))
            return false;
        if (await LoadUnlockedChunkAsync(main))
            return true;

        // Without chunks, preparing builds them from the archive.
        Storage.DeleteMainLevelsChunks(main);
        return await Storage.PrepareMainLevelsLocalStorageAsync(main, superseded) && await LoadUnlockedChunkAsync(main);
    }

    private async Task LoadBuiltInMainLevelsAsync(LevelsAsset main)
    {
        main.ClearRuntimeData();
        if (await FallBackToBuiltInPackAsync(main) is not { } levels)
            return;

        if (await Storage.SplitMainLevelsToChunksAsync(main, levels, main.BuiltInAddress, superseded)
            && await Storage.PrepareMainLevelsLocalStorageAsync(main, superseded)
            && await LoadUnlockedChunkAsync(main))
        {
            return;
        }

        main.SetLevelsData(levels);
        MyDebug.LogWarning(
            "MainLevels was loaded whole from the built-in asset because chunk creation failed. This is not memory efficient.");
    }

    private async Task<bool> LoadUnlockedChunkAsync(LevelsAsset main)
    {
        int index = Math.Clamp(Prefs.UnlockedLevel, 0, main.AllLevelsCount - 1);
        if (await Storage.LoadMainLevelsChunkAsync(index, main, superseded) is not { } chunk)
            return false;

        main.SetRuntimeLevelsData(chunk);
        return true;
    }

    private async Task RebuildOrderAsync()
    {
        keeper.SeasonsText = await ReadBuiltInAsync("levels/MainLevelsInfo.json", Encoding.UTF8.GetString);
        keeper.RebuildOrder();
    }

    private Task<LevelPack?> FallBackToBuiltInPackAsync(LevelsAsset pack)
    {
        superseded.ThrowIfCancellationRequested();
        _builtInPacks.Add(pack);
        pack.FallBackToBuiltInVersion();
        return ReadBuiltInAsync(pack.BuiltInAddress, bytes => LevelPack.Parse(bytes));
    }

    private async Task<T?> ReadBuiltInAsync<T>(string address, Func<byte[], T> parse) where T : class
    {
        T? content = null;
        try
        {
            content = await App.Current.RunInBackground(() => parse(App.Current.Assets.ReadBytes(address)));
        }
        catch (Exception e) when (LevelStorageService.IsPackFailure(e))
        {
            MyDebug.LogException(e, $"Failed to load the built-in level file. Address: {address}");
        }

        superseded.ThrowIfCancellationRequested();
        return content;
    }
}
