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

    [Theory]
    [InlineData("301 Moved Permanently", false)]
    [InlineData("302 Found", false)]
    [InlineData("308 Permanent Redirect", true)]
    public async Task What_a_redirect_has_lost_on_the_way_does_not_count_as_sent(string status, bool isSentAgain)
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        using var sockets = new SocketsHttpHandler { UseProxy = false };
        server.Start();

        Task<HttpResult> request = new Http(sockets, TimeProvider.System)
            .PostAsync($"http://{server.LocalEndpoint}/", "text"u8.ToArray(), "text/plain", TimeSpan.FromMinutes(1));
        await AnswerAsync($"{status}\r\nLocation: /there?key=secret\r\nConnection: close");
        await AnswerAsync("200 OK");
        HttpResult result = await request;

        Assert.Equal(isSentAgain, result.IsSuccess);
        if (!isSentAgain)
            Assert.EndsWith($"{server.LocalEndpoint}/there, where nothing of what was sent arrived", result.Error, StringComparison.Ordinal);

        async Task AnswerAsync(string head)
        {
            using Socket connection = await server.AcceptSocketAsync();
            connection.Receive(new byte[1000]);
            connection.Send(System.Text.Encoding.ASCII.GetBytes($"HTTP/1.1 {head}\r\nContent-Length: 0\r\n\r\n"));
        }
    }

    [Fact]
    public async Task A_connection_that_is_not_secure_is_refused_with_its_reason()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        using var sockets = new SocketsHttpHandler { UseProxy = false };
        server.Start();

        Task<HttpResult> request = new Http(sockets, TimeProvider.System)
            .GetAsync($"https://{server.LocalEndpoint}/", TimeSpan.FromMinutes(1));
        using Socket connection = await server.AcceptSocketAsync();
        connection.Send("HTTP/1.1 400 This is no TLS\r\n\r\n"u8);

        Assert.DoesNotContain("inner exception", (await request).Error, StringComparison.Ordinal);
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
