using Quorvanta.Engine.Waiting;

namespace Quorvanta.Engine.Storage;

public static class AtomicFile
{
    /// <summary>Replaces a file so that a kill leaves the old content or the new, never a part. Only the owner can read it.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        // Renamed while it is open: between closing and renaming, a virus scanner would take hold of the new file.
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.Delete };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        string draft = path + "~";
        using var stream = new FileStream(draft, options);
        stream.Write(content);
        stream.Flush(flushToDisk: true);
        Move(draft, path);
    }

    /// <summary>
    /// Renames over the destination. On Windows that fails while another program has one of the two open, so it is tried again for
    /// half a second, except on the main thread, where a frame would wait.
    /// </summary>
    public static void Move(string source, string destination) => FileInUse.Outwait(
        () =>
        {
            File.Move(source, destination, overwrite: true);
            return true;
        },
        patienceSeconds: SynchronizationContext.Current is MainThreadQueue ? 0 : 0.5);
}
