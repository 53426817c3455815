using System.Globalization;
using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>Reads an answer without trusting its shape: what is missing or of another kind is null, or an empty list.</summary>
public static class AnswerReading
{
    extension(JsonNode? node)
    {
        public JsonNode? Member(string key) => (node as JsonObject)?[key];

        /// <summary>Numbers and truth values too, as they were written.</summary>
        public string? Text(string key) => (node.Member(key) as JsonValue)?.ToString();

        public int? Number(string key) => node.Member(key).AsNumber();

        /// <summary>Also reads a number that was sent as a text.</summary>
        public int? AsNumber() =>
            int.TryParse((node as JsonValue)?.ToString(), CultureInfo.InvariantCulture, out int number) ? number : null;

        public IEnumerable<JsonNode?> List(string key) => node.Member(key) as JsonArray ?? [];
    }
}
