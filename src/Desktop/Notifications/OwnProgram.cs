/*
 * Runs this same program again, as the delivery or as the game, in a session that outlives the
 * caller. Both ways extend Command and hand it to StartDetached, which also passes the data folder
 * in the environment. The id of a clicked notification travels as an argument, and
 * OpenedNotificationId reads it back in the started game.
 */
using System.Diagnostics;

namespace Quorvanta.Desktop.Notifications;

/// <summary>How the game and its delivery start each other: they are one program.</summary>
internal static class OwnProgram
{
    public const string DeliveryOption = "--deliver-notifications";

    private const string OpenedOption = "--notification=";

    public static string Executable => Command[0];

    /// <summary>False once the game has been deleted or moved, which a running process outlives.</summary>
    public static bool IsInstalled => File.Exists(Command[^1]);

    /// <summary>
    /// Under the dotnet host the process path is the host's, so the library has to follow it.
    /// Either way the last element is the game's own file, which IsInstalled relies on.
    /// </summary>
    private static string[] Command => Environment.ProcessPath is { } program && Path.GetFileNameWithoutExtension(program) != "dotnet"
        ? [program]
        : [Environment.ProcessPath ?? "dotnet", Path.Combine(AppContext.BaseDirectory, "Quorvanta.dll")];

    public static string[] DeliveryCommand(string dataFolder) => [.. Command, DeliveryOption, dataFolder];

    public static string? OpenedNotificationId(IEnumerable<string> arguments) =>
        arguments.FirstOrDefault(argument => argument.StartsWith(OpenedOption, StringComparison.Ordinal))?[OpenedOption.Length..];

    public static void StartDelivery(string dataFolder) => StartDetached(DeliveryCommand(dataFolder), dataFolder);

    public static void StartGame(string dataFolder, string notificationId) =>
        StartDetached([.. Command, OpenedOption + notificationId], dataFolder);

    private static void StartDetached(string[] command, string dataFolder)
    {
        // With -f, setsid forks and returns at once: its exit code tells of the fork, not of the
        // program.
        ProcessStartInfo start = LinuxDesktop.Detached(["-f", .. command]);
        start.WorkingDirectory = "/";
        start.Environment[Settings.DataFolderVariable] = dataFolder;
        using Process starter = Process.Start(start)!;
        if (starter.WaitForExit(TimeSpan.FromSeconds(5)) && starter.ExitCode != 0)
            throw new IOException($"{command[0]} was not started: setsid ended with {starter.ExitCode}.");
    }
}
