using System.ComponentModel;
using System.Diagnostics;

namespace Quorvanta.Desktop;

/// <summary>Starts the player's other programs on Linux.</summary>
internal static class LinuxDesktop
{
    /// <summary>By then an opener that finds no program has said so. Some run for as long as the browser does.</summary>
    private static readonly TimeSpan OpenerPatience = TimeSpan.FromSeconds(3);

    /// <summary>
    /// In a session of its own, or it would die with our terminal; and with none of our streams, or whoever reads them would wait for it.
    /// </summary>
    public static ProcessStartInfo Detached(params string[] command) =>
        new("/bin/sh", ["-c", """exec setsid "$@" </dev/null >/dev/null 2>&1""", "sh", .. command]);

    /// <summary>SDL would say yes as soon as the opener has started, also where there is no browser.</summary>
    public static bool TryOpen(Uri link, params string[] opener)
    {
        if (link.Scheme is not ("http" or "https") && !HasHandler(link.Scheme))
            return false;

        ProcessStartInfo start = Detached([.. opener, link.AbsoluteUri]);
        start.Environment.Remove("LD_PRELOAD"); // What a launcher has put into the game breaks some browsers.
        using Process process = Process.Start(start)!;
        return !process.WaitForExit(OpenerPatience) || process.ExitCode == 0;
    }

    /// <summary>Without this question, the opener would show a browser the page of a store that is not installed.</summary>
    private static bool HasHandler(string scheme)
    {
        try
        {
            using Process query = Process.Start(new ProcessStartInfo("xdg-mime", ["query", "default", $"x-scheme-handler/{scheme}"])
            {
                RedirectStandardOutput = true,
            })!;
            return query.WaitForExit(TimeSpan.FromSeconds(1)) && query.StandardOutput.ReadToEnd().Trim().Length > 0;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
