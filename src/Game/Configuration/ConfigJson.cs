using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;
using Quorvanta.Game.Utilities;

namespace Quorvanta.Game.Configuration;

/// <summary>
/// Maps sections onto their models: members by exact name, unknown ones ignored, absent ones at their defaults.
/// A value of the wrong kind throws.
/// </summary>
internal static class ConfigJson
{
    private static readonly JsonSerializerOptions Options = new()
    {
        TypeInfoResolver = ConfigJsonContext.Default.WithAddedModifier(ReadNullAsAbsent),
        IgnoreReadOnlyProperties = true,
        Converters = { new InvariantDateTimeConverter(), new PointedDoubleConverter() },
    };

    /// <summary>Null unless the text is a JSON object.</summary>
    public static JsonObject? ParseDocument(string text)
    {
        try
        {
            var document = JsonNode.Parse(text) as JsonObject;

            // Counting unfolds the object, which is where a repeated key throws.
            _ = document?.Count;
            return document;
        }
        catch (Exception e) when (e is JsonException or ArgumentException or InvalidOperationException)
        {
            return null;
        }
    }

    public static string? TextOf(JsonObject document, string key) => document[key] is { } value ? InvariantJson.ToText(value) : null;

    public static object? Read(JsonNode section, Type modelType) => section.Deserialize(Options.GetTypeInfo(modelType));

    public static JsonNode? Write(object? model, Type modelType) => JsonSerializer.SerializeToNode(model, Options.GetTypeInfo(modelType));

    /// <summary>So that a member which is declared never to be null never is.</summary>
    private static void ReadNullAsAbsent(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties)
        {
            if (property is { IsSetNullable: false, PropertyType.IsValueType: false, Set: { } set })
            {
                property.Set = (model, value) =>
                {
                    if (value is not null)
                        set(model, value);
                };
            }
        }
    }
}
