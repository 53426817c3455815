using System.Net;
using System.Net.Sockets;
using Quorvanta.Engine.Net;

namespace Quorvanta.Engine.Tests.Net;

public sealed class HostileServerTests
{
    [Fact]
    public async Task A_malformed_redirect_is_a_result_like_any_other_failure()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        using var sockets = new SocketsHttpHandler { UseProxy = false };
        server.Start();

        Task<HttpResult> request = new Http(sockets, TimeProvider.System)
            .GetAsync($"http://{server.LocalEndpoint}/", TimeSpan.FromMinutes(1));
        using Socket connection = await server.AcceptSocketAsync();
        connection.Receive(new byte[1000]);
        connection.Send("HTTP/1.1 302 Found\r\nLocation: //:\r\nContent-Length: 0\r\n\r\n"u8);

        Assert.Equal(HttpOutcome.ConnectionError, (await request).Outcome);
    }

    [Fact]
    public async Task An_answer_without_an_end_is_given_up_at_the_bound()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        using var sockets = new SocketsHttpHandler { UseProxy = false };
        server.Start();

        Task<HttpResult> request = new Http(sockets, TimeProvider.System)
            .GetAsync($"http://{server.LocalEndpoint}/", TimeSpan.FromMinutes(1));
        using Socket connection = await server.AcceptSocketAsync();
        connection.Send("HTTP/1.1 200 OK\r\n\r\n"u8);
        await connection.SendAsync(new byte[Http.MostAnswerBytes + 1]);

        Assert.Equal(HttpOutcome.DataProcessingError, (await request).Outcome);
    }
}
