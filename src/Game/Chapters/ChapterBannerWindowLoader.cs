using SkiaSharp;

namespace Quorvanta.Game.Chapters;

/// <summary>
/// Holds the banners of a window of chapters, and lets go of all others. A chapter without a banner gets the first one's.
/// </summary>
public sealed class ChapterBannerWindowLoader(Func<int, string> keyResolver, int backCount, int minIndex, int maxIndex) : IDisposable
{
    private readonly Dictionary<int, Load> _loaded = [];
    private readonly Dictionary<string, string> _resolvedKeys = [];
    private int _requestVersion;
    private bool _disposed;

    /// <summary>
    /// The banners from the back count below the index up to it, by chapter. Empty when a newer request has overtaken this one.
    /// </summary>
    public async Task<Dictionary<int, SKImage>> LoadWindowAsync(int index)
    {
        if (_disposed)
            return [];

        int version = ++_requestVersion;
        int end = Math.Clamp(index, minIndex, Math.Max(minIndex, maxIndex));
        int start = Math.Max(end - Math.Max(backCount, 0), minIndex);
        ReleaseWhere(chapter => chapter < start || chapter > end);
        for (int chapter = start; chapter <= end; chapter++)
        {
            if (_loaded.ContainsKey(chapter))
                continue;
            string key = Resolve(keyResolver(chapter));
            Load load = _loaded[chapter] = new Load();
            load.Done = LoadAsync(key, load);
        }

        // This also waits for the loads that an overtaken request began, since that request returns no banners.
        await Task.WhenAll(_loaded.Values.Select(load => load.Done));
        return version != _requestVersion
            ? []
            : _loaded.Where(entry => entry.Value.Handle is not null).ToDictionary(entry => entry.Key, entry => entry.Value.Handle!.Value);
    }

    public void Clear()
    {
        _requestVersion++;
        ReleaseWhere(_ => true);
    }

    public void Dispose()
    {
        _disposed = true;
        Clear();
    }

    private static async Task LoadAsync(string key, Load load)
    {
        try
        {
            load.Handle = await App.Current.Assets.LoadAsync<SKImage>(key);
            if (load.IsReleased)
                load.Handle.Dispose();
        }
        catch (Exception e)
        {
            if (!load.IsReleased)
                MyDebug.LogError($"[ChapterImageWindowLoader] Exception loading key='{key}'\n{e}");
        }
    }

    private string Resolve(string key)
    {
        if (!_resolvedKeys.TryGetValue(key, out string? resolved))
            _resolvedKeys[key] = resolved = App.Current.Assets.Has(key) ? key : keyResolver(minIndex);
        return resolved;
    }

    private void ReleaseWhere(Func<int, bool> isUnwanted)
    {
        foreach ((int chapter, Load load) in _loaded)
        {
            if (!isUnwanted(chapter))
                continue;
            load.IsReleased = true;
            load.Handle?.Dispose();
            _loaded.Remove(chapter);
        }
    }

    private sealed class Load
    {
        public Task Done { get; set; } = Task.CompletedTask;
        public AssetHandle<SKImage>? Handle { get; set; }
        public bool IsReleased { get; set; }
    }
}
