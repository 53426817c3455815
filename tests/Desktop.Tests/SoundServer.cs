/*
 * Runs a PulseAudio daemon for as long as the object lives and tells whether anything is playing
 * on it. The daemon and the recorder are both started with the same runtime folder, which is how
 * they, and games given that folder, find each other. Disposing kills the daemon, so a new object
 * on the same folder acts as a restart.
 */
using System.Diagnostics;

namespace Quorvanta.Desktop.Tests;

/// <summary>A PulseAudio of the test's own, whose two outputs play into the void. Games find it by the folder.</summary>
public sealed class SoundServer : IDisposable
{
    public const string FolderVariable = "PULSE_RUNTIME_PATH";

    private readonly string _folder;
    private readonly Process _server;

    public SoundServer(string folder)
    {
        Assert.SkipWhen(!VirtualDisplay.IsInstalled("pulseaudio") && !VirtualDisplay.IsRequired, "Needs pulseaudio.");

        _folder = folder;
        string[] options = ["-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "--log-level=error",
            "--load=module-native-protocol-unix",
            "--load=module-null-sink sink_properties=device.description=Loudspeakers",
            "--load=module-null-sink sink_properties=device.description=Headphones"];
        _server = Start("pulseaudio", options);
    }

    /// <summary>Listens for two seconds.</summary>
    public bool IsHeard()
    {
        using Process recorder = Start("timeout", ["2", "parec", "--device=@DEFAULT_MONITOR@"]);
        using var heard = new MemoryStream();
        // Returns when the recorder's output closes, normally as timeout stops it after two
        // seconds. A recorder that cannot connect leaves nothing, which counts as silence.
        recorder.StandardOutput.BaseStream.CopyTo(heard);
        return heard.ToArray().Any(sample => sample != 0);
    }

    public void Dispose()
    {
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
    }

    private Process Start(string program, string[] options)
    {
        var start = new ProcessStartInfo(program, options) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["HOME"] = start.Environment[FolderVariable] = _folder;
        start.Environment["DBUS_SESSION_BUS_ADDRESS"] = "disabled:";
        var process = Process.Start(start)!;
        // Keeps the error pipe from filling up and blocking the program. Standard output stays
        // unread here, because IsHeard needs it as raw bytes.
        process.BeginErrorReadLine();
        return process;
    }
}
