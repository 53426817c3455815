using System.Collections.Concurrent;
using System.Diagnostics;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>The real program in a real window, played from outside in real time. Points are the window's pixels.</summary>
public sealed class RealGame : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    private readonly VirtualDisplay? _display;
    private readonly Process _process;
    private readonly ConcurrentQueue<string> _output = new();

    /// <param name="soundFile">Receives what the game plays, as raw samples.</param>
    /// <param name="busAddress">Of a <see cref="DesktopSession"/>. Without one the game has no session bus.</param>
    /// <param name="missingLibrary">The system's own one is hidden behind an empty file.</param>
    /// <param name="startsAt">What the game's calendar says at its start, in the time zone UTC. Without it, the machine's holds.</param>
    /// <param name="outputFile">Gets what the game writes, and <see cref="Output"/> stays empty.</param>
    /// <param name="soundServer">The folder of a <see cref="SoundServer"/>, which may start later than the game.</param>
    /// <param name="command">What to run in place of <see cref="Command"/>.</param>
    public RealGame(
        VirtualDisplay? display, string dataFolder, string[]? arguments = null, string? soundFile = null, string? busAddress = null,
        string? missingLibrary = null, DateTimeOffset? startsAt = null, string? outputFile = null, string? soundServer = null,
        string[]? command = null)
    {
        _display = display;
        string redirection = outputFile is null ? "" : $">{outputFile} 2>&1";
        var start = new ProcessStartInfo("sh", ["-c", $"""exec "$@" {redirection}""", "sh", .. command ?? Command, .. arguments ?? []])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        SetEnvironment(start, display, dataFolder, busAddress, soundFile);
        if (soundServer is not null)
            (start.Environment["SDL_AUDIO_DRIVER"], start.Environment[SoundServer.FolderVariable]) = ("pulseaudio", soundServer);
        if (missingLibrary is not null)
        {
            File.WriteAllText(Path.Combine(dataFolder, missingLibrary), "");
            start.Environment["LD_LIBRARY_PATH"] = dataFolder;
        }

        if (startsAt is { } time)
            SetCalendar(start, time);
        _process = Process.Start(start)!;
        _process.OutputDataReceived += (_, line) => _output.Enqueue(line.Data ?? "");
        _process.ErrorDataReceived += (_, line) => _output.Enqueue(line.Data ?? "");
        _process.BeginOutputReadLine();
        _process.BeginErrorReadLine();
    }

    /// <summary>The published game, if the variable names its folder; otherwise the program as the tests were built with it.</summary>
    public static string[] Command => Environment.GetEnvironmentVariable("PUBLISHED_GAME") is { } folder
        ? [Path.Combine(folder, "Quorvanta")]
        : ["dotnet", Path.Combine(AppContext.BaseDirectory, "Quorvanta.dll")];

    /// <summary>Standard output and error so far.</summary>
    public string Output => string.Join('\n', _output);

    /// <summary>On the display; waits for the window to appear.</summary>
    public SKRectI Bounds => Display.BoundsOf(Window) ?? throw new InvalidOperationException("The window has gone.");

    private VirtualDisplay Display => _display ?? throw new InvalidOperationException("This game was started without a display.");

    private string Window
    {
        get
        {
            if (field is null or "")
                WaitUntil("a window", () => (field = Display.Do($"search --onlyvisible --pid {_process.Id}")) != "");
            return field!;
        }
    }

    public static string ConfigFolderOf(string dataFolder) => Path.Combine(dataFolder, "config");

    /// <summary>The one certificate that the game trusts, if a test writes this file.</summary>
    public static string TrustedCertificateOf(string dataFolder) => Path.Combine(dataFolder, "trusted.pem");

    /// <summary>Keeps the program away from the developer's own display, loudspeaker, session bus, autostart folder and region.</summary>
    public static void SetEnvironment(
        ProcessStartInfo start, VirtualDisplay? display, string dataFolder, string? busAddress, string? soundFile = null)
    {
        start.Environment["DISPLAY"] = display?.Name ?? "";
        start.Environment["SDL_VIDEO_DRIVER"] = "x11";
        start.Environment["SDL_AUDIO_DRIVER"] = soundFile is null ? "dummy" : "disk";
        start.Environment["SDL_AUDIO_DISK_OUTPUT_FILE"] = soundFile;
        start.Environment["QUORVANTA_DATA_FOLDER"] = dataFolder;
        start.Environment["DBUS_SESSION_BUS_ADDRESS"] = busAddress ?? "disabled:";
        start.Environment["SSL_CERT_FILE"] = TrustedCertificateOf(dataFolder);
        start.Environment["PATH"] = $"{dataFolder}:{Environment.GetEnvironmentVariable("PATH")}"; // For a browser of the test's own.
        start.Environment["XDG_CONFIG_HOME"] = ConfigFolderOf(dataFolder);
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // A killed game would leave their pipes in the temporary folder.
        start.Environment["LC_ALL"] = "C.UTF-8"; // In some regions the consent form would open.
        if (File.Exists(ZoneFileOf(dataFolder)))
            start.Environment["TZ"] = ZoneFileOf(dataFolder);
    }

    /// <summary>Moves the machine to another time zone, also for programs that run already if it was moved before their start.</summary>
    /// <param name="hoursEast">Of Greenwich.</param>
    public static void MoveTo(int hoursEast, string dataFolder)
    {
        string zone = $"/usr/share/zoneinfo/Etc/GMT{-hoursEast:+0;-0}"; // Their names count to the west.
        Assert.SkipWhen(!File.Exists(zone) && !VirtualDisplay.IsRequired, "Needs the system's time zones.");
        File.Copy(zone, ZoneFileOf(dataFolder), overwrite: true);
    }

    public static float Lightness(SKBitmap picture, SKPoint point)
    {
        picture.GetPixel((int)point.X, (int)point.Y).ToHsl(out _, out _, out float lightness);
        return lightness;
    }

    public SKBitmap Picture() => Display.Picture(Bounds);

    public void SavePicture(string name) => Display.SavePicture(Bounds, name);

    public bool Shows(Spot spot)
    {
        using SKBitmap picture = Picture();
        (SKColor seen, SKColor known) = (picture.GetPixel((int)spot.Point.X, (int)spot.Point.Y), spot.Colour);
        return Math.Abs(seen.Red - known.Red) + Math.Abs(seen.Green - known.Green) + Math.Abs(seen.Blue - known.Blue) < 24;
    }

    public void Tap(SKPoint point) => Swipe(point);

    /// <summary>With no time between press and release, as a tap on a touchpad has none.</summary>
    public void ClickBriefly(SKPoint point) =>
        Display.Do($"mousemove --window {Window} {(int)point.X} {(int)point.Y} sleep 0.04 click 1 mousemove --window {Window} 0 0");

    /// <summary>
    /// Presses at the first point, jumps through the others as a fast mouse does, and lets go. Then the pointer goes to the corner:
    /// under it, a button that has missed the click would look different, and pass for gone.
    /// </summary>
    public void Swipe(params SKPoint[] points)
    {
        string[] moves = Array.ConvertAll(points, point => $"mousemove --window {Window} {(int)point.X} {(int)point.Y} sleep 0.04");
        Display.Do($"{moves[0]} mousedown 1 {string.Join(' ', moves)} mouseup 1 mousemove --window {Window} 0 0");
    }

    /// <param name="key">As X names it: "Escape", "ctrl+a".</param>
    public void Press(string key) => Display.Do($"windowfocus {Window} key {key}");

    public void Place(SKRectI bounds) =>
        Display.Do($"windowsize {Window} {bounds.Width} {bounds.Height} windowmove {Window} {bounds.Left} {bounds.Top}");

    public void WaitForOutput(string text) => WaitUntil($"\"{text}\"", () => Output.Contains(text, StringComparison.Ordinal));

    public void WaitForPicture(string what, Func<SKBitmap, bool> isThere) => WaitUntil(what, () =>
    {
        using SKBitmap picture = Picture();
        return isThere(picture);
    });

    public void WaitUntil(string what, Func<bool> condition)
    {
        for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(50))
        {
            if (waited.Elapsed <= Patience && !_process.HasExited)
                continue;
            _display?.SavePicture(VirtualDisplay.Screen, $"in-vain-{_process.Id}");
            Assert.Fail($"Waited in vain for {what}; see the picture in-vain-{_process.Id}. The game wrote:\n{Output}");
        }
    }

    /// <summary>Sends SIGTERM.</summary>
    /// <returns>The exit code.</returns>
    public int Terminate()
    {
        VirtualDisplay.Signal(_process.Id, "TERM");
        return WaitForExit();
    }

    /// <returns>The exit code.</returns>
    public int WaitForExit()
    {
        Assert.True(_process.WaitForExit(Patience), $"The game did not end. It wrote:\n{Output}");
        _process.WaitForExit(); // Lets the last lines arrive.
        return _process.ExitCode;
    }

    public void Dispose()
    {
        _process.Kill(entireProcessTree: true); // SDL shows a message box from a child, which would hold the output open.
        _process.WaitForExit();
        _process.Dispose();
    }

    private static string ZoneFileOf(string dataFolder) => Path.Combine(dataFolder, "zone");

    private static void SetCalendar(ProcessStartInfo start, DateTimeOffset time)
    {
        string? library = Directory.GetDirectories("/usr/lib").Append("/usr/lib")
            .Select(folder => Path.Combine(folder, "faketime/libfaketimeMT.so.1")).FirstOrDefault(File.Exists);
        Assert.SkipWhen(library is null && !VirtualDisplay.IsRequired, "Needs libfaketime.");

        start.Environment["LD_PRELOAD"] = library ?? throw new FileNotFoundException("libfaketime is not installed.");
        start.Environment["FAKETIME"] = $"{(time - TimeProvider.System.GetUtcNow()).TotalSeconds:+0;-0}";
        start.Environment["FAKETIME_DONT_FAKE_MONOTONIC"] = "1";
        start.Environment["FAKETIME_FORCE_MONOTONIC_FIX"] = "0"; // With it, every timed wait ends at once.
        start.Environment["TZ"] = "UTC";
    }
}
