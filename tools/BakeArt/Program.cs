// Bakes the drawings in art/ into the pictures in content/pictures/. Run it from the repository's root;
// names given as arguments ("coin", "icons/back") limit it to those.
using SkiaSharp;
using Svg.Skia;

const string Drawings = "art";
const string Pictures = "content/pictures";
const string AppIcon = "app-icon";

if (!Directory.Exists(Drawings))
{
    Console.Error.WriteLine($"There is no folder '{Drawings}' here: run this from the repository's root.");
    return 1;
}

string[] known = [.. Directory.EnumerateFiles(Drawings, "*.svg", SearchOption.AllDirectories)
    .Select(file => Path.ChangeExtension(Path.GetRelativePath(Drawings, file), null).Replace('\\', '/'))];
if (args.Except(known).FirstOrDefault() is { } unknown)
{
    Console.Error.WriteLine($"There is no drawing '{unknown}'.");
    return 1;
}

string[] names = args.Length > 0 ? args : known;
Parallel.ForEach(names, Bake);
File.Copy(Path.Combine(Drawings, "icons/LICENSE-Phosphor.txt"), Path.Combine(Pictures, "icons/LICENSE-Phosphor.txt"), overwrite: true);
Console.WriteLine($"Baked {names.Length} pictures.");
return 0;

static void Bake(string name)
{
    using var svg = new SKSvg();
    SKPicture drawing = svg.Load(Path.Combine(Drawings, name + ".svg")) ?? throw new InvalidDataException($"'{name}' is no drawing.");

    using SKBitmap bitmap = Draw(drawing, name switch
    {
        // Shown at a quarter of their drawn size; 160 pixels keep them sharp on a 4K screen at 40% of the memory.
        _ when name.StartsWith("icons/", StringComparison.Ordinal) => 160f / 256,

        // The window's. It is handed over during the splash, which a larger one would hold up.
        AppIcon => 0.5f,
        _ => 1,
    });

    // Lossy WebP halves the resolution of colour, which frays the edges of small art. In a picture that fills
    // the screen it does not show, and decodes several times faster.
    bool fillsTheScreen = bitmap.Height >= 1920;
    SKWebpEncoderOptions options = fillsTheScreen ? new(SKWebpEncoderCompression.Lossy, 95) : new(SKWebpEncoderCompression.Lossless, 90);
    using SKPixmap pixels = bitmap.PeekPixels();
    using SKData encoded = pixels.Encode(options) ?? throw new InvalidDataException($"'{name}' could not be encoded.");

    string target = Path.Combine(Pictures, name + ".webp");
    Directory.CreateDirectory(Path.GetDirectoryName(target)!);
    File.WriteAllBytes(target, encoded.ToArray());

    // For the desktop's menu and its notification service, which may not read WebP.
    if (name == AppIcon)
    {
        using SKBitmap large = Draw(drawing, scale: 1);
        using SKData png = large.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(Pictures, "icon_1.png"), png.ToArray());
        WriteIcon(drawing, "src/Desktop/quorvanta.ico");
    }
}

// What Windows shows for the program's file: a list of sizes and offsets, then a PNG for each.
static void WriteIcon(SKPicture drawing, string target)
{
    int[] sizes = [16, 24, 32, 48, 256];
    byte[][] images = [.. sizes.Select(size =>
    {
        using SKBitmap bitmap = Draw(drawing, size / drawing.CullRect.Width);
        using SKData png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    })];

    using var icon = new BinaryWriter(File.Create(target));
    Array.ForEach<short>([0, 1, (short)sizes.Length], icon.Write);
    int offset = 6 + 16 * sizes.Length;
    foreach ((int size, byte[] image) in sizes.Zip(images))
    {
        // A size of 256 is written as 0. Then: no palette, one plane, 32 bits a pixel.
        Array.ForEach<byte>([(byte)size, (byte)size, 0, 0, 1, 0, 32, 0], icon.Write);
        Array.ForEach([image.Length, offset], icon.Write);
        offset += image.Length;
    }

    Array.ForEach(images, icon.Write);
}

static SKBitmap Draw(SKPicture drawing, float scale)
{
    var bitmap = new SKBitmap((int)MathF.Round(drawing.CullRect.Width * scale), (int)MathF.Round(drawing.CullRect.Height * scale));
    using var canvas = new SKCanvas(bitmap);
    canvas.Clear();
    canvas.Scale(scale);
    canvas.DrawPicture(drawing);
    return bitmap;
}
