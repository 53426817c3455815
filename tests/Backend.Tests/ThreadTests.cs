/*
 * Balances the ids handed out by Track against those the backend received and those reported as
 * discarded. The test object is itself the storage and the transport of each client, so what one
 * client leaves in storage is there for the next. Five clients run one after another amid racing
 * calls and random faults, and a sixth, with the faults switched off, delivers what is left.
 */
using System.Collections.Concurrent;
using System.Text;
using Quorvanta.Services;
using Quorvanta.Services.Backend;
using static Quorvanta.Backend.Tests.ClientRig;

namespace Quorvanta.Backend.Tests;

/// <summary>Real threads and the real clock, in front of a backend that loses requests and answers and expires tokens at random.</summary>
public sealed class ThreadTests : INorvekStorage, INorvekTransport
{
    private static readonly TimeSpan Moment = TimeSpan.FromMilliseconds(1);

    private readonly ConcurrentDictionary<string, string> _records = [];
    private readonly ConcurrentQueue<NorvekError> _errors = [];
    private readonly LocalServices _services = new(new ServiceContext(ServiceStore.InMemory(), TimeProvider.System, _ => Key, ""));
    private bool _isCalm;

    [Fact]
    public async Task Every_event_arrives_in_order_or_is_reported_as_discarded_whatever_races_with_it()
    {
        // Each list belongs to one Repeat loop, which awaits a call before the next, so a plain
        // List is enough and its order is the order of tracking.
        List<string?>[] tracked = [[], [], []];
        for (int run = 0; run < 5; run++)
        {
            using NorvekClient ended = NewClient();
            await ended.InitializeAsync();
            await Task.WhenAll(
            [
                .. tracked.Select(ids => Repeat(100, async _ =>
                {
                    ids.Add(ended.Track("word_found"));
                    await Task.Delay(Random.Shared.Next(2), CancellationToken.None);
                })),
                Repeat(20, impatient => ended.FlushAsync(impatient)),
                Repeat(20, impatient => ended.FlushAsync(impatient)),
                Repeat(20, impatient => ended.IdentifyAsync(null, impatient)),
            ]).WaitAsync(TimeSpan.FromMinutes(1));
        }

        using NorvekClient client = NewClient();
        _isCalm = true;
        await client.InitializeAsync();
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        // A lost event keeps the sum too low until patience cancels the delay, so the test fails
        // instead of hanging.
        while (Delivered().Count + Discarded() < tracked.Sum(ids => ids.Count))
            await Task.Delay(20, patience.Token);

        List<string?> delivered = Delivered();
        // The loop also ends when the sum is too high, so an event counted twice is caught here.
        Assert.Equal(tracked.Sum(ids => ids.Count), delivered.Count + Discarded());
        // Intersect keeps the order of its first sequence. With a, b, c tracked and c, a
        // delivered, the two sides are a, c and c, a, and the test fails. A gap alone passes, as
        // the count above covers it.
        Assert.All(tracked, ids => Assert.Equal(ids.Intersect(delivered), delivered.Intersect(ids)));
        Assert.DoesNotContain(_errors, error => error is NorvekStorageError or NorvekValidationError or NorvekProtocolError);
    }

    string? INorvekStorage.GetString(string key) => _records.GetValueOrDefault(key);

    void INorvekStorage.SetString(string key, string value) => _records[key] = value;

    void INorvekStorage.DeleteKey(string key) => _records.TryRemove(key, out _);

    void INorvekStorage.Save()
    {
    }

    async Task<NorvekHttpResponse> INorvekTransport.SendAsync(NorvekHttpRequest request, CancellationToken cancellation)
    {
        await Task.Delay(Random.Shared.Next(3), cancellation);
        // Of ten fates, 0 refuses the request before the backend sees it, 1 and 2 lose the answer
        // after the backend has acted on it, and the rest go well. A client that sends again after
        // a lost answer therefore repeats events that have arrived.
        int fate = _isCalm ? 9 : Random.Shared.Next(10);
        if (fate == 0)
            return new NorvekHttpResponse(401, null, Encoding.UTF8.GetBytes(Envelope(ErrorCodes.ExpiredToken)));

        NorvekHttpResponse response = Ask(_services, request);
        return fate < 3 ? throw new IOException("The answer was lost.") : response;
    }

    private static Task Repeat(int times, Func<CancellationToken, Task> work) => Task.Run(async () =>
    {
        for (int i = 0; i < times; i++)
        {
            // The delay may be 0, which gives a token that is cancelled from the start.
            using var impatient = new CancellationTokenSource(Random.Shared.Next(10));
            Exception? failure = await Record.ExceptionAsync(() => work(impatient.Token));
            Assert.True(failure is null or NorvekError or OperationCanceledException, failure?.ToString());
        }
    });

    private NorvekClient NewClient() => new(
        new NorvekOptions(Origin, Key)
        {
            ErrorListener = _errors.Enqueue,
            BatchSize = 20,
            MaximumAttempts = 2,
            FlushInterval = Moment,
            RetryBaseDelay = Moment,
            RetryMaximumDelay = Moment,
            RecoveryMaximumDelay = Moment,
        },
        this, this, new SystemNorvekClock(TimeProvider.System), new SystemNorvekRandom(Random.Shared), null);

    private List<string?> Delivered() => [.. _services.Endpoint<EventsEndpoint>().Received.Select(item => (string?)item["event_id"])];

    /// <summary>
    /// Reads the count from the second word, so "Discarded 3 ..." adds 3. Other errors add nothing,
    /// and a new wording of that message would upset the balance.
    /// </summary>
    private int Discarded() =>
        _errors.Sum(error => error.Message.Split(' ') is ["Discarded", string count, ..] ? int.Parse(count, provider: null) : 0);
}
