using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Quorvanta.Engine.Storage;

/// <summary>Virus scanners, backups and copies hold a file for a moment. On Windows nobody else can use it then.</summary>
internal static class FileInUse
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.02);

    /// <summary>Tries again until it works. The failure is passed on when the patience is over.</summary>
    public static T Outwait<T>(Func<T> use, double patienceSeconds = 5)
    {
        long start = TimeProvider.System.GetTimestamp();
        while (true)
        {
            try
            {
                return use();
            }
            catch (Exception e) when (
                e is IOException or UnauthorizedAccessException or SqliteException { SqliteErrorCode: SQLITE_BUSY or SQLITE_CANTOPEN }
                && TimeProvider.System.GetElapsedTime(start).TotalSeconds < patienceSeconds)
            {
                Task.Delay(Pause, TimeProvider.System).Wait();
            }
        }
    }
}
