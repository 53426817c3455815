using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Desktop.Notifications;

/// <summary>Starts the delivery with the next session: desktops are switched off at night. Each data folder has its own.</summary>
internal sealed partial class AutostartEntry(string dataFolder, string configFolder)
{
    private readonly string _path = Path.Combine(configFolder, "autostart", $"quorvanta-notifications-{Digest(dataFolder)}.desktop");

    public static AutostartEntry OfThisUser(string dataFolder) => new(
        dataFolder, Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify));

    /// <summary>A folder that cannot be written costs the notifications of the next session, not those of this one.</summary>
    public void Write()
    {
        try
        {
            AtomicFile.Write(_path, Encoding.UTF8.GetBytes($"""
                [Desktop Entry]
                Type=Application
                Name=Quorvanta
                Comment=Shows the game's notifications, and removes itself after the last
                TryExec={Value(OwnProgram.Executable)}
                Exec={ExecLine(OwnProgram.DeliveryCommand(dataFolder))}

                """));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"Quorvanta's notifications will not start with the next session: {e.Message}");
        }
    }

    public void Delete()
    {
        if (File.Exists(_path))
            File.Delete(_path);
    }

    /// <summary>Escaped twice, as the format asks: once within the quotes, and once more as a value of the file.</summary>
    internal static string ExecLine(IEnumerable<string> command) =>
        Value(string.Join(' ', command.Select(word => $"\"{SpecialInQuotes().Replace(word, @"\$0")}\""))).Replace("%", "%%");

    private static string Value(string text) => text.Replace(@"\", @"\\").Replace("\n", @"\n").Replace("\r", @"\r");

    private static string Digest(string folder) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Path.TrimEndingDirectorySeparator(folder))), 0, 4);

    [GeneratedRegex("""["`$\\]""")]
    private static partial Regex SpecialInQuotes();
}
