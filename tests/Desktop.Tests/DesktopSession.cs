using System.Diagnostics;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

/// <summary>A session bus of the test's own with a real notification service, and a folder in place of the user's autostart.</summary>
public sealed class DesktopSession : IDisposable
{
    private const string Daemon = "/usr/lib/notification-daemon/notification-daemon";

    /// <summary>Names the bus only once the service is on it: a delivery that comes too early waits a minute for its next try.</summary>
    private const string StartScript = $"""
        until dbus-send --print-reply --dest=org.freedesktop.DBus / org.freedesktop.DBus.GetNameOwner \
            string:org.freedesktop.Notifications >/dev/null
        do sleep 0.1; kill -0 $$ || exit; done && echo $DBUS_SESSION_BUS_ADDRESS $$ &
        exec {Daemon}
        """;

    private readonly VirtualDisplay _display;
    private readonly string _dataFolder;
    private readonly Process _session;
    private readonly int _daemonId;

    public DesktopSession(VirtualDisplay display, string dataFolder)
    {
        Assert.SkipWhen(
            !(File.Exists(Daemon) && VirtualDisplay.IsInstalled("dbus-run-session")) && !VirtualDisplay.IsRequired,
            "Needs dbus and notification-daemon.");

        (_display, _dataFolder) = (display, dataFolder);
        _session = Process.Start(new ProcessStartInfo("dbus-run-session", ["sh", "-c", StartScript])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment =
            {
                ["DISPLAY"] = display.Name, ["GDK_BACKEND"] = "x11", ["NO_AT_BRIDGE"] = "1", ["GSETTINGS_BACKEND"] = "memory",
                ["XDG_CONFIG_HOME"] = RealGame.ConfigFolderOf(dataFolder),
            },
        })!;
        _session.BeginErrorReadLine();
        string[] said = _session.StandardOutput.ReadLine()?.Split(' ') ?? throw new InvalidOperationException("The bus did not start.");
        (BusAddress, _daemonId) = (said[0], int.Parse(said[1]));
    }

    public string BusAddress { get; }

    public string[] AutostartEntries =>
        Path.Combine(RealGame.ConfigFolderOf(_dataFolder), "autostart") is var folder && Directory.Exists(folder)
            ? Directory.GetFiles(folder, "*.desktop")
            : [];

    /// <summary>The ids of the processes that deliver for this test's data folder.</summary>
    public int[] Deliveries => ProcessesWith("--deliver-notifications");

    /// <summary>The ids of the games that a click has started.</summary>
    public int[] OpenedGames => ProcessesWith("--notification=");

    /// <summary>Where a notification stands on the display, if one does.</summary>
    public SKRectI? Notification => _display.FindWindow("--class notification-daemon");

    /// <summary>It slides in, and takes no click before it stands: to be tried until a game has been opened.</summary>
    public bool TryClickNotification(string picture)
    {
        if (OpenedGames.Length > 0 || Notification is not { } bubble)
            return OpenedGames.Length > 0;
        _display.SavePicture(bubble, picture);
        _display.Do($"mousemove {bubble.MidX} {bubble.MidY} sleep 0.2 click 1 sleep 2");
        return false;
    }

    /// <summary>Does what the next session would do with the entry.</summary>
    public void RunAutostartEntry()
    {
        string exec = File.ReadLines(AutostartEntries.Single()).Single(line => line.StartsWith("Exec=", StringComparison.Ordinal))[5..];
        var start = new ProcessStartInfo("sh", ["-c", $"{exec.Replace(@"\\", @"\")} >/dev/null 2>&1 &"]);
        RealGame.SetEnvironment(start, _display, _dataFolder, BusAddress);
        start.Environment.Remove("QUORVANTA_DATA_FOLDER");
        using Process shell = Process.Start(start)!;
        shell.WaitForExit();
    }

    public void Dispose()
    {
        foreach (int id in OpenedGames.Concat(Deliveries))
            VirtualDisplay.Signal(id, "KILL");
        SpinWait.SpinUntil(() => OpenedGames.Length + Deliveries.Length == 0, TimeSpan.FromSeconds(30));
        VirtualDisplay.Signal(_daemonId, "TERM");
        _session.WaitForExit(TimeSpan.FromSeconds(30));
        _session.Dispose();
    }

    /// <summary>They are nobody's children any more. The address of the private bus tells that they are ours.</summary>
    private int[] ProcessesWith(string argument) =>
    [
        .. Directory.GetDirectories("/proc").Where(folder => Regex.IsMatch(folder, @"^/proc/\d+$")
                && Read(folder, "cmdline").Split('\0').ElementAtOrDefault(RealGame.Command.Length) is { } option
                && option.StartsWith(argument, StringComparison.Ordinal)
                && Read(folder, "environ").Contains(BusAddress, StringComparison.Ordinal))
            .Select(folder => int.Parse(Path.GetFileName(folder))),
    ];

    private static string Read(string process, string file)
    {
        try
        {
            return File.ReadAllText(Path.Combine(process, file));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return ""; // It has just ended, or is someone else's.
        }
    }
}
