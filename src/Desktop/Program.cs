/*
 * Starts the game, or, given the delivery option and a folder, only runs the delivery process and
 * returns its exit code. A normal start prepares and claims the data folder, then plays until the
 * window loop ends; if a running game holds the folder, it hands over its arguments and exits with
 * 0. Failures travel as sentences: Play returns one or an exception is turned into one, and Main
 * shows it after the instance has been disposed.
 */
using System.Globalization;
using System.Runtime.InteropServices;
using Quorvanta.Desktop.Notifications;
using Quorvanta.Engine.Storage;
using Quorvanta.Services;

namespace Quorvanta.Desktop;

internal static class Program
{
    [STAThread]
    private static int Main(string[] arguments)
    {
        LossyWriter.GuardStandardStreams();
        // Decided before the folder is claimed, so a delivery needs no lock. Only exactly two
        // arguments match; any other count makes a normal start.
        if (arguments is [OwnProgram.DeliveryOption, string deliveredFolder])
            return DeliveryProcess.RunAsync(Path.GetFullPath(deliveredFolder)).GetAwaiter().GetResult();

        // The system's language tables load while the folder is claimed.
        Task<DeviceFacts> device = Task.Run(ThisDevice.ReadFacts);
        string dataFolder = ThisDevice.DataFolder;
        SingleInstance? instance;
        try
        {
            // Before the claim, which opens its lock file inside this folder.
            PrivateFolder.Prepare(dataFolder, ThisDevice.DataFiles);
            // While the lock is held elsewhere, this alternates between handing over and claiming,
            // and gives up with an IOException after about ten seconds.
            instance = SingleInstance.ClaimOrHandOver(dataFolder, arguments);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return Fail($"Quorvanta cannot use its data folder: {e.Message}", dataFolder);
        }

        string? failure;
        try
        {
            // A null instance means that a running game took the arguments, which is a success.
            // Otherwise device.Result waits for the facts before Play is entered, because Play
            // changes the default culture they are read from.
            using (instance)
                failure = instance is null ? null : Play(instance, device.Result, dataFolder, arguments);
        }
        catch (Exception e)
        {
            Console.Error.WriteLine(e);
            // Exceptions from a task's Result come wrapped in an AggregateException;
            // GetBaseException reaches the message of the cause.
            failure = $"Quorvanta had to stop: {e.GetBaseException().Message}";
        }

        // Only now: a message that waits to be read must hold neither the folder nor the signals.
        return failure is null ? 0 : Fail(failure, dataFolder);
    }

    /// <returns>Why the game could not be played, if so.</returns>
    private static string? Play(SingleInstance instance, DeviceFacts device, string dataFolder, string[] arguments)
    {
        NativeHeap.ReturnLargeBlocksAtOnce();
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;

        // While the display server makes the window.
        var platform = new SdlPlatform(new DesktopNotificationCentre(dataFolder));
        var firstFrame = new TaskCompletionSource();
        using var serviceStore = new ServiceStore(Path.Combine(dataFolder, ServiceStore.FileName));
        Task<AppOptions> installed = Task.Run(() => Composition.Installed(platform, dataFolder, serviceStore, firstFrame.Task));
        using GameWindow? window = GameWindow.Open("Quorvanta", WindowPlacement.Read(dataFolder));
        if (window is null)
        {
            return GameWindow.MissingLibrary is { } library
                ? $"Quorvanta needs the library {library} to show its window. Please install it."
                : $"Quorvanta needs a display to show its window, and found none ({SDL.SDL3.SDL_GetError()}).";
        }

        // Declared before the app and so disposed after it, like the window and the store: the app
        // goes first.
        using var speaker = new SdlAudioDevice(Console.Error.WriteLine);
        using var app =
            new App(installed.Result with { AudioDevice = speaker, Device = device, Arguments = arguments, ConsoleEcho = Console.Out });
        using PosixSignalRegistration terminate = QuitOn(PosixSignal.SIGTERM, app),
            interrupt = QuitOn(PosixSignal.SIGINT, app),
            hangUp = QuitOn(PosixSignal.SIGHUP, app);
        app.Stage.Resize(window.PixelSize.Width, window.PixelSize.Height);
        Composition.StartGame(app);

        // The listener calls back on its own thread, so the takeover is posted to the app.
        instance.Listen(handedOver => app.Post(() => TakeOver(handedOver, app, window)), app.Console.Warning);
        app.OnQuit(outOfTime =>
        {
            instance.StopListening();
            // Read before the task starts, so only the file is written on the pool. The token can
            // keep the write from starting, but does not cut short one under way.
            WindowPlacement placement = window.Placement;
            return Task.Run(() => placement.Write(dataFolder), outOfTime);
        });

        int exitCode = new WindowLoop(app, window, platform).Run(onFirstFrame: firstFrame.SetResult);
        platform.Close();

        // Of a logged exception, only the message.
        string? firstError = app.Console.Lines.FirstOrDefault(line => line.Level == ConsoleLevel.Error).Text;
        // Keeps the first line, without what precedes its first colon and space: "IOException:
        // Disk full" gives "Disk full". A line without them stays whole.
        return exitCode == 0 ? null : $"Quorvanta could not start. {firstError?.Split('\n')[0].Split(": ", 2)[^1]}";
    }

    /// <summary>In this order: the game has the arguments before it hears that it is resumed.</summary>
    private static void TakeOver(string[] arguments, App app, GameWindow window)
    {
        app.Console.Info($"[Window] A second start handed over {arguments.Length} argument(s).");
        app.ReceiveArguments(arguments);
        window.ComeToFront();
    }

    /// <summary>Left alone, the signal would end the process before anything is saved.</summary>
    private static PosixSignalRegistration QuitOn(PosixSignal signal, App app) => PosixSignalRegistration.Create(signal, context =>
    {
        context.Cancel = true;
        // The signal arrives on another thread, so quitting is posted too.
        app.Post(() => app.Quit());
    });

    private static int Fail(string sentence, string dataFolder)
    {
        Console.Error.WriteLine(sentence);
        FailureBox.Show($"{sentence}\n\nIts data folder is {dataFolder}");
        return 1;
    }
}
