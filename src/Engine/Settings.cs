using System.Collections;
using System.Text.Json;

namespace Quorvanta.Engine;

/// <summary>
/// Addresses, keys and switches of a deployment. A setting is named by its path in the JSON file, "Backend.ApiKey";
/// case and separators do not count, so its environment variable is QUORVANTA_BACKEND_API_KEY.
/// </summary>
public sealed class Settings
{
    public const string FileName = "settings.json";

    private const string VariablePrefix = "QUORVANTA_";

    private readonly Dictionary<string, string> _values = [];

    /// <summary>The empty text when nothing is set.</summary>
    public string Get(string name) => _values.GetValueOrDefault(Normalize(name), "");

    public bool GetBool(string name, bool defaultValue = false) => bool.TryParse(Get(name), out bool value) ? value : defaultValue;

    public int GetInt(string name, int defaultValue = 0) => int.TryParse(Get(name), out int value) ? value : defaultValue;

    /// <summary>Lays a file over what is set so far. A missing file changes nothing; an unreadable one is reported and skipped.</summary>
    public Settings WithFile(string path, Action<string> logError)
    {
        try
        {
            if (File.Exists(path))
            {
                var lenient = new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
                using var document = JsonDocument.Parse(File.ReadAllText(path), lenient);
                Add("", document.RootElement);
            }
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or IOException or UnauthorizedAccessException)
        {
            logError($"[Settings] {path} was skipped: {e.Message}");
        }

        return this;
    }

    public Settings WithVariables(IDictionary environment)
    {
        foreach (DictionaryEntry variable in environment)
        {
            if (variable is { Key: string name, Value: string value } && name.StartsWith(VariablePrefix, StringComparison.Ordinal))
                With(name[VariablePrefix.Length..], value);
        }

        return this;
    }

    public Settings With(string name, string value)
    {
        _values[Normalize(name)] = value;
        return this;
    }

    private static string Normalize(string name) => string.Concat(name.Where(char.IsLetterOrDigit)).ToUpperInvariant();

    private void Add(string name, JsonElement element)
    {
        if (element.ValueKind != JsonValueKind.Object)
        {
            With(name, element.ToString());
            return;
        }

        foreach (JsonProperty member in element.EnumerateObject())
            Add(name + member.Name, member.Value);
    }
}
