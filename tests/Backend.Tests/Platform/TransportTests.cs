/*
 * Runs WebRequestTransport against real loopback sockets to settle what is an answer and what is
 * an exception. Any status the server sends is a response, a failed connection or a timeout is an
 * IOException, and a cancelled token stays a cancellation. The transport's own time limit runs on
 * a fake clock, so the tests need not wait for it.
 */
using System.Net;
using System.Net.Sockets;
using Microsoft.Extensions.Time.Testing;
using Quorvanta.Services;

namespace Quorvanta.Backend.Tests.Platform;

public sealed class TransportTests
{
    private readonly FakeTimeProvider _time = new();

    [Fact]
    public async Task An_error_status_is_an_answer_and_a_closed_port_is_not()
    {
        var services = new LocalServices(new ServiceContext(ServiceStore.InMemory(), _time, _ => "", ""));
        services.Override(new BusyEcho());
        var server = new LoopbackServer(services);
        using var http = new HttpClient();
        var transport = new WebRequestTransport(http, _time);
        var headers = new Dictionary<string, string> { ["Content-Type"] = "application/json", ["X-Api-Key"] = "key" };
        var request = new NorvekHttpRequest("POST", server.Address.ToString(), headers, "{}"u8.ToArray());

        NorvekHttpResponse response = await transport.SendAsync(request, default);
        // The server stops before the assertions because the second request needs an address where
        // nobody listens any more.
        await server.DisposeAsync();

        Assert.Equal((503, "3", "application/json key {}"), (response.Status, response.Header("RETRY-after"), response.Text));
        await Assert.ThrowsAsync<IOException>(() => transport.SendAsync(request, default));
    }

    [Fact]
    public async Task Silence_is_an_io_error_and_only_the_token_cancels()
    {
        // Nobody accepts here, but the system completes the connection from its backlog, so a
        // request is sent and then waits for an answer.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        var request = new NorvekHttpRequest("GET", $"http://{silent.LocalEndpoint}/", new Dictionary<string, string>(), null);
        using HttpClient patient = new(), hasty = new() { Timeout = TimeSpan.FromMilliseconds(20) };
        var transport = new WebRequestTransport(patient, _time);
        using var cancel = new CancellationTokenSource();
        Task cancelled = transport.SendAsync(request, cancel.Token);
        Task timedOut = transport.SendAsync(request, default);

        // Cancelling comes before the clock moves, or the time limit could end this request first.
        await cancel.CancelAsync();
        _time.Advance(TimeSpan.FromSeconds(30));

        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => cancelled);
        await Assert.ThrowsAsync<IOException>(() => timedOut);
        // HttpClient reports its own timeout as a cancellation, which the transport has to tell
        // apart from that of the token.
        await Assert.ThrowsAsync<IOException>(() => new WebRequestTransport(hasty, _time).SendAsync(request, default));
    }

    private sealed class BusyEcho : IEndpoint
    {
        public Route Route { get; } = new("*", "*");

        public ServiceResponse Answer(ServiceRequest request) =>
            ServiceResponse.Json(
                $"{request.Header("Content-Type")} {request.Header("X-Api-Key")} {request.Text}", HttpStatusCode.ServiceUnavailable) with
            {
                Headers = new Dictionary<string, string> { ["Retry-After"] = "3" },
            };
    }
}
