using System.ComponentModel;
using System.Runtime.InteropServices;
using Quorvanta.Game.Notifications;
using Tmds.DBus.Protocol;

namespace Quorvanta.Desktop.Notifications;

/// <summary>The program without window or game: it lives while its <see cref="Delivery"/> has work and the session lasts.</summary>
internal static class DeliveryProcess
{
    /// <summary>For the delivery of the batch before, which is just ending.</summary>
    private static readonly TimeSpan LockPatience = TimeSpan.FromSeconds(15);

    public static async Task<int> RunAsync(string dataFolder)
    {
        var file = new ScheduleFile(dataFolder);
        var autostart = AutostartEntry.OfThisUser(dataFolder);
        try
        {
            if (file.Read().Count == 0 || !IsWanted(dataFolder))
            {
                autostart.Delete();
                return 0;
            }

            using FileStream? claim = await ClaimAsync(Path.Combine(dataFolder, "notifications.lock"));
            if (claim is null)
                return 0;

            // Again: the delivery before may have removed it on its way out.
            autostart.Write();
            string address = SessionBus.Address ?? throw new IOException("There is no session bus.");
            using var bus = new SessionBus(address, Console.Error.WriteLine);
            await bus.ConnectAsync();
            var delivery = new Delivery(
                file, autostart, bus, TimeProvider.System, () => IsWanted(dataFolder), id => OwnProgram.StartGame(dataFolder, id));
            await FollowAsync(delivery, bus, dataFolder);
            return 0;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or Win32Exception or DBusExceptionBase)
        {
            await Console.Error.WriteLineAsync($"Quorvanta cannot deliver its notifications: {e.Message}");
            return 1;
        }
    }

    /// <summary>The program is looked for first: once it is deleted, code that has not run yet may fail to load.</summary>
    private static bool IsWanted(string dataFolder) =>
        OwnProgram.IsInstalled && Composition.InstalledSettings(dataFolder).GetBool(LocalNotificationService.AnswerSetting, true);

    private static async Task FollowAsync(Delivery delivery, SessionBus bus, string dataFolder)
    {
        // Not disposed: the watcher and the bus may still ring while they are being shut.
        var bell = new SemaphoreSlim(0);
        var stopped = new TaskCompletionSource();
        using PosixSignalRegistration terminate = StopOn(PosixSignal.SIGTERM), interrupt = StopOn(PosixSignal.SIGINT),
            hangUp = StopOn(PosixSignal.SIGHUP);
        using FileSystemWatcher? watcher = Watch(dataFolder, () => bell.Release());
        bus.Answered += (_, _) => bell.Release();

        Task ended = Task.WhenAny(stopped.Task, bus.Disconnected);
        _ = ended.ContinueWith(_ => bell.Release(), TaskScheduler.Default);
        try
        {
            while (!ended.IsCompleted && await delivery.StepAsync() is { } wait)
                await bell.WaitAsync(wait);
        }
        finally
        {
            await delivery.TakeBackAllAsync();
        }

        PosixSignalRegistration StopOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, context =>
        {
            context.Cancel = true;
            stopped.TrySetResult();
        });
    }

    /// <returns>Null when the system has no watches left; the look at the clock then finds the change.</returns>
    private static FileSystemWatcher? Watch(string dataFolder, Action onChanged)
    {
        var watcher = new FileSystemWatcher(dataFolder, ScheduleFile.FileName) { NotifyFilter = NotifyFilters.FileName };
        watcher.Created += (_, _) => onChanged();
        watcher.Renamed += (_, _) => onChanged();
        watcher.Deleted += (_, _) => onChanged();
        try
        {
            watcher.EnableRaisingEvents = true;
            return watcher;
        }
        catch (IOException)
        {
            watcher.Dispose();
            return null;
        }
    }

    /// <returns>Null when another delivery stays at work: it follows the same file.</returns>
    private static async Task<FileStream?> ClaimAsync(string path)
    {
        for (long start = TimeProvider.System.GetTimestamp(); TimeProvider.System.GetElapsedTime(start) < LockPatience;)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException)
            {
                await Task.Delay(TimeSpan.FromSeconds(0.2), TimeProvider.System);
            }
        }

        return null;
    }
}
