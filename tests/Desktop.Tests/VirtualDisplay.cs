using System.Buffers.Binary;
using System.Diagnostics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>An X server of the test's own, at first without a window manager. Skips the test on a machine that cannot have one.</summary>
public sealed class VirtualDisplay : IDisposable
{
    private readonly DirectoryInfo _frameFolder;
    private readonly Process _server;
    private Process? _windowManager;

    public VirtualDisplay()
    {
        bool hasTools = IsInstalled("Xvfb") && IsInstalled("xdotool");
        Assert.SkipWhen(!hasTools && !IsRequired, "Needs Xvfb and xdotool.");

        _frameFolder = Directory.CreateTempSubdirectory("quorvanta-display-");
        string[] arguments = ["-displayfd", "1", "-screen", "0", $"{Screen.Width}x{Screen.Height}x24", "-fbdir", _frameFolder.FullName,
            "-nolisten", "tcp", "-noreset", "-nocursor"];
        _server = Process.Start(new ProcessStartInfo("Xvfb", arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
        _server.BeginErrorReadLine();
        Name = ":" + (_server.StandardOutput.ReadLine() ?? throw new InvalidOperationException("Xvfb did not start."));
    }

    /// <summary>Whether a missing tool fails the tests, and does not skip them.</summary>
    public static bool IsRequired => Environment.GetEnvironmentVariable("REQUIRE_REAL_WINDOW") is not null;

    public static SKRectI Screen => SKRectI.Create(1600, 1200);

    public string Name { get; }

    /// <summary>Openbox as it comes, which holds every press back for a moment to focus the window under it.</summary>
    public void StartWindowManager()
    {
        Assert.SkipWhen(!IsInstalled("openbox") && !IsRequired, "Needs openbox.");

        // Without frames: xdotool would count them twice in a window's position.
        string settings = Path.Combine(_frameFolder.FullName, "openbox.xml");
        File.WriteAllText(settings, File.ReadAllText("/etc/xdg/openbox/rc.xml").Replace("<keepBorder>yes", "<keepBorder>no")
            .Replace("</applications>", """<application class="*"><decor>no</decor></application></applications>"""));
        _windowManager = Process.Start(new ProcessStartInfo("openbox", ["--sm-disable", "--config-file", settings, "--startup", "echo"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["DISPLAY"] = Name, ["XDG_CACHE_HOME"] = _frameFolder.FullName },
        })!;
        _windowManager.BeginErrorReadLine();
        while (_windowManager.StandardOutput.ReadLine() is var line and not "")
            Assert.True(line is not null, "Openbox did not start.");
    }

    /// <param name="search">Options of xdotool's search.</param>
    public SKRectI? FindWindow(string search) => Do($"search --onlyvisible --limit 1 {search}") is { Length: > 0 } id ? BoundsOf(id) : null;

    public SKRectI? BoundsOf(string window)
    {
        string geometry = Do($"getwindowgeometry --shell {window}");
        int Read(string name) => int.Parse(Regex.Match(geometry, $@"^{name}=(-?\d+)", RegexOptions.Multiline).Groups[1].Value);
        return geometry == "" ? null : SKRectI.Create(Read("X"), Read("Y"), Read("WIDTH"), Read("HEIGHT"));
    }

    /// <summary>Into <c>artifacts/pictures</c>, beside those of the headless player.</summary>
    public void SavePicture(SKRectI area, string name)
    {
        using SKBitmap picture = Picture(area);
        using SKData png = picture.Encode(SKEncodedImageFormat.Png, 100);
        string folder = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "../../../pictures")).FullName;
        File.WriteAllBytes(Path.Combine(folder, name + ".png"), png.ToArray());
    }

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
        _windowManager?.Kill();
        _windowManager?.WaitForExit();
        _windowManager?.Dispose();
        Signal(_server.Id, "TERM");
        _server.WaitForExit();
        _server.Dispose();
        _frameFolder.Delete(recursive: true);
    }

    internal static void Signal(int processId, string name)
    {
        using var signal = Process.Start("sh", ["-c", $"kill -{name} {processId}"]);
        signal.WaitForExit();
    }

    internal static bool IsInstalled(string program) =>
        (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
            .Any(folder => File.Exists(Path.Combine(folder, program)));
}
