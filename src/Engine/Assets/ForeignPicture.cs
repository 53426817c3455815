using SkiaSharp;

namespace Quorvanta.Engine.Assets;

/// <summary>Pictures from outside. A few kilobytes can announce gigabytes of pixels, so the size is read first.</summary>
public static class ForeignPicture
{
    /// <summary>A 4K screen's worth: 33 MB once decoded.</summary>
    public const int MostPixels = 3840 * 2160;

    /// <summary>Null for what is no picture, or too large a one. The caller disposes it. Works on any thread.</summary>
    public static SKImage? Decode(byte[] bytes)
    {
        using SKImage? encoded = bytes.Length > 0 ? SKImage.FromEncodedData(bytes) : null;
        return encoded is not null && (long)encoded.Width * encoded.Height <= MostPixels
            ? encoded.ToRasterImage(ensurePixelData: true)
            : null;
    }

    /// <summary>The same, but shrunk to about this height while it is read, and null unless it can be read to its end.</summary>
    public static SKImage? Decode(byte[] bytes, float pixelHeight)
    {
        using SKData data = SKData.CreateCopy(bytes);
        using SKCodec? codec = SKCodec.Create(data);
        if (codec is null || (long)codec.Info.Width * codec.Info.Height > MostPixels)
            return null;

        SKSizeI size = codec.GetScaledDimensions(Math.Min(1, pixelHeight / codec.Info.Height));
        using var bitmap = new SKBitmap(size.Width, size.Height);
        if (codec.GetPixels(bitmap.Info, bitmap.GetPixels()) != SKCodecResult.Success)
            return null;
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }
}
