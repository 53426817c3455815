using SkiaSharp;

namespace Quorvanta.Shell.Look;

/// <summary>A garden, cut and scaled to one size of the window.</summary>
internal sealed record GardenPicture(string Name, SKSizeI Size, SKImage Image) : IDisposable
{
    /// <summary>
    /// The height that stays put when a very wide window enlarges the garden, so that the dome never grows into the logo.
    /// </summary>
    private const float DomeTop = 0.28f;

    /// <summary>Canvas units in which the garden's top edge fades into the plain sky of a tall window.</summary>
    private const float SkyBlend = 260;

    /// <summary>Slow; call it off the main thread.</summary>
    public static GardenPicture Render(AssetLoader assets, string name, SKColor sky, SKSizeI window, float pixelScale)
    {
        using SKCodec codec =
            SKCodec.Create(assets.PathOf($"pictures/{name}.webp")) ?? throw new InvalidDataException($"\"{name}\" is not a picture.");
        float scale = MathF.Max(pixelScale, (float)window.Width / codec.Info.Width);
        var size = new SKSizeI((int)MathF.Ceiling(codec.Info.Width * scale), (int)MathF.Round(codec.Info.Height * scale));

        int spare = window.Height - size.Height;
        if (scale < 1 && spare <= 0)
            return new GardenPicture(name, window, DecodePart(codec, name, window, scale, top: -spare * DomeTop));

        // The decoder shrinks as it reads, so a small window never holds the 26 MB of the whole garden.
        SKSizeI decodedSize = scale < 1 ? size : codec.Info.Size;
        using SKBitmap decoded = SKBitmap.Decode(codec, Opaque(decodedSize)) ?? throw Damaged(name);

        SKMatrix place = SKMatrix.CreateScaleTranslation(
            (float)size.Width / decodedSize.Width, (float)size.Height / decodedSize.Height,
            (window.Width - size.Width) / 2, spare > 0 ? spare : MathF.Round(spare * DomeTop));

        // Clamped, the top row goes on upwards in a tall window: sky, glow and the lanterns' cords.
        SKSamplingOptions sampling = scale <= 1 ? SKSamplingOptions.Default : new SKSamplingOptions(SKFilterMode.Linear);
        decoded.SetImmutable();
        using SKImage source = SKImage.FromBitmap(decoded);
        using SKShader shader = source.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, sampling, place);
        using var paint = new SKPaint { Shader = shader };
        using var surface = SKSurface.Create(Opaque(window));
        surface.Canvas.DrawPaint(paint);
        if (spare > 0)
        {
            using var haze = SKShader.CreateLinearGradient(
                new SKPoint(0, spare - SkyBlend * scale), new SKPoint(0, spare), [sky, sky.WithAlpha(0)], SKShaderTileMode.Clamp);
            paint.Shader = haze;
            surface.Canvas.DrawRect(0, 0, window.Width, spare, paint);
        }
        return new GardenPicture(name, window, surface.Snapshot());
    }

    public void Dispose() => Image.Dispose();

    /// <summary>For a garden that covers the window: the decoder cuts and shrinks it into the very pixels that are shown.</summary>
    private static SKImage DecodePart(SKCodec codec, string name, SKSizeI window, float scale, float top)
    {
        SKSizeI whole = codec.Info.Size;
        var size = new SKSizeI(Math.Min(whole.Width, (int)(window.Width / scale)), Math.Min(whole.Height, (int)(window.Height / scale)));

        // It cuts only at even pixels.
        var part = SKRectI.Create(new SKPointI((whole.Width - size.Width) / 2 & ~1, (int)(top / scale) & ~1), size);
        using var bitmap = new SKBitmap(Opaque(window));
        if (codec.GetPixels(bitmap.Info, bitmap.GetPixels(), new SKCodecOptions(part)) != SKCodecResult.Success)
            throw Damaged(name);
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }

    private static InvalidDataException Damaged(string name) => new($"\"{name}\" is damaged.");

    private static SKImageInfo Opaque(SKSizeI size) => new(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);
}
