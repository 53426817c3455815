using System.ComponentModel;
using System.Runtime.InteropServices;
using System.Text;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Notifications;
using Tmds.DBus.Protocol;

namespace Quorvanta.Desktop.Notifications;

/// <summary>
/// The program without window or game: it lives while its <see cref="Delivery"/> has work and the session lasts. There is one for
/// a data folder, and the newest takes over: a session bus can outlive its session, and whoever was started there still
/// hears a click, but would open the game on a display that is gone.
/// </summary>
internal static class DeliveryProcess
{
    /// <summary>Names the newest delivery, which the others make way for.</summary>
    private const string NewestFile = "notifications-delivery.txt";

    /// <summary>For the delivery before, which may be waiting for an answer from its desktop.</summary>
    private static readonly TimeSpan LockPatience = TimeSpan.FromMinutes(2);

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

            // Before it takes over: what cannot reach the desktop must not replace what can.
            string address = SessionBus.Address ?? throw new IOException("There is no session bus.");
            using var bus = new SessionBus(address, Console.Error.WriteLine);
            await bus.ConnectAsync();

            Func<bool> isNewest = BecomeNewest(Path.Combine(dataFolder, NewestFile));
            using FileStream? claim = await ClaimAsync(Path.Combine(dataFolder, "notifications.lock"), isNewest);
            if (claim is null)
                return 0;

            // Again: the delivery before may have removed it on its way out.
            autostart.Write();
            var delivery = new Delivery(
                file, autostart, bus, new SystemClock(), () => IsWanted(dataFolder), id => OwnProgram.StartGame(dataFolder, id));
            await FollowAsync(delivery, bus, dataFolder, isNewest);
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

    private static async Task FollowAsync(Delivery delivery, SessionBus bus, string dataFolder, Func<bool> isNewest)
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
            while (!ended.IsCompleted && isNewest() && await delivery.StepAsync() is { } wait)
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
        var watcher = new FileSystemWatcher(dataFolder)
        {
            Filters = { ScheduleFile.FileName, NewestFile },
            NotifyFilter = NotifyFilters.FileName,
        };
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

    /// <returns>Tells whether this is the newest still.</returns>
    private static Func<bool> BecomeNewest(string path)
    {
        string id = Guid.NewGuid().ToString();
        AtomicFile.Write(path, Encoding.ASCII.GetBytes(id));
        return () => !File.Exists(path) || File.ReadAllText(path) == id;
    }

    /// <returns>Null when another delivery stays at work, or a newer one waits for the same.</returns>
    private static async Task<FileStream?> ClaimAsync(string path, Func<bool> isNewest)
    {
        long start = TimeProvider.System.GetTimestamp();
        while (isNewest() && TimeProvider.System.GetElapsedTime(start) < LockPatience)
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
