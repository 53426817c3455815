using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>An avatar. Its name is stored and sent to other players, so it never changes.</summary>
/// <param name="picture">Its name in content/pictures.</param>
public sealed class ItemImage(string name, string picture)
{
    public string Name => name;

    public string Picture => picture;

    /// <summary>Null until it is loaded, and when it could not be.</summary>
    public SKImage? Image { get; internal set; }
}
