/*
 * Points the HTTP client at a raw TCP listener on the loopback address that answers badly on
 * purpose. Each test starts a request, plays the server's side by hand on the accepted connection
 * and only then awaits the result. Whatever the server does must come back as an HttpResult, not
 * as an exception.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvanta.Engine.Net;

namespace Quorvanta.Engine.Tests.Net;

public sealed class HostileServerTests : IDisposable
{
    /// <summary>
    /// Long enough that a timeout does not stand in for the outcome under test.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Port 0 lets the system pick a free one; LocalEndpoint names it once the listener has
    /// started.
    /// </summary>
    private readonly TcpListener _server = new(IPAddress.Loopback, 0);
    private readonly SocketsHttpHandler _sockets = new() { UseProxy = false };
    private readonly Http _http;

    public HostileServerTests()
    {
        _server.Start();
        _http = new Http(_sockets, TimeProvider.System);
    }

    public void Dispose()
    {
        _sockets.Dispose();
        _server.Dispose();
    }

    [Fact]
    public async Task A_malformed_redirect_is_a_result_like_any_other_failure()
    {
        Task<HttpResult> request = _http.GetAsync($"http://{_server.LocalEndpoint}/", Patience);
        await AnswerAsync("302 Found\r\nLocation: //:");

        Assert.Equal(HttpOutcome.ConnectionError, (await request).Outcome);
    }

    [Theory]
    [InlineData("301 Moved Permanently", false)]
    [InlineData("302 Found", false)]
    [InlineData("308 Permanent Redirect", true)]
    public async Task What_a_redirect_has_lost_on_the_way_does_not_count_as_sent(string status, bool isSentAgain)
    {
        Task<HttpResult> request = _http.PostAsync($"http://{_server.LocalEndpoint}/", "text"u8.ToArray(), "text/plain", Patience);
        // Closing the connection makes the client open a new one for the redirect, which the next
        // AnswerAsync can accept. After 301 and 302 a POST goes on as a GET without its body,
        // whereas 308 repeats it whole, so only then does the 200 count as success.
        await AnswerAsync($"{status}\r\nLocation: /there?key=secret\r\nConnection: close");
        await AnswerAsync("200 OK");
        HttpResult result = await request;

        Assert.Equal(isSentAgain, result.IsSuccess);
        // The message names the new address without its query, which keeps the key out of it.
        if (!isSentAgain)
            Assert.StartsWith($"Redirected to http://{_server.LocalEndpoint}/there, where nothing", result.Error, StringComparison.Ordinal);
    }

    [Fact]
    public async Task A_connection_that_is_not_secure_is_refused_with_its_reason()
    {
        Task<HttpResult> request = _http.GetAsync($"https://{_server.LocalEndpoint}/", Patience);
        using Socket connection = await _server.AcceptSocketAsync();
        connection.Send("HTTP/1.1 400 This is no TLS\r\n\r\n"u8);

        // The usual .NET message only points to an inner exception; the result has to carry the
        // reason itself.
        Assert.DoesNotContain("inner exception", (await request).Error, StringComparison.Ordinal);
    }

    [Fact]
    public async Task An_answer_without_an_end_is_given_up_at_the_bound()
    {
        Task<HttpResult> request = _http.GetAsync($"http://{_server.LocalEndpoint}/", Patience);
        using Socket connection = await _server.AcceptSocketAsync();
        connection.Send("HTTP/1.1 200 OK\r\n\r\n"u8);
        // One byte beyond the bound. No length was announced and the connection stays open, so
        // only the bound can end the reading.
        await connection.SendAsync(new byte[Http.MostAnswerBytes + 1]);

        Assert.Equal(HttpOutcome.DataProcessingError, (await request).Outcome);
    }

    /// <summary>
    /// Serves one connection and closes it on return. The request is read first, because closing a
    /// socket with unread data can reset it before the client has the answer. The head may bring
    /// further header lines after the status.
    /// </summary>
    private async Task AnswerAsync(string head)
    {
        using Socket connection = await _server.AcceptSocketAsync();
        connection.Receive(new byte[1000]);
        connection.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 {head}\r\nContent-Length: 0\r\n\r\n"));
    }
}
