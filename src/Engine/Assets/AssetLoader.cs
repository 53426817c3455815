using SkiaSharp;

namespace Quorvanta.Engine.Assets;

/// <summary>
/// The files under <c>content/</c>, and assets by key with counted handles. A key is one that was registered, or else the name
/// of a picture ("coin", "icons/hint"). Files can be read from any thread; assets belong to the main thread.
/// </summary>
public sealed class AssetLoader(App app, string contentFolder) : IDisposable
{
    private const int UnpackedBudgetBytes = 6 << 20;

    private readonly Dictionary<string, Func<Task<object>>> _sources = [];
    private readonly Dictionary<string, Loaded> _loaded = [];
    private readonly Dictionary<string, SKImage> _keptPictures = [];

    static AssetLoader() => SKGraphics.SetResourceCacheTotalByteLimit(UnpackedBudgetBytes);

    /// <summary>Awaited before an asset is loaded. Tests make a load late, or fail it, through this.</summary>
    public Func<string, Task>? BeforeLoad { get; set; }

    public string PathOf(string contentPath) => Path.Combine(contentFolder, contentPath);

    public bool FileExists(string contentPath) => File.Exists(PathOf(contentPath));

    public string ReadText(string contentPath) => File.ReadAllText(PathOf(contentPath));

    public byte[] ReadBytes(string contentPath) => File.ReadAllBytes(PathOf(contentPath));

    public void Register<T>(string key, Func<T> create) where T : class =>
        _sources[key] = () => Task.FromResult<object>(create());

    /// <summary>A template builds a fresh tree into the object it is given; see <see cref="InstantiateAsync"/>.</summary>
    public void RegisterTemplate(string key, Action<SceneObject> build) => Register(key, () => build);

    public bool Has(string key) => _sources.ContainsKey(key) || FileExists(PicturePath(key));

    /// <summary>How many handles of an asset are out.</summary>
    public int UsersOf(string key) => _loaded.GetValueOrDefault(key)?.Users ?? 0;

    /// <summary>
    /// A small picture that stays for the whole run, packed. It is unpacked where it is painted, and only the latest ones stay so:
    /// a baked graphic needs the pixels once. Large pictures come through <see cref="LoadAsync"/>.
    /// </summary>
    public SKImage Picture(string key)
    {
        if (!_keptPictures.TryGetValue(key, out SKImage? picture))
            _keptPictures[key] = picture = SKImage.FromEncodedData(ReadBytes(PicturePath(key))) ?? throw NoPicture(key);
        return picture;
    }

    /// <summary>Unpacks a <see cref="Picture"/> that is about to be painted, off the main thread.</summary>
    public async Task PreloadPictureAsync(string key)
    {
        if (_keptPictures.ContainsKey(key))
            return;
        if (BeforeLoad is not null)
            await BeforeLoad(key);

        SKImage picture = Picture(key);
        await app.RunInBackground(() =>
        {
            using var corner = new SKBitmap(1, 1);
            picture.ReadPixels(corner.Info, corner.GetPixels(), corner.RowBytes, 0, 0, SKImageCachingHint.Allow);
        });
    }

    /// <summary>Finishes within the call when the asset is ready. Pictures are decoded off the main thread.</summary>
    public async Task<AssetHandle<T>> LoadAsync<T>(string key) where T : class
    {
        if (!_loaded.TryGetValue(key, out Loaded? loaded))
            _loaded[key] = loaded = new Loaded(LoadValueAsync(key));
        loaded.Users++;
        try
        {
            return new AssetHandle<T>((T)await loaded.Value, () => Release(key, loaded));
        }
        catch
        {
            Release(key, loaded);
            throw;
        }
    }

    /// <summary>Builds a template's tree whole, then puts it under the parent. Destroying it releases the template.</summary>
    public async Task<SceneObject> InstantiateAsync(string key, SceneObject parent, bool active = true)
    {
        AssetHandle<Action<SceneObject>> template = await LoadAsync<Action<SceneObject>>(key);
        var instance = new SceneObject(key);
        instance.Add<TemplateUse>().WhileAlive.Register(template.Dispose);
        try
        {
            instance.SetActive(active);
            template.Value(instance);
            instance.SetParent(parent);
            return instance;
        }
        catch
        {
            instance.Destroy();
            throw;
        }
    }

    public void Dispose()
    {
        foreach (SKImage picture in _keptPictures.Values)
            picture.Dispose();
        _keptPictures.Clear();
    }

    private static string PicturePath(string key) => $"pictures/{key}.webp";

    private static InvalidDataException NoPicture(string key) => new($"\"{key}\" is not a picture.");

    private SKImage DecodePicture(string key)
    {
        using SKBitmap bitmap = SKBitmap.Decode(ReadBytes(PicturePath(key))) ?? throw NoPicture(key);
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }

    private async Task<object> LoadValueAsync(string key)
    {
        if (BeforeLoad is not null)
            await BeforeLoad(key);
        if (_sources.TryGetValue(key, out var source))
            return await source();
        return Has(key)
            ? await app.RunInBackground(() => DecodePicture(key))
            : throw new KeyNotFoundException($"There is no asset \"{key}\".");
    }

    private void Release(string key, Loaded loaded)
    {
        if (--loaded.Users > 0)
            return;
        _loaded.Remove(key);
        if (loaded.Value.IsCompletedSuccessfully)
            (loaded.Value.Result as IDisposable)?.Dispose();
    }

    private sealed class Loaded(Task<object> value)
    {
        public Task<object> Value => value;
        public int Users { get; set; }
    }

    private sealed class TemplateUse : Component;
}
