/*
 * Runs a NorvekClient deterministically by acting as its storage, transport, clock, random source
 * and synchronization context at once. The constructor installs the rig as the current context, so
 * continuations that the client posts wait in a queue until Advance or Await runs them between 10
 * ms steps of the fake clock. A request is logged, then takes the next scripted answer, and goes
 * to the in-process backend when the script is empty or yields null. Records, script, logs and
 * backend outlive Restart, which swaps only the client. Dispose the rig on the thread that made
 * it, because it puts back that thread's earlier context.
 */
using System.Collections.Concurrent;
using System.Text;
using Microsoft.Extensions.Time.Testing;
using Quorvanta.Backend.Identity;
using Quorvanta.Backend.Storage;
using Quorvanta.Services;
using Quorvanta.Services.Backend;

namespace Quorvanta.Backend.Tests;

/// <summary>
/// A client on one thread and a manual clock, in front of the local backend. Scripted answers come before the backend's own.
/// </summary>
internal sealed class ClientRig : SynchronizationContext, INorvekStorage, INorvekTransport, INorvekClock, INorvekRandom, IDisposable
{
    public const string Origin = "https://backend.quorvanta.example";
    public const string Key = "pk_development_0123456789012345678901234567890123456789abc";

    private static readonly string Prefix = $"Norvek.{ClientStorage.StableHash($"{Origin}\n{Key}")}.";
    private static readonly TimeSpan Step = TimeSpan.FromMilliseconds(10);

    /// <summary>
    /// Field initializers run before the constructor body, so this is the context from before the
    /// rig installs itself.
    /// </summary>
    private readonly SynchronizationContext? _outerContext = Current;
    /// <summary>
    /// Concurrent because a post may come from another thread. Work leaves the queue only in
    /// RunPosted.
    /// </summary>
    private readonly ConcurrentQueue<Action> _posted = [];
    private readonly Queue<Func<CancellationToken, Task<NorvekHttpResponse?>>> _script = [];
    private readonly NorvekOptions _options;
    private readonly LocalServices _services;

    public ClientRig(Func<NorvekOptions, NorvekOptions>? adjust = null)
    {
        SetSynchronizationContext(this);
        _services = new LocalServices(new ServiceContext(ServiceStore.InMemory(), Time, _ => Key, ""));
        _options = new NorvekOptions(Origin, Key) { ErrorListener = Errors.Add };
        // The adjustment receives options whose listener already fills Errors, so it can keep,
        // replace or extend that listener.
        _options = adjust?.Invoke(_options) ?? _options;
        Client = new NorvekClient(_options, this, this, this, this, null);
    }

    public NorvekClient Client { get; private set; }
    public FakeTimeProvider Time { get; } = new(new DateTimeOffset(2026, 7, 15, 12, 0, 0, TimeSpan.Zero));

    /// <summary>How wrong the device's clock is.</summary>
    public TimeSpan ClockError { get; set; }

    /// <summary>A half means no jitter.</summary>
    public double Chance { get; set; } = 0.5;

    /// <summary>By key without the namespace.</summary>
    public Dictionary<string, string> Records { get; } = [];

    public Func<string, bool> FailsToRead { get; set; } = _ => false;
    public Func<string, bool> FailsToWrite { get; set; } = _ => false;
    public List<NorvekError> Errors { get; } = [];
    public List<NorvekHttpRequest> Requests { get; } = [];
    public List<double> WaitedMilliseconds { get; } = [];

    public IEnumerable<string> Reports => Errors.Select(error => error.Message);
    public List<JsonMap> SignIns => Bodies(NorvekClient.SignInPath);
    /// <summary>
    /// One list per request to the events path, so a batch that is sent again appears twice.
    /// </summary>
    public List<List<JsonMap>> Batches =>
        Bodies("/v1/events").ConvertAll(body => ((List<object?>)body["events"]!).Cast<JsonMap>().ToList());

    /// <summary>The ids of the events that the backend has counted.</summary>
    public IEnumerable<string?> Delivered => _services.Endpoint<EventsEndpoint>().Received.Select(item => (string?)item["event_id"]);

    /// <summary>
    /// The backend and the delays run on Time itself, so a clock error shifts only the date that
    /// the client reads.
    /// </summary>
    public DateTimeOffset UtcNow => Time.GetUtcNow() + ClockError;

    public static string Envelope(string code) => $$$"""{"error":{"code":"{{{code}}}","message":"No"}}""";

    public static NorvekHttpResponse Ask(LocalServices services, NorvekHttpRequest request)
    {
        ServiceResponse answer = services.Answer(
            new ServiceRequest(HttpMethod.Parse(request.Method), new Uri(request.Url), request.Headers.AsReadOnly(), request.Body!));
        return new NorvekHttpResponse((long)answer.Status, null, answer.Body);
    }

    public void Initialize() => Await(Client.InitializeAsync());

    public PlayerIdentity Identify(string? deviceId = null) => Await(Client.IdentifyAsync(deviceId));

    public List<string?> Track(int count) => [.. Enumerable.Range(0, count).Select(_ => Client.Track("word_found"))];

    /// <summary>A new client on the same records.</summary>
    public void Restart()
    {
        Client.Dispose();
        Client = new NorvekClient(_options, this, this, this, this, null);
    }

    public void Script(Func<CancellationToken, Task<NorvekHttpResponse?>> answer, int times)
    {
        for (int i = 0; i < times; i++)
            _script.Enqueue(answer);
    }

    public void Answer(int status, string body = "", int times = 1, string? retryAfter = null)
    {
        var headers = retryAfter is null ? null : new Dictionary<string, string> { ["Retry-After"] = retryAfter };
        Script(_ => Task.FromResult<NorvekHttpResponse?>(new(status, headers, Encoding.UTF8.GetBytes(body))), times);
    }

    public void Fail(Exception failure, int times = 1) => Script(_ => Task.FromException<NorvekHttpResponse?>(failure), times);

    /// <summary>The next request waits for the result. Null lets the backend answer.</summary>
    public TaskCompletionSource<NorvekHttpResponse?> Hold()
    {
        // WaitAsync observes the request's token, so cancelling the request ends the wait even if
        // no result is ever set.
        var answer = new TaskCompletionSource<NorvekHttpResponse?>();
        Script(answer.Task.WaitAsync, times: 1);
        return answer;
    }

    public void Advance(double seconds)
    {
        // Small steps let a delay that is started by a continuation begin close to its true time;
        // one large jump would start it at the end. Advance(0) runs posted work without moving the
        // clock.
        RunPosted();
        for (DateTimeOffset end = Time.GetUtcNow().AddSeconds(seconds); Time.GetUtcNow() < end; RunPosted())
            Time.Advance(Step);
    }

    /// <summary>Moves the clock only as far as the task needs.</summary>
    public void Await(Task task)
    {
        // The limit is a minute of simulated time. It turns a task that can never finish into a
        // failure instead of an endless loop.
        DateTimeOffset limit = Time.GetUtcNow().AddMinutes(1);
        for (RunPosted(); !task.IsCompleted; RunPosted())
        {
            if (Time.GetUtcNow() >= limit)
                throw new TimeoutException("The task does not end.");
            Time.Advance(Step);
        }

        // Throws the task's own exception instead of an AggregateException, which Fails relies on
        // to match the type.
        task.GetAwaiter().GetResult();
    }

    public T Await<T>(Task<T> task)
    {
        // Without the cast the call would bind to this same overload and recurse without end.
        Await((Task)task);
        return task.Result;
    }

    /// <summary>
    /// Derived types match too, so a TaskCanceledException passes for an
    /// OperationCanceledException.
    /// </summary>
    public T Fails<T>(Task task) where T : Exception => Assert.ThrowsAny<T>(() => Await(task));

    public override void Post(SendOrPostCallback d, object? state) => _posted.Enqueue(() => d(state));

    public void Dispose()
    {
        Client.Dispose();
        SetSynchronizationContext(_outerContext);
    }

    string? INorvekStorage.GetString(string key) => Records.GetValueOrDefault(Suffix(key, FailsToRead));

    void INorvekStorage.SetString(string key, string value) => Records[Suffix(key, FailsToWrite)] = value;

    void INorvekStorage.DeleteKey(string key) => Records.Remove(Suffix(key, FailsToWrite));

    void INorvekStorage.Save()
    {
    }

    double INorvekRandom.NextDouble() => Chance;

    Task INorvekClock.DelayAsync(TimeSpan delay, CancellationToken cancellation)
    {
        // Noted when the wait begins, so a wait that is later cancelled counts as well.
        WaitedMilliseconds.Add(delay.TotalMilliseconds);
        return Task.Delay(delay, Time, cancellation);
    }

    async Task<NorvekHttpResponse> INorvekTransport.SendAsync(NorvekHttpRequest request, CancellationToken cancellation)
    {
        // Noted before the answer, so held, failed and cancelled requests count too. The backend
        // sees a held request only once its result turns out to be null.
        Requests.Add(request);
        return (_script.TryDequeue(out var scripted) ? await scripted(cancellation) : null) ?? Ask(_services, request);
    }

    private static string Suffix(string key, Func<string, bool> fails)
    {
        // A key must carry the namespace of this origin and API key. Tests see only the rest, such
        // as "events.0".
        Assert.StartsWith(Prefix, key);
        return fails(key[Prefix.Length..]) ? throw new IOException("The disk is broken.") : key[Prefix.Length..];
    }

    private List<JsonMap> Bodies(string path) =>
        [.. Requests.Where(request => request.Url == Origin + path).Select(
            request => NorvekJson.DeserializeObject(Encoding.UTF8.GetString(request.Body!)))];

    private void RunPosted()
    {
        // Work may post more work, so the loop goes on until nothing is left.
        while (_posted.TryDequeue(out Action? work))
            work();
    }
}
