using System.Buffers.Binary;
using System.Diagnostics;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>An X server of the test's own, without a window manager. Skips the test on a machine that cannot have one.</summary>
public sealed class VirtualDisplay : IDisposable
{
    private readonly DirectoryInfo _frameFolder;
    private readonly Process _server;

    public VirtualDisplay()
    {
        bool hasTools = IsInstalled("Xvfb") && IsInstalled("xdotool");
        Assert.SkipWhen(!hasTools && Environment.GetEnvironmentVariable("REQUIRE_REAL_WINDOW") is null, "Needs Xvfb and xdotool.");

        _frameFolder = Directory.CreateTempSubdirectory("quorvanta-display-");
        string[] arguments = ["-displayfd", "1", "-screen", "0", "1600x1200x24", "-fbdir", _frameFolder.FullName, "-nolisten", "tcp",
            "-noreset", "-nocursor"];
        _server = Process.Start(new ProcessStartInfo("Xvfb", arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
        _server.BeginErrorReadLine();
        Name = ":" + (_server.StandardOutput.ReadLine() ?? throw new InvalidOperationException("Xvfb did not start."));
    }

    public string Name { get; }

    /// <summary>Runs xdotool, whose commands can be chained, and answers what it printed.</summary>
    public string Do(string commands)
    {
        var start = new ProcessStartInfo("xdotool", commands) { RedirectStandardOutput = true, Environment = { ["DISPLAY"] = Name } };
        using Process tool = Process.Start(start)!;
        return tool.StandardOutput.ReadToEnd().Trim();
    }

    /// <summary>Cuts from the file in which the server keeps its screen: an XWD header, a colour table, the pixels.</summary>
    public SKBitmap Picture(SKRectI area)
    {
        byte[] dump = File.ReadAllBytes(Path.Combine(_frameFolder.FullName, "Xvfb_screen0"));
        int Header(int field) => BinaryPrimitives.ReadInt32BigEndian(dump.AsSpan(field * 4));
        int pixelsStart = Header(0) + Header(19) * 12, rowBytes = Header(12);

        var picture = new SKBitmap(area.Width, area.Height, SKColorType.Bgra8888, SKAlphaType.Opaque);
        Span<byte> pixels = picture.GetPixelSpan();
        for (int y = 0; y < area.Height; y++)
            dump.AsSpan(pixelsStart + (area.Top + y) * rowBytes + area.Left * 4, picture.RowBytes).CopyTo(pixels[(y * picture.RowBytes)..]);
        for (int alpha = 3; alpha < pixels.Length; alpha += 4)
            pixels[alpha] = 255;
        return picture;
    }

    public void Dispose()
    {
        Terminate(_server);
        _server.WaitForExit();
        _server.Dispose();
        _frameFolder.Delete(recursive: true);
    }

    /// <summary>Sends SIGTERM.</summary>
    internal static void Terminate(Process process)
    {
        using var signal = Process.Start("sh", ["-c", $"kill -TERM {process.Id}"]);
        signal.WaitForExit();
    }

    private static bool IsInstalled(string program) =>
        (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
            .Any(folder => File.Exists(Path.Combine(folder, program)));
}
