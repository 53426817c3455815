using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A picture too large to keep for the whole run: decoded and scaled off the main thread, let go when hidden.</summary>
public sealed class LargePicture : Component
{
    private AssetHandle<SKImage>? _loaded;

    public Image Image { get; private set; } = null!;

    /// <summary>Its name in content/pictures.</summary>
    public required string Picture
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            RunWhileEnabled(LoadAsync);
        }
    }

    protected override void Build() => Image = Object.Add(new Image { BakesAhead = true });

    protected override void OnEnabled() => RunWhileEnabled(LoadAsync);

    protected override void OnDisabled() => Replace(null);

    private async Task LoadAsync(CancellationToken disabled)
    {
        string wanted = Picture;
        AssetHandle<SKImage> loaded = await App.Current.Assets.LoadAsync<SKImage>(wanted);
        if (disabled.IsCancellationRequested || wanted != Picture)
            loaded.Dispose();
        else
            Replace(loaded);
    }

    private void Replace(AssetHandle<SKImage>? loaded)
    {
        Image.Picture = loaded?.Value;
        _loaded?.Dispose();
        _loaded = loaded;
    }
}
