using System.Net;
using System.Net.Sockets;

namespace Quorvanta.Services;

/// <summary>
/// Local services as a small HTTP server, on a free port of this machine unless it is given an address.
/// No client waits for another one, and an endpoint that throws costs only its own request.
/// </summary>
public sealed class LoopbackServer : IAsyncDisposable
{
    private const int PortAttempts = 10;

    /// <summary>More than any game sends: the longest is a language's extra words, with six bytes for each Persian letter.</summary>
    private const int LargestBody = 2 << 20;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    // Endpoints see this host whatever name the client used, so that the path alone chooses among them.
    private static readonly Uri Here = new($"http://{IPAddress.Loopback}/");

    private readonly Func<ServiceRequest, ServiceResponse> _answer;
    private readonly Action<Exception>? _onFailure;
    private readonly HttpListener _listener;
    private readonly CancellationTokenSource _closing = new();
    private readonly Task _serving;

    public LoopbackServer(LocalServices services) : this(services.Answer)
    {
    }

    /// <param name="answer">Is called from several threads at once.</param>
    /// <param name="address">With the host 0.0.0.0, every network of this machine is served.</param>
    /// <param name="onFailure">Hears what an endpoint threw. The client gets a 500.</param>
    public LoopbackServer(Func<ServiceRequest, ServiceResponse> answer, Uri? address = null, Action<Exception>? onFailure = null)
    {
        (_answer, _onFailure) = (answer, onFailure);
        (_listener, Address) = address is null ? ListenOnFreePort() : (Listen(address), new Uri(address, "/"));
        _serving = Task.Run(ServeAsync);
    }

    /// <summary>Ends with a slash.</summary>
    public Uri Address { get; }

    public async ValueTask DisposeAsync()
    {
        _listener.Close();

        // Asked for the next client while it closes, the listener sometimes never answers.
        _closing.Cancel();
        await _serving.ConfigureAwait(false);
    }

    private static HttpListener Listen(Uri address)
    {
        string host = address.Host == IPAddress.Any.ToString() ? "*" : address.Host;
        var listener = new HttpListener { Prefixes = { $"http://{host}:{address.Port}/" }, IgnoreWriteExceptions = true };
        listener.Start();
        return listener;
    }

    private static (HttpListener, Uri) ListenOnFreePort()
    {
        // HttpListener cannot pick a port by itself, and another server may take the one just found free.
        for (int attempt = 1; ; attempt++)
        {
            try
            {
                var address = new Uri($"http://{IPAddress.Loopback}:{FindFreePort()}/");
                return (Listen(address), address);
            }
            catch (Exception e) when (attempt < PortAttempts && e is HttpListenerException or SocketException)
            {
                // The next attempt finds another port.
            }
        }
    }

    private static int FindFreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }

    private static bool IsHangUp(Exception e) => e is HttpListenerException or IOException or ObjectDisposedException or TimeoutException;

    /// <summary>Null when it is too large.</summary>
    private static async Task<byte[]?> ReadBodyAsync(Stream input)
    {
        using var body = new MemoryStream();
        byte[] buffer = new byte[16 << 10];
        while (body.Length <= LargestBody && await input.ReadAsync(buffer) is > 0 and int count)
            body.Write(buffer, 0, count);
        return body.Length <= LargestBody ? body.ToArray() : null;
    }

    private async Task ServeAsync()
    {
        while (_listener.IsListening)
        {
            try
            {
                HttpListenerContext exchange = await _listener.GetContextAsync().WaitAsync(_closing.Token);
                _ = Task.Run(() => ExchangeAsync(exchange));
            }
            catch (Exception e) when (IsHangUp(e) || !_listener.IsListening)
            {
                // A client hung up, or the server is being closed.
            }
        }
    }

    private async Task ExchangeAsync(HttpListenerContext exchange)
    {
        HttpListenerResponse response = exchange.Response;
        try
        {
            // Only a browser names an origin, when a page sends something. Any page that is open in the house could fill the services.
            ServiceResponse answer = exchange.Request.Headers["Origin"] is not null ? ServiceResponse.Empty(HttpStatusCode.Forbidden)
                : await ReadBodyAsync(exchange.Request.InputStream).WaitAsync(Patience) is { } body ? Answer(exchange.Request, body)
                : ServiceResponse.Empty(HttpStatusCode.RequestEntityTooLarge);
            response.StatusCode = (int)answer.Status;
            response.ContentType = answer.ContentType;
            response.ContentLength64 = answer.Body.Length;
            foreach ((string name, string value) in answer.Headers)
                response.AddHeader(name, value);
            await response.OutputStream.WriteAsync(answer.Body).AsTask().WaitAsync(Patience);
            response.Close();
        }
        catch (Exception e)
        {
            if (!IsHangUp(e))
                _onFailure?.Invoke(e);
            response.Abort();
        }
    }

    private ServiceResponse Answer(HttpListenerRequest request, byte[] body)
    {
        try
        {
            var headers = request.Headers.AllKeys.OfType<string>()
                .ToDictionary(name => name, name => request.Headers[name] ?? "", StringComparer.OrdinalIgnoreCase);
            return _answer(new ServiceRequest(new HttpMethod(request.HttpMethod), new Uri(Here, request.RawUrl), headers, body));
        }
        catch (Exception e)
        {
            _onFailure?.Invoke(e);
            return ServiceResponse.Empty(HttpStatusCode.InternalServerError);
        }
    }
}
