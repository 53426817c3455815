/*
 * Kills a headless game while the backend holds a batch of events that the game has not yet seen
 * confirmed, then starts a second game on the same data folder. The scripted endpoint and the test
 * body meet through two semaphores: one says the batch has been taken, the other keeps the answer
 * back until the first process is gone. The ids that both processes print are then compared with
 * what the backend received.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Text.Json.Nodes;
using Quorvanta.Headless;
using Quorvanta.Services;
using Quorvanta.Services.Backend;

namespace Quorvanta.Game.Tests.Backend;

public sealed class KilledWithEventsTests
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    [Fact]
    public async Task Events_outlive_a_kill_and_arrive_with_their_ids_before_newer_ones()
    {
        using var machine = new TestMachine();
        using SemaphoreSlim taken = new(0), killed = new(0);
        EventsEndpoint backend = machine.Services.Endpoint<EventsEndpoint>();
        var scripted = new ScriptedEvents(backend);
        scripted.Script.Enqueue(_ => ServiceResponse.Json("<html>Back soon</html>", HttpStatusCode.ServiceUnavailable));
        scripted.Script.Enqueue(request =>
        {
            // The worst moment: the backend has the batch, and the game will never hear so.
            ServiceResponse answer = backend.Answer(request);
            taken.Release();
            // Holding the answer here keeps the batch unconfirmed for as long as the first process
            // lives.
            killed.Wait(Patience);
            return answer;
        });
        machine.Services.Override(scripted);
        await using var server = new LoopbackServer(machine.Services);
        Directory.CreateDirectory(machine.DataFolder);
        File.WriteAllText(Path.Combine(machine.DataFolder, Settings.FileName),
            $$"""{ "Backend": { "Enabled": true, "ApiBaseUrl": "{{server.Address}}" } }""");

        List<string> ids = [];
        using (var first = new HeadlessProcess(EventBurst.Command, machine.DataFolder))
        {
            ids.AddRange(first.ReadLine().Split(' '));
            Assert.True(await taken.WaitAsync(Patience));
        }

        // Comes after the using block has disposed the first process, so the delayed answer finds
        // nobody to read it.
        killed.Release();
        using (var second = new HeadlessProcess(EventBurst.Command, machine.DataFolder))
        {
            ids.AddRange(second.ReadLine().Split(' '));
            using var deadline = new CancellationTokenSource(Patience);
            while (backend.Received.Count < 2 * EventBurst.Count)
                await Task.Delay(50, deadline.Token);
        }

        Assert.Equal(ids, backend.Received.Select(item => (string?)item["event_id"]));
        // The first batch is sent three times: refused with a 503, taken but unconfirmed, and sent
        // again by the second process. The later batches start at ids 100 and 200, and the
        // comparison above shows that the repeat added no duplicates.
        Assert.Equal([ids[0], ids[0], ids[0], ids[100], ids[200]], scripted.FirstIds);
        Assert.NotNull(Assert.Single(backend.Received.Select(item => (string?)item["player_id"]).Distinct()));
    }

    private sealed class ScriptedEvents(EventsEndpoint backend) : IEndpoint
    {
        public Route Route => backend.Route;
        public ConcurrentQueue<Func<ServiceRequest, ServiceResponse>> Script { get; } = [];
        public ConcurrentQueue<string?> FirstIds { get; } = [];

        public ServiceResponse Answer(ServiceRequest request)
        {
            // Noted before the script runs, so refused requests are listed too.
            FirstIds.Enqueue((string?)JsonNode.Parse(request.Body)!["events"]![0]!["event_id"]);
            return Script.TryDequeue(out var answer) ? answer(request) : backend.Answer(request);
        }
    }
}
