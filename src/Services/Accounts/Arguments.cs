using System.Text.Json.Nodes;

namespace Quorvanta.Services.Accounts;

/// <summary>Reads what a caller sent. What is missing, of the wrong kind or too long refuses the call.</summary>
internal static class Arguments
{
    extension(JsonNode? node)
    {
        public JsonNode? Member(string key) => (node as JsonObject)?[key];

        public string? OptionalText(string key) => node.Member(key).AsText() is { Length: > 0 } text ? text : null;

        public string? AsText() => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

        public string Text(string key, int shortest = 1, int longest = 256) =>
            node.Member(key).AsText() is { } text && text.Length >= shortest && text.Length <= longest ? text : throw Invalid(key);

        /// <summary>A whole number that is not negative.</summary>
        public int Count(string key) =>
            node.Member(key) is JsonValue value && value.TryGetValue(out int count) && count >= 0 ? count : throw Invalid(key);

        /// <summary>A count that may outgrow 32 bits, yet is small enough to be added up.</summary>
        public long Total(string key) =>
            node.Member(key) is JsonValue value && value.TryGetValue(out long total) && total is >= 0 and <= 1L << 40
                ? total
                : throw Invalid(key);

        public JsonArray List(string key) => node.Member(key) is JsonArray { Count: <= 100 } list ? list : throw Invalid(key);

        /// <summary>Null for anything but an object.</summary>
        public JsonObject? Entries(string key, int most) =>
            node.Member(key) is not JsonObject entries ? null : entries.Count <= most ? entries : throw Invalid(key);
    }

    public static RefusedException Invalid(string key) => new(Refusal.InvalidParams, $"{key} is missing or invalid");

    public static JsonArray ToJsonArray(this IEnumerable<JsonNode?> items) => [.. items];
}
