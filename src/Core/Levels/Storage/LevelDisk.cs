using Quorvanta.Engine.Storage;

namespace Quorvanta.Core.Levels.Storage;

/// <summary>Every change to a level file goes through here, so that a test can fill the disk or stop between two steps.</summary>
public class LevelDisk
{
    /// <summary>Whether an error is the disk's: full, read-only, or a file in the way.</summary>
    public static bool IsFailure(Exception error) => error is IOException or UnauthorizedAccessException;

    public virtual void Write(string path, ReadOnlySpan<byte> bytes) => File.WriteAllBytes(path, bytes);

    /// <summary>Renames over the destination, so there is no moment without a file.</summary>
    public virtual void Move(string source, string destination) => AtomicFile.Move(source, destination);

    /// <summary>Deletes a file, or a folder with its content. What is not there counts as deleted.</summary>
    public virtual void Delete(string path)
    {
        if (Directory.Exists(path))
            Directory.Delete(path, recursive: true);
        else if (File.Exists(path))
            File.Delete(path);
    }

    /// <summary>For tidying up: what will not go now is swept away by a later load.</summary>
    public bool TryDelete(string path)
    {
        try
        {
            Delete(path);
            return true;
        }
        catch (Exception e) when (IsFailure(e))
        {
            return false;
        }
    }

    /// <summary>The free bytes of the volume that holds the folder, when the system tells.</summary>
    public virtual long? GetAvailableFreeSpace(string folder)
    {
        try
        {
            // The folder, not its root: the user's data often lies on a volume of its own.
            return new DriveInfo(Path.GetFullPath(folder)).AvailableFreeSpace;
        }
        catch (Exception e) when (IsFailure(e) || e is ArgumentException)
        {
            return null;
        }
    }
}
