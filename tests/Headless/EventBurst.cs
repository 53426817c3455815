using Quorvanta.Core.Backend;

namespace Quorvanta.Headless;

/// <summary>Tracks a burst of events, prints their ids once they are on the disk, and goes on delivering until it is killed.</summary>
public static class EventBurst
{
    public const string Command = "event-burst";
    public const int Count = 150;

    public static void Run(HeadlessGame game)
    {
        INorvekClientOwner backend = NorvekClientOwner.Acquire(NorvekClientSettings.Load(game.App.Settings));
        game.Await(backend.IdentifyAsync(null), realTime: true);

        string?[] ids = [.. Enumerable.Range(0, Count).Select(_ => backend.Track("word_found"))];
        game.Await(game.App.Store.CommitDurablyAsync(), realTime: true);
        Console.WriteLine(string.Join(' ', ids));

        game.AdvanceUntil(() => false, mostSeconds: 600, realTime: true);
    }
}
