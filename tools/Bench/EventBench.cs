/*
 * Measures how many events a second the backend's queue takes in, up to and including a durable
 * commit. Both measurements share one game and one backend and depend on their order: the first
 * sends as many events as the queue may hold, so the second meets a full one. The user is
 * identified and the network silenced before either begins.
 */
using System.Diagnostics;
using Quorvanta.Core.Backend;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>The backend's event queue on the real store: checked, encrypted, committed frame by frame, and at last on the disk.</summary>
internal static class EventBench
{
    /// <summary>
    /// Both the queue's limit and the number of events in each measurement.
    /// </summary>
    private const int Capacity = 50_000;
    /// <summary>
    /// Makes 500 frames for each measurement.
    /// </summary>
    private const int EventsPerFrame = 100;

    public static void Run()
    {
        using var machine = new TestMachine();
        machine.Medium = new SqliteMedium(machine.DataFolder, Console.Error.WriteLine);
        using var game = HeadlessGame.StartEmpty(machine);
        NorvekClientSettings settings = NorvekClientSettings.Load(machine.Settings.With("Backend.Enabled", "true"))!;
        INorvekClientOwner backend = NorvekClientOwner.Acquire(settings with { MaximumQueuedEvents = Capacity });
        game.Await(backend.IdentifyAsync(null), realTime: true);
        machine.Network.StaySilent();

        Measure("Events into the durable queue", game, backend);
        Measure("Events into the queue when it is full", game, backend);
        game.Quit();
    }

    private static void Measure(string what, HeadlessGame game, INorvekClientOwner backend)
    {
        Dictionary<string, object?> properties = new()
        {
            ["level_id"] = "128",
            ["score"] = 340,
            ["duration_ms"] = 41_500,
            ["language"] = "fa",
        };
        long start = Stopwatch.GetTimestamp();
        for (int count = 1; count <= Capacity; count++)
        {
            // Null means a refusal, which must not count as throughput.
            _ = backend.Track("level_complete", properties) ?? throw new InvalidOperationException("The event was refused.");
            if (count % EventsPerFrame == 0)
                game.Frame();
        }

        // Within the timed span, so the rate includes the wait for the disk.
        game.Await(game.App.Store.CommitDurablyAsync(), realTime: true);
        Report.Line(what, Math.Round(Capacity / Stopwatch.GetElapsedTime(start).TotalSeconds), "per second");
    }
}
