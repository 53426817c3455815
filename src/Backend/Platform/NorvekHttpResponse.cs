/*
 * Holds one answer of a transport, with null headers and a null body replaced by empty ones.
 */
using System.Text;

namespace Quorvanta.Backend.Platform;

public sealed class NorvekHttpResponse(long status, IReadOnlyDictionary<string, string>? headers, byte[]? body)
{
    public long Status { get; } = status;

    public IReadOnlyDictionary<string, string> Headers { get; } =
        headers ?? new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);

    public byte[] Body { get; } = body ?? [];

    public bool IsSuccess => Status is >= 200 and <= 299;
    public string Text => Encoding.UTF8.GetString(Body);

    /// <summary>
    /// Ignores case only if the given dictionary does, as the one from WebRequestTransport does.
    /// </summary>
    public string? Header(string name) => Headers.GetValueOrDefault(name);
}
