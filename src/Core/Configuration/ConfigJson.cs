using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;

namespace Quorvanta.Core.Configuration;

/// <summary>
/// Maps sections onto their models: members by exact name, unknown ones ignored, absent ones at their defaults.
/// A value of the wrong kind throws.
/// </summary>
internal static class ConfigJson
{
    private static readonly JsonSerializerOptions Options = new()
    {
        TypeInfoResolver = ConfigJsonContext.Default.WithAddedModifier(ReadNullAsAbsent).WithAddedModifier(SkipNullEntries),
        IgnoreReadOnlyProperties = true,
        Converters = { new InvariantDateTimeConverter(), new PointedDoubleConverter() },
    };

    /// <summary>A null among these makes its whole section unusable, so the section's rule has to see it.</summary>
    private static readonly Type[] CheckedEntries =
        [typeof(LanguageModelConfig), typeof(PrizeRange), typeof(ShopItemModel), typeof(SpenderPurchasedCoin)];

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

    public static void WarmUp(Type modelType) => Options.GetTypeInfo(modelType);

    public static string? TextOf(JsonObject document, string key) => document[key] is { } value ? InvariantJson.ToText(value) : null;

    public static object? Read(JsonNode section, Type modelType) => section.Deserialize(Options.GetTypeInfo(modelType));

    public static JsonNode? Write(object? model, Type modelType) => JsonSerializer.SerializeToNode(model, Options.GetTypeInfo(modelType));

    /// <summary>The paths of what the model has no place for, mostly slips of the pen.</summary>
    public static IEnumerable<string> FindUnknownEntries(JsonNode? node, Type modelType)
    {
        JsonTypeInfo type = Options.GetTypeInfo(modelType);
        return (node, type.Kind) switch
        {
            (JsonObject model, JsonTypeInfoKind.Object) => model.SelectMany(member =>
                type.Properties.FirstOrDefault(property => property.Name == member.Key && property.Set is not null) is { } property
                    ? FindUnknownEntries(member.Value, property.PropertyType).Select(path => $"{member.Key}.{path}")
                    : [member.Key]),
            (JsonArray list, JsonTypeInfoKind.Enumerable) =>
                list.SelectMany(entry => FindUnknownEntries(entry, type.ElementType!)).Distinct(),
            _ => [],
        };
    }

    private static void SkipNullEntries(JsonTypeInfo type)
    {
        if (type is not { Kind: JsonTypeInfoKind.Enumerable, ElementType: { IsValueType: false } entry }
            || CheckedEntries.Any(entry.IsAssignableTo))
            return;

        type.OnDeserialized = read =>
        {
            var list = (IList)read;
            for (int i = list.Count - 1; i >= 0; i--)
            {
                if (list[i] is null)
                    list.RemoveAt(i);
            }
        };
    }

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
