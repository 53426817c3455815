using System.Text.Json.Nodes;
using Quorvanta.Engine.Net;

namespace Quorvanta.Core.Configuration;

/// <summary>One signed request to the configuration server.</summary>
internal static class RemoteConfigRequest
{
    private const int TimeoutSeconds = 20;
    private const string LogPrefix = "[Diag492][RemoteConfigRequest]";

    /// <summary>Sends the request and lets <paramref name="accept"/> judge the answer's text. Never throws.</summary>
    public static async Task<FetchOutcome> SendAsync(
        RemoteConfigFetchMode mode, int attempt, Func<string, FetchOutcome> accept, CancellationToken cancellation)
    {
        App app = App.Current;
        string host = "";
        string url;
        try
        {
            url = GetRemoteConfigUrl();
            host = new Uri(url).Host;
            url += "?data=" + Signer.GetJWT(Payload());
        }
        catch (Exception e)
        {
            MyDebug.Info($"{LogPrefix} phase=start_failed, attempt={attempt}, "
                + $"host={(host.Length > 0 ? host : "<not-started>")}, durationMs=0");
            MyDebug.LogError(new InvalidOperationException("RemoteConfig: failed to start request", e));
            return FetchOutcome.Failure("request", "request_start_failed") with { Host = host, Error = e.Message };
        }

        MyDebug.Info($"{LogPrefix} phase=started, attempt={attempt}, mode={mode}, host={host}, timeoutSeconds={TimeoutSeconds}, "
            + $"reachability={(app.IsNetworkReachable ? "LocalNetwork" : "NotReachable")}");
        try
        {
            HttpResult result = await app.Http.GetAsync(url, TimeSpan.FromSeconds(TimeoutSeconds), cancellation);
            return (result.IsSuccess ? accept(result.Text) : Explain(result)) with { Host = host, HttpStatus = result.StatusCode };
        }
        catch (OperationCanceledException) when (cancellation.IsCancellationRequested)
        {
            MyDebug.LogWarning("[Remote Config] Request cancelled.");
            return FetchOutcome.Failure("network", "cancelled") with { Host = host };
        }
        catch (Exception e)
        {
            MyDebug.LogError(new InvalidOperationException("RemoteConfig: failed to process request", e));
            return FetchOutcome.Failure("apply", "processing_exception") with { Host = host };
        }
    }

    private static string GetRemoteConfigUrl()
    {
        string host = WebsiteFinder.FindBareServerUrl();
        MyDebug.Verbose(WebsiteFinder.GetDebugInfo());
        if (host.Length == 0)
            throw new InvalidOperationException("No configuration host is set.");
        return WebsiteFinder.AddHttpsToUrl(WebsiteFinder.UsingGeneratedUrl ? host : "payment." + host) + "/remoteconfig/fetch";
    }

    private static JsonObject Payload() => new()
    {
        ["data"] = new JsonObject
        {
            ["IsPersian"] = Prefs.IsIranian.ToString(),
            ["properties"] = PlayerProperties.Collect().ToJsonString(Signer.Json),
        },
    };

    private static FetchOutcome Explain(HttpResult failure)
    {
        if (failure.TimedOut)
        {
            MyDebug.LogWarning($"[Remote Config] Request timed out after {TimeoutSeconds} seconds.");
            return FetchOutcome.HostFailure("network", "timeout");
        }

        MyDebug.LogWarning($"[Remote Config] Request failed: {failure.Outcome}, error: {failure.Error}");
        string reason = failure.Outcome switch
        {
            HttpOutcome.ConnectionError => "connection_error",
            HttpOutcome.ProtocolError => "http_error",
            _ => "response_processing_error",
        };
        return FetchOutcome.HostFailure("network", reason) with { Error = failure.Error };
    }
}
