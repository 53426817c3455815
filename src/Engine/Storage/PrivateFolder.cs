namespace Quorvanta.Engine.Storage;

/// <summary>A folder that only its owner can enter. On Linux and macOS a new one would be open to every user of the computer.</summary>
public static class PrivateFolder
{
    private const UnixFileMode OwnersRights = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>Creates the folder, or closes one that an older version has left open.</summary>
    /// <param name="contents">What the names of our files begin with. A folder that holds others too is not ours to close.</param>
    public static void Prepare(string path, IReadOnlyCollection<string> contents)
    {
        if (OperatingSystem.IsWindows())
        {
            Directory.CreateDirectory(path);
        }
        else if (!Directory.Exists(path))
        {
            Directory.CreateDirectory(path, OwnersRights);
        }
        else if (Directory.EnumerateFileSystemEntries(path).All(IsOurs))
        {
            try
            {
                File.SetUnixFileMode(path, File.GetUnixFileMode(path) & OwnersRights);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // It belongs to another user, or its disk knows no owners.
            }
        }

        bool IsOurs(string entry) => contents.Any(name => Path.GetFileName(entry).StartsWith(name, StringComparison.Ordinal));
    }
}
