/*
 * Times a single analytics call and counts the bytes it allocates on its own thread, once with the
 * backend setting off and once with it on. Each run has its own machine and game on an SQLite
 * store, waits for two seconds of the machine's clock and silences the network before it measures.
 * A frame follows every event, outside the measurement. The figures are reported only if the
 * diagnostics show no event rejected, dropped or failed.
 */
using System.Diagnostics;
using Quorvanta.Engine.Storage;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>What an event costs its frame, from the catalogue to the last provider. The one measured goes to all of them.</summary>
internal static class AnalyticsBench
{
    private const int WarmUp = 2000;
    private const int Count = 5000;

    public static void Run()
    {
        Measure("One event, as shipped", withBackend: false);
        Measure("One event, all providers on", withBackend: true);
    }

    private static void Measure(string what, bool withBackend)
    {
        using var machine = new TestMachine { Prepare = Tour.Prepare };
        // Set after construction, because the medium needs the machine's data folder.
        machine.Medium = new SqliteMedium(machine.DataFolder, Console.Error.WriteLine);
        machine.Settings.With("Backend.Enabled", withBackend.ToString());
        using var game = HeadlessGame.Start(machine);
        DateTimeOffset signedInBy = machine.Clock.GetUtcNow().AddSeconds(2);
        game.AdvanceUntil(() => machine.Clock.GetUtcNow() > signedInBy, realTime: true);
        machine.Network.StaySilent();

        ProgressionLevel level = ProgressionLevel.Main("fa", 128);
        List<double> microseconds = [];
        long bytes = 0;
        // Negative rounds are the warm-up: 2000 events run unmeasured, then 5000 count.
        for (int i = -WarmUp; i < Count; i++)
        {
            (long start, long allocated) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
            ProductAnalytics.TrackProgressionAbandoned(level, "easy", "0123456789abcdef0123456789abcdef", "back", 1, 41.5, 60);
            if (i >= 0)
            {
                // Read before the time is added to the list, whose growth would otherwise count as
                // the event's.
                bytes += GC.GetAllocatedBytesForCurrentThread() - allocated;
                microseconds.Add(Stopwatch.GetElapsedTime(start).TotalMicroseconds);
            }

            game.Frame();
        }

        // Missing diagnostics fail here too, as null does not match the pattern.
        if (Analytics.Diagnostics is not { Rejected: 0, QueueDrops: 0, ProviderFailures: 0 })
            throw new InvalidOperationException($"Not every event went all the way: {Analytics.Diagnostics}");
        Report.Line($"{what}, median", Math.Round(Report.Percentile(microseconds, 50)), "µs");
        Report.Line($"{what}, 99 of 100", Math.Round(Report.Percentile(microseconds, 99)), "µs");
        Report.Line($"{what}, allocated", bytes / Count, "bytes");
        game.Quit();
    }
}
