using Microsoft.Data.Sqlite;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Headless;

/// <summary>Another program that has locked the player's data. Prints a line once it has, and never lets go.</summary>
public static class StoreLock
{
    public const string Command = "lock-store";

    public static void Run(HeadlessGame game)
    {
        game.App.Store.Opened.Wait();
        string path = Path.Combine(game.Machine.DataFolder, SqliteMedium.FileName);
        using var connection = new SqliteConnection($"Data Source={path};Pooling=False");
        connection.Open();
        using SqliteTransaction hold = connection.BeginTransaction();
        Console.WriteLine("Locked");
        Thread.Sleep(Timeout.Infinite);
    }
}
