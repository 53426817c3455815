namespace Quorvanta.Backend.Platform;

/// <summary>Headers and body carry secrets: neither belongs in a log.</summary>
public sealed class NorvekHttpRequest(string method, string url, IDictionary<string, string> headers, byte[]? body)
{
    public string Method { get; } = method;
    public string Url { get; } = url;
    public IDictionary<string, string> Headers { get; } = headers;

    /// <summary>Null sends no body, which is not the same as an empty one.</summary>
    public byte[]? Body { get; } = body;
}
