using SkiaSharp;

namespace Quorvanta.Engine.Typography;

/// <summary>The pictures that <c>&lt;sprite index=N&gt;</c> stands for in a text.</summary>
public sealed class InlineIcons
{
    private readonly Dictionary<int, string> _pictureKeys = [];

    public static void Set(int index, string pictureKey) => App.Shared<InlineIcons>()._pictureKeys[index] = pictureKey;

    internal static SKImage? Find(int index) =>
        App.Shared<InlineIcons>()._pictureKeys.TryGetValue(index, out string? key) ? App.Current.Assets.Picture(key) : null;
}
