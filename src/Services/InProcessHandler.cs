/*
 * Takes the place of the network for an HTTP client. SendAsync picks the way by host: a local one
 * has its request copied into a ServiceRequest, answered by LocalServices and turned back into an
 * HttpResponseMessage, while another is passed on to the outside handler. That handler is built at
 * the first request that needs it and disposed of with this one.
 */
using System.Net;
using System.Net.Http.Headers;
using Microsoft.Data.Sqlite;

namespace Quorvanta.Services;

/// <summary>
/// Answers the hosts under ".example" from the local services, at once and on the caller's thread.
/// Other hosts, which only a deployment's own settings can name, go to <paramref name="outside"/>, or fail when there is none.
/// </summary>
public sealed class InProcessHandler(LocalServices services, Func<HttpMessageHandler>? outside = null) : HttpMessageHandler
{
    /// <summary>
    /// The invoker is needed because a handler's own SendAsync is protected; disposing of it
    /// disposes of the handler too.
    /// </summary>
    private readonly Lazy<HttpMessageInvoker>? _outside = outside is null ? null : new(() => new HttpMessageInvoker(outside()));

    /// <summary>
    /// SendAsync passes Uri.Host, which is in lower case already, so an ordinal comparison is
    /// enough.
    /// </summary>
    public static bool IsLocal(string host) => host.EndsWith(".example", StringComparison.Ordinal);

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        Uri address = request.RequestUri ?? throw new HttpRequestException("The request has no address.");
        if (!IsLocal(address.Host))
            return await (_outside ?? throw Unreachable(address)).Value.SendAsync(request, cancellationToken).ConfigureAwait(false);

        byte[] body = request.Content is null ? [] : await request.Content.ReadAsByteArrayAsync(cancellationToken).ConfigureAwait(false);
        ServiceResponse answer = Answer(new ServiceRequest(request.Method, address, HeadersOf(request), body));

        var response = new HttpResponseMessage(answer.Status) { RequestMessage = request, Content = new ByteArrayContent(answer.Body) };
        // This constructor takes a bare media type: with a parameter such as a charset it throws a
        // FormatException.
        response.Content.Headers.ContentType = new MediaTypeHeaderValue(answer.ContentType);
        foreach ((string name, string value) in answer.Headers)
            response.Headers.TryAddWithoutValidation(name, value);
        return response;
    }

    protected override void Dispose(bool disposing)
    {
        // Reading Value unasked would build a handler only to dispose of it.
        if (disposing && _outside is { IsValueCreated: true })
            _outside.Value.Dispose();
        base.Dispose(disposing);
    }

    private static HttpRequestException Unreachable(Uri address) =>
        new(HttpRequestError.NameResolutionError, $"Cannot resolve destination host {address.Host}");

    private static Dictionary<string, string> HeadersOf(HttpRequestMessage request)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach ((string name, HeaderStringValues values) in request.Headers.NonValidated)
            headers[name] = values.ToString();
        // Headers such as Content-Type belong to the content, so both sets are merged; without
        // content, default is an empty set.
        foreach ((string name, HeaderStringValues values) in request.Content?.Headers.NonValidated ?? default)
            headers[name] = values.ToString();
        return headers;
    }

    private ServiceResponse Answer(ServiceRequest request)
    {
        // Only a store failure becomes a 500 here; other exceptions reach the caller of SendAsync.
        try
        {
            return services.Answer(request);
        }
        catch (SqliteException e)
        {
            // A full disk, say. The game meets it as it would on a real server.
            Console.Error.WriteLine($"[Services] {request.Address.AbsolutePath} failed: {e.Message}");
            return ServiceResponse.Empty(HttpStatusCode.InternalServerError);
        }
    }
}
