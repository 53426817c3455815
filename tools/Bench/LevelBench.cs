using System.Diagnostics;
using Quorvanta.Headless;

namespace Quorvanta.Bench;

/// <summary>What the player waits for levels: the packs at start-up, and one level when it is opened.</summary>
internal static class LevelBench
{
    private const int Rounds = 20;
    private const int ChunkSize = 100;

    public static void Run()
    {
        using var game = HeadlessGame.Start();
        LevelsManager levels = game.Get<LevelsManager>();
        int chunks = levels.GetLastLevelNumber() / ChunkSize;

        Measure("Level packs, downloaded and stored", _ =>
        {
            levels.ResetAllLevelsVersion();
            game.Await(levels.ReloadForCurrentLanguage());
        });

        // More chunks in turn than the cache holds, so that each is read anew.
        Measure("Level, chunk read from disk", round => levels.GetMainLevel((round + 1) % chunks * ChunkSize));
        Measure("Level, chunk in memory", round => levels.GetMainLevel(round));
    }

    private static void Measure(string what, Action<int> load)
    {
        List<double> milliseconds = [];
        for (int round = 0; round < Rounds; round++)
        {
            long start = Stopwatch.GetTimestamp();
            load(round);
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        Report.Line($"{what}, median", Report.Percentile(milliseconds, 50), "ms");
    }
}
