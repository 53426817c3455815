using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Utilities;

/// <summary>JSON as the game stores and receives it, the same on every device. Malformed text throws <see cref="JsonException"/>.</summary>
public static class InvariantJson
{
    private const string NeedsWholeTypes = "It finds the members of T by reflection, and a published game lacks those that no code names.";

    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        Converters = { new InvariantDateTimeConverter(), new PointedDoubleConverter() },
    };

    public static JsonNode? Parse(string text) => JsonNode.Parse(text);

    [RequiresUnreferencedCode(NeedsWholeTypes)]
    public static T? Parse<T>(string text) => JsonSerializer.Deserialize<T>(text, Options);

    [RequiresUnreferencedCode(NeedsWholeTypes)]
    public static string Serialize<T>(T value) => JsonSerializer.Serialize(value, Options);

    /// <summary>A single value as text: 1.5, a string without its quotes, "True" or "False".</summary>
    public static string ToText(JsonNode? node) => node?.GetValueKind() switch
    {
        JsonValueKind.True => bool.TrueString,
        JsonValueKind.False => bool.FalseString,
        _ => node?.ToString() ?? "",
    };
}
