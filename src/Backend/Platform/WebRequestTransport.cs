/*
 * Translates a request into an HttpRequestMessage, sends it through the given invoker and copies
 * status, headers and body into a response that outlives the disposed message. One 30-second
 * deadline, linked with the caller's token, covers both the sending and the reading of the body.
 * Failures are sorted in one place: the caller's cancellation stays a cancellation, and the listed
 * transport exceptions become an IOException.
 */
using System.Net.Http.Headers;

namespace Quorvanta.Backend.Platform;

/// <summary>Sends through a given client. A missing answer, a time-out included, is an <see cref="IOException"/>.</summary>
/// <param name="mostAnswerBytes">A longer answer counts as missing.</param>
public sealed class WebRequestTransport(HttpMessageInvoker http, TimeProvider time, int mostAnswerBytes = int.MaxValue) : INorvekTransport
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(30);

    public async Task<NorvekHttpResponse> SendAsync(NorvekHttpRequest request, CancellationToken cancellation)
    {
        cancellation.ThrowIfCancellationRequested();
        using var deadline = new CancellationTokenSource(Timeout, time);
        using var abort = CancellationTokenSource.CreateLinkedTokenSource(cancellation, deadline.Token);
        using HttpRequestMessage message = ToMessage(request);
        try
        {
            using HttpResponseMessage answer = await http.SendAsync(message, abort.Token);
            // HttpMessageInvoker does not buffer the body as HttpClient does by default, so the
            // size limit is applied here. A longer body throws an HttpRequestException, which the
            // handler below converts.
            await answer.Content.LoadIntoBufferAsync(mostAnswerBytes, abort.Token);
            byte[] body = await answer.Content.ReadAsByteArrayAsync(abort.Token);

            // A handler inside the process answers at once. A long queue would then be drained within one frame.
            await Task.Yield();
            cancellation.ThrowIfCancellationRequested();
            return new NorvekHttpResponse((long)answer.StatusCode, HeadersOf(answer), body);
        }
        catch (Exception e) when (e is OperationCanceledException or HttpRequestException or IOException or InvalidDataException)
        {
            // This check comes first because the linked token makes a time-out and the caller's
            // cancellation look alike. If the caller's token is not set, an
            // OperationCanceledException is reported as a time-out.
            cancellation.ThrowIfCancellationRequested();
            string reason = e is OperationCanceledException ? "Request timeout" : e.Message;
            throw new IOException(reason.Length > 0 ? reason : "HttpClient transport failed", e);
        }
    }

    private static HttpRequestMessage ToMessage(NorvekHttpRequest request)
    {
        var message = new HttpRequestMessage(HttpMethod.Parse(request.Method), request.Url)
        {
            Content = request.Body is null ? null : new ByteArrayContent(request.Body),
        };
        // Without a body there is no content object, so a header such as Content-Type is silently
        // left out.
        foreach ((string name, string value) in request.Headers)
        {
            // The message refuses the headers that describe its content.
            if (!message.Headers.TryAddWithoutValidation(name, value))
                message.Content?.Headers.TryAddWithoutValidation(name, value);
        }

        return message;
    }

    private static Dictionary<string, string> HeadersOf(HttpResponseMessage answer)
    {
        // Content headers come second and win if a name occurs in both sets. The non-validated
        // view gives the values as received, without parsing them.
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach ((string name, HeaderStringValues values) in answer.Headers.NonValidated.Concat(answer.Content.Headers.NonValidated))
            headers[name] = values.ToString();
        return headers;
    }
}
