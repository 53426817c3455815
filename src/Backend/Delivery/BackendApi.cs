using System.Text;

namespace Quorvanta.Backend.Delivery;

/// <summary>What all calls of the backend have in common: headers, retries, and the two forms of an answer.</summary>
internal sealed class BackendApi(string baseUrl, NorvekOptions options, INorvekTransport transport, RetryPolicy retries, INorvekClock clock)
{
    private const string PlatformToken = "dotnet";
    private const string LibraryVersion = "0.4.1";

    public NorvekHttpRequest Post(string path, JsonMap body, string? bearerToken = null)
    {
        Dictionary<string, string> headers = BaseHeaders();
        headers["Content-Type"] = "application/json";
        if (bearerToken is not null)
            headers["Authorization"] = $"Bearer {bearerToken}";
        return new NorvekHttpRequest("POST", baseUrl + path, headers, Encoding.UTF8.GetBytes(NorvekJson.Serialize(body)));
    }

    /// <summary>The body of a successful answer. Every other outcome is thrown, under the name of the operation.</summary>
    /// <param name="buildRequest">Called for every attempt, so that each carries the time and the token of its own moment.</param>
    public async Task<JsonMap> CallAsync(string operation, Func<NorvekHttpRequest> buildRequest, CancellationToken cancellation)
    {
        NorvekHttpResponse response = await SendWithRetryAsync(buildRequest, cancellation);
        if (!response.IsSuccess)
            throw NorvekError.ErrorFromResponse(response, operation);

        try
        {
            return NorvekJson.DeserializeObject(response.Text);
        }
        catch (FormatException e)
        {
            throw new NorvekProtocolError($"{operation} returned malformed JSON", e);
        }
    }

    private Dictionary<string, string> BaseHeaders() => new(StringComparer.OrdinalIgnoreCase)
    {
        ["X-Api-Key"] = options.PublishableKey,
        ["X-Norvek-SDK"] = $"{PlatformToken}/{LibraryVersion}",
        ["X-Norvek-Platform"] = PlatformToken,
    };

    private async Task<NorvekHttpResponse> SendWithRetryAsync(Func<NorvekHttpRequest> buildRequest, CancellationToken cancellation)
    {
        for (int attempt = 0; ; attempt++)
        {
            cancellation.ThrowIfCancellationRequested();
            bool isLast = attempt == options.MaximumAttempts - 1;
            NorvekHttpResponse? response = null;
            try
            {
                response = await transport.SendAsync(buildRequest(), cancellation);
                cancellation.ThrowIfCancellationRequested();
                if (isLast || !RetryPolicy.IsRetryableStatus(response.Status))
                    return response;
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                if (isLast)
                    throw new NorvekNetworkError(Invariant($"Network request failed after {options.MaximumAttempts} attempts"), e);
            }

            await clock.DelayAsync(retries.RetryDelay(attempt, response), cancellation);
        }
    }
}
