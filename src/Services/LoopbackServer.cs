using System.Net;
using System.Net.Sockets;

namespace Quorvanta.Services;

/// <summary>The local services as a small HTTP server on a free port of this machine, for tests over real sockets.</summary>
public sealed class LoopbackServer : IAsyncDisposable
{
    private const int PortAttempts = 10;

    private readonly LocalServices _services;
    private readonly HttpListener _listener;
    private readonly Task _serving;

    public LoopbackServer(LocalServices services)
    {
        _services = services;
        (_listener, Address) = Listen();
        _serving = Task.Run(ServeAsync);
    }

    /// <summary>Ends with a slash.</summary>
    public Uri Address { get; }

    /// <summary>Stops listening. An endpoint's exception, which has ended the serving, is thrown from here.</summary>
    public async ValueTask DisposeAsync()
    {
        _listener.Close();
        await _serving.ConfigureAwait(false);
    }

    private static (HttpListener, Uri) Listen()
    {
        // HttpListener cannot pick a port by itself, and another process may take the one just found free.
        for (int attempt = 1; ; attempt++)
        {
            var address = new Uri($"http://{IPAddress.Loopback}:{FindFreePort()}/");
            var listener = new HttpListener { Prefixes = { address.ToString() }, IgnoreWriteExceptions = true };
            try
            {
                listener.Start();
                return (listener, address);
            }
            catch (HttpListenerException) when (attempt < PortAttempts)
            {
                listener.Close();
            }
        }
    }

    private static int FindFreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }

    private async Task ServeAsync()
    {
        while (_listener.IsListening)
        {
            try
            {
                await AnswerAsync(await _listener.GetContextAsync());
            }
            catch (Exception e) when (e is HttpListenerException or IOException or ObjectDisposedException || !_listener.IsListening)
            {
                // A client hung up, or the server is being closed.
            }
        }
    }

    private async Task AnswerAsync(HttpListenerContext exchange)
    {
        HttpListenerRequest request = exchange.Request;
        using HttpListenerResponse response = exchange.Response;
        using var body = new MemoryStream();
        await request.InputStream.CopyToAsync(body);
        var headers = request.Headers.AllKeys.OfType<string>()
            .ToDictionary(name => name, name => request.Headers[name] ?? "", StringComparer.OrdinalIgnoreCase);

        // Stands if the endpoint throws.
        response.StatusCode = (int)HttpStatusCode.InternalServerError;
        var address = new Uri(Address, request.RawUrl);
        ServiceResponse answer = _services.Answer(new ServiceRequest(new HttpMethod(request.HttpMethod), address, headers, body.ToArray()));

        response.StatusCode = (int)answer.Status;
        response.ContentType = answer.ContentType;
        response.ContentLength64 = answer.Body.Length;
        foreach ((string name, string value) in answer.Headers)
            response.AddHeader(name, value);
        await response.OutputStream.WriteAsync(answer.Body);
    }
}
