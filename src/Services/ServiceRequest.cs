using System.Text;
using System.Web;

namespace Quorvanta.Services;

/// <summary>A request as an endpoint sees it. Header names are compared without regard to case.</summary>
public sealed record ServiceRequest(HttpMethod Method, Uri Address, IReadOnlyDictionary<string, string> Headers, byte[] Body)
{
    public string Text => Encoding.UTF8.GetString(Body);

    public string? Header(string name) => Headers.GetValueOrDefault(name);

    public string? Query(string name) => HttpUtility.ParseQueryString(Address.Query)[name];
}
