using System.Net.Http.Headers;

namespace Quorvanta.Engine.Net;

/// <summary>
/// The one way out of the process. Every failure, a time-out included, is a result; only the caller's own token cancels.
/// A request made on the main thread ends there, in a later frame.
/// </summary>
public sealed class Http(HttpMessageHandler handler, TimeProvider clock)
{
    /// <summary>A longer answer is a failure.</summary>
    public const int MostAnswerBytes = 16 * 1024 * 1024;

    /// <summary>
    /// For a caller that brings its own time-outs and bounds. No HttpClient: that continues on the thread pool, so a scripted answer
    /// would land in a different frame on every run.
    /// </summary>
    public HttpMessageInvoker Invoker { get; } = new(handler, disposeHandler: false);

    public Task<HttpResult> GetAsync(string url, TimeSpan timeout, CancellationToken cancellation = default) =>
        SendAsync(HttpMethod.Get, url, null, timeout, cancellation);

    public Task<HttpResult> HeadAsync(string url, TimeSpan timeout, CancellationToken cancellation = default) =>
        SendAsync(HttpMethod.Head, url, null, timeout, cancellation);

    public Task<HttpResult> PostAsync(
        string url, byte[] body, string contentType, TimeSpan timeout, CancellationToken cancellation = default)
    {
        var content = new ByteArrayContent(body) { Headers = { ContentType = MediaTypeHeaderValue.Parse(contentType) } };
        return SendAsync(HttpMethod.Post, url, content, timeout, cancellation);
    }

    public async Task<HttpResult> SendAsync(HttpRequestMessage request, TimeSpan timeout, CancellationToken cancellation = default)
    {
        cancellation.ThrowIfCancellationRequested();
        HttpResult result = request.RequestUri is { IsAbsoluteUri: true, Scheme: "http" or "https" }
            ? await ExchangeAsync(request, timeout, cancellation)
            : Failure(HttpOutcome.ConnectionError, "Malformed URL");

        // An answer from inside the process is there at once; callers must meet it as they would a real one.
        await Task.Yield();
        cancellation.ThrowIfCancellationRequested();
        return result;
    }

    /// <summary>A client over the same handler, for a library that takes nothing else.</summary>
    public HttpClient CreateClient() =>
        new(handler, disposeHandler: false) { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = MostAnswerBytes };

    private static HttpResult Failure(HttpOutcome outcome, string error, int statusCode = 0) => new(outcome, statusCode, [], error);

    private async Task<HttpResult> SendAsync(
        HttpMethod method, string url, HttpContent? content, TimeSpan timeout, CancellationToken cancellation)
    {
        using var request = new HttpRequestMessage(method, Uri.TryCreate(url, UriKind.Absolute, out Uri? address) ? address : null);
        request.Content = content;
        return await SendAsync(request, timeout, cancellation);
    }

    private async Task<HttpResult> ExchangeAsync(HttpRequestMessage request, TimeSpan timeout, CancellationToken cancellation)
    {
        using var deadline = new CancellationTokenSource(timeout, clock);
        using var abort = CancellationTokenSource.CreateLinkedTokenSource(deadline.Token, cancellation);
        HttpMethod method = request.Method;
        int status = 0;
        try
        {
            using HttpResponseMessage response = await Invoker.SendAsync(request, abort.Token).WaitAsync(abort.Token);
            status = (int)response.StatusCode;
            await response.Content.LoadIntoBufferAsync(MostAnswerBytes, abort.Token).WaitAsync(abort.Token);
            byte[] body = await response.Content.ReadAsByteArrayAsync(abort.Token);

            // Most redirects turn a POST into a GET, and what was to be sent is lost on the way.
            if (method == HttpMethod.Post && (request.Method != method || status is >= 300 and < 400))
            {
                string error = $"Redirected to {request.RequestUri!.GetLeftPart(UriPartial.Path)}, where nothing of what was sent arrived";
                return new HttpResult(HttpOutcome.ProtocolError, status, body, error);
            }

            return status < 400
                ? new HttpResult(HttpOutcome.Success, status, body, "")
                : new HttpResult(HttpOutcome.ProtocolError, status, body, $"HTTP/{response.Version} {status} {response.ReasonPhrase}");
        }
        catch (OperationCanceledException) when (!cancellation.IsCancellationRequested)
        {
            return Failure(HttpOutcome.ConnectionError, "Request timeout") with { TimedOut = true };
        }
        catch (Exception e) when (e is HttpRequestException or IOException or InvalidDataException or UriFormatException)
        {
            // A host name that cannot be encoded, or a redirect to one, is only found out while sending.
            return Failure(status == 0 ? HttpOutcome.ConnectionError : HttpOutcome.DataProcessingError, ReasonOf(e), status);
        }
    }

    /// <summary>Of a certificate that is not trusted, the outer message only says where to look.</summary>
    private static string ReasonOf(Exception e) =>
        e is HttpRequestException { HttpRequestError: HttpRequestError.SecureConnectionError, InnerException: { } reason }
            ? reason.Message
            : e.Message;
}
