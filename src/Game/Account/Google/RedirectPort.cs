using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Web;

namespace Quorvanta.Game.Account;

/// <summary>
/// The loopback port that the browser is sent back to. Any program on the machine can connect to it, so only a request with the expected
/// "state" parameter ends the wait.
/// </summary>
internal sealed class RedirectPort : IDisposable
{
    private const int LongestRequest = 32 << 10;

    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource _closed = new();
    private readonly TaskCompletionSource<string> _redirect = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly string _page;

    /// <param name="farewell">What the browser shows when it has come back.</param>
    public RedirectPort(string farewell)
    {
        _page = $"""
            <!doctype html><meta charset="utf-8"><title>Quorvanta</title>
            <p dir="auto" style="margin-top: 40vh; text-align: center; font: 1.5em sans-serif">{WebUtility.HtmlEncode(farewell)}</p>
            """;
        _listener.Start();
        Address = $"http://{_listener.LocalEndpoint}/";
    }

    public string Address { get; }

    /// <summary>Ends with the query of the redirect.</summary>
    public Task<string> WaitAsync(string state)
    {
        _ = Task.Run(() => AcceptAsync(state));
        return _redirect.Task;
    }

    public void Dispose()
    {
        _closed.Cancel();
        _listener.Dispose();
    }

    private static bool IsHangUp(Exception e) =>
        e is SocketException or IOException or OperationCanceledException or ObjectDisposedException or InvalidOperationException;

    private async Task AcceptAsync(string state)
    {
        try
        {
            // Connections are answered side by side: browsers open some in advance and send nothing on them.
            while (true)
                _ = AnswerAsync(await _listener.AcceptTcpClientAsync(_closed.Token), state);
        }
        catch (Exception e) when (IsHangUp(e))
        {
            // The wait is over.
        }
    }

    private async Task AnswerAsync(TcpClient browser, string state)
    {
        using (browser)
        {
            try
            {
                NetworkStream stream = browser.GetStream();
                string query = (await ReadHeadAsync(stream)).Split(' ') is ["GET", ['/', '?', .. string rest], ..] ? rest : "";
                bool isExpected = HttpUtility.ParseQueryString(query)["state"] == state;
                string body = isExpected ? _page : "";
                string answer = $"HTTP/1.1 {(isExpected ? "200 OK" : "404 Not Found")}\r\nContent-Type: text/html; charset=utf-8\r\n"
                    + $"Content-Length: {Encoding.UTF8.GetByteCount(body)}\r\nConnection: close\r\n\r\n{body}";
                await stream.WriteAsync(Encoding.UTF8.GetBytes(answer), _closed.Token);
                if (isExpected)
                    _redirect.TrySetResult("?" + query);
            }
            catch (Exception e) when (IsHangUp(e))
            {
                // The other side hung up, or the wait is over.
            }
        }
    }

    private async Task<string> ReadHeadAsync(NetworkStream stream)
    {
        byte[] head = new byte[LongestRequest];
        int length = 0;
        while (head.AsSpan(0, length).IndexOf("\r\n\r\n"u8) < 0 && length < head.Length
            && await stream.ReadAsync(head.AsMemory(length), _closed.Token) is > 0 and int count)
            length += count;
        return Encoding.ASCII.GetString(head, 0, length);
    }
}
