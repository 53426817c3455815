using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;

namespace Quorvanta.Services;

/// <summary>A request as an endpoint sees it. Header names are compared without regard to case.</summary>
public sealed record ServiceRequest(HttpMethod Method, Uri Address, IReadOnlyDictionary<string, string> Headers, byte[] Body)
{
    public string Text => Encoding.UTF8.GetString(Body);

    public string? Header(string name) => Headers.GetValueOrDefault(name);

    public string? Query(string name) => HttpUtility.ParseQueryString(Address.Query)[name];

    /// <summary>Null when the body is anything but a sound JSON object.</summary>
    public JsonObject? ReadJsonObject()
    {
        try
        {
            var root = JsonNode.Parse(Body, documentOptions: new JsonDocumentOptions { AllowDuplicateProperties = false }) as JsonObject;

            // Texts are decoded only when they are read, and a broken one throws only then.
            _ = root?.ToJsonString();
            return root;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            return null;
        }
    }
}
