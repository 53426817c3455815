using System.Runtime.InteropServices;

namespace Quorvanta.Desktop;

internal static partial class NativeHeap
{
    private const int MappingThreshold = -3;
    private const int LargeBlockBytes = 256 << 10;

    /// <summary>
    /// Once it has seen a large block freed, the C library of most Linux systems keeps such blocks for later, in a pool per thread.
    /// Ours are bitmaps, made on many threads, and the pools would hold tens of megabytes for good.
    /// </summary>
    public static void ReturnLargeBlocksAtOnce()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "mallopt", out _))
            _ = SetOption(MappingThreshold, LargeBlockBytes);
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
