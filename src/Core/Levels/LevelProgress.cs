using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Levels;

/// <summary>The letters revealed so far in the newest level, so that a half-solved level is found as it was left.</summary>
public sealed partial class LevelProgress
{
    /// <summary>The rows with at least one revealed letter. A damaged save may lack the list or single rows until it is repaired.</summary>
    [JsonPropertyName("lineWordProgresses")]
    public List<LineWordProgress> LineWordProgresses { get; set; } = [];

    /// <summary>The number of the level, counted from 1.</summary>
    [JsonPropertyName("level")]
    public int Level { get; set; }

    /// <exception cref="JsonException">The text is not a saved progress.</exception>
    public static LevelProgress? FromJson(string json) => JsonSerializer.Deserialize(json, Serializer.Default.LevelProgress);

    public string ToJson() => JsonSerializer.Serialize(this, Serializer.Default.LevelProgress);

    [JsonSerializable(typeof(LevelProgress))]
    private sealed partial class Serializer : JsonSerializerContext;
}
