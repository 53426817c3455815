/*
 * Checks that analytics events outlive both an outage of the backend and the end of the game's
 * process. A headless game first finds where the buttons are, and Install puts a prepared player
 * and the settings into the data folder. The real game is then tapped while FailingEvents lets
 * events through, and again while it refuses them; it is left without a call to Terminate once its
 * store is known to be written. A second run on the same folder has to deliver the rest, and the
 * ids in the local call log are compared with those that arrived.
 */
using System.Net;
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Backend;
using SkiaSharp;

namespace Quorvanta.Desktop.Tests;

public sealed class KilledInALevelTests
{
    /// <summary>
    /// What the player owns before the first hint; HasSpentOnDisk takes anything less as a paid
    /// hint.
    /// </summary>
    private const int StartCoins = 290;

    [Fact]
    public async Task Every_event_that_the_backend_provider_took_arrives_once()
    {
        using var display = new VirtualDisplay();
        using var machine = new TestMachine { Prepare = _ => StandInLevelTen() };
        (SKPoint shuffle, SKPoint hint) = FindButtons();
        var services = new LocalServices(
            new ServiceContext(ServiceStore.InMemory(), TimeProvider.System, machine.Settings.Get, AppOptions.ShippedContent));
        var backend = new FailingEvents(services.Endpoint<EventsEndpoint>());
        services.Override(backend);
        await using var server = new LoopbackServer(services);
        Install(machine, server.Address);

        string[] tracked;
        using (var game = new RealGame(display, machine.DataFolder))
        {
            game.WaitForOutput("[WordGrid]");
            // One event has to get through first, which proves that the way to the backend works
            // before it is cut.
            ShuffleUntil("a shuffle at the backend", () => backend.Arrived.Intersect(Tracked("shuffle_used")).Any());

            backend.IsDown = true;
            ShuffleUntil("three shuffles that it has not got", () => Tracked("shuffle_used").Except(backend.Arrived).Count() >= 3);
            // Taken before the hint, so later events are not part of the comparison; the filter on
            // Arrived below leaves them out.
            tracked = Tracked();

            // The store writes in order: once a hint's price is on the disk, so is all that came before it.
            game.WaitUntil("a hint on the disk", () =>
            {
                game.Tap(hint);
                return HasSpentOnDisk(machine.DataFolder);
            });

            void ShuffleUntil(string what, Func<bool> condition) => game.WaitUntil(what, () =>
            {
                game.Tap(shuffle);
                return condition();
            });
        }

        backend.IsDown = false;
        using (var again = new RealGame(display, machine.DataFolder))
            again.WaitUntil("the first run's events", () => !tracked.Except(backend.Arrived).Any());

        // Arrived is not made distinct, so an id that came twice makes the right side longer and
        // fails the test. The batch that was taken but answered with an error is the likeliest to
        // do so.
        Assert.Equal(tracked.Order(), backend.Arrived.Where(tracked.Contains).Order());

        // The other services are handed an event in the same call as the backend's provider, and their log shows its id.
        string[] Tracked(string? name = null) =>
            [.. SdkCalls.Read(machine.DataFolder).Where(call => call.Event is not null && (name ?? call.Event) == call.Event)
                .Select(call => (string)call.Properties["event_id"]!).Distinct()];
    }

    /// <summary>A player who has never finished a level starts in the one that is due.</summary>
    private static void StandInLevelTen()
    {
        // Level 9 is the last one finished, so level 10 is due.
        Prefs.Language = Prefs.CurrentLanguage = "English";
        (Prefs.FirstAskLanguage, Prefs.UnlockedLevel, Prefs.LastPlayedLevel) = (true, 9, 9);
        // With each phase marked as seen, no tutorial gets in the way of the taps.
        foreach (string phase in Enum.GetNames<Phase>())
            Prefs.SetSeenTutorial(phase);
    }

    private static (SKPoint Shuffle, SKPoint Hint) FindButtons()
    {
        // Prepared like the real game's player, so that the buttons stand at the same pixels.
        using var machine = new TestMachine { Prepare = _ => StandInLevelTen() };
        using var game = HeadlessGame.Start(machine);
        game.Advance(2);
        return (Place("Button-Shuffle"), Place("Button-Hint"));

        SKPoint Place(string button) => game.App.Stage.ToPixels(game.Find(button).WorldCentre);
    }

    /// <summary>Asks a copy of the running game's files. One that is torn reads as a new player's.</summary>
    private static bool HasSpentOnDisk(string dataFolder)
    {
        using var copy = new TestMachine();
        Directory.CreateDirectory(copy.DataFolder);
        // SQLite keeps recent commits in the -wal file until a checkpoint, so the database alone
        // could lack the hint's price. File.Copy throws when a file is missing, so this is for a
        // game that has its store open.
        foreach (string file in (string[])[SqliteMedium.KeyFileName, SqliteMedium.FileName, SqliteMedium.FileName + "-wal"])
            File.Copy(Path.Combine(dataFolder, file), Path.Combine(copy.DataFolder, file));
        // Errors are ignored here, unlike in Install: a torn copy just means "not yet", and the
        // caller taps and asks again.
        copy.Medium = new SqliteMedium(copy.DataFolder, _ => { });
        using var game = HeadlessGame.StartEmpty(copy);
        return Prefs.Coins < StartCoins;
    }

    private static void Install(TestMachine machine, Uri backend)
    {
        // The headless start and Quit leave the prepared player in the SQLite store that the real
        // game will open. Anything reported to the callback fails the test.
        machine.Medium = new SqliteMedium(machine.DataFolder, Assert.Fail);
        using (var game = HeadlessGame.StartEmpty(machine))
            game.Quit();
        // The call log named here is the one that Tracked reads to learn which events the game has
        // raised.
        File.WriteAllText(Path.Combine(machine.DataFolder, Settings.FileName), $$"""
            {
              "Backend": { "Enabled": true, "ApiBaseUrl": "{{backend}}" },
              "Analytics": { "CallLogFile": "{{SdkCalls.FileName}}" },
              "Privacy": { "Region": "IR" }
            }
            """);
    }

    /// <summary>Goes down at the worst moment: it still takes one batch, but the game never hears so.</summary>
    private sealed class FailingEvents(EventsEndpoint backend) : IEndpoint
    {
        /// <summary>
        /// It is not reset when the backend comes back, so a second outage would take no batch at
        /// all.
        /// </summary>
        private bool _tookTheLastBatch;

        public Route Route => backend.Route;

        public bool IsDown { get; set; }

        /// <summary>
        /// The backend's source_event_id is compared with the event_id of the call log.
        /// </summary>
        public IEnumerable<string> Arrived => backend.Received.Select(item => (string)item["props"]!["source_event_id"]!);

        public ServiceResponse Answer(ServiceRequest request)
        {
            if (!IsDown)
                return backend.Answer(request);

            // The batch is stored although the answer below says 503, so the game has reason to
            // send it again. Later requests are refused without being stored.
            if (!_tookTheLastBatch)
                backend.Answer(request);
            _tookTheLastBatch = true;
            return ServiceResponse.Json("{}", HttpStatusCode.ServiceUnavailable);
        }
    }
}
