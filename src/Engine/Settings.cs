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

    /// <summary>Says where the player's settings lie, so it is none of them.</summary>
    public const string DataFolderVariable = VariablePrefix + "DATA_FOLDER";

    private const string VariablePrefix = "QUORVANTA_";

    private readonly Dictionary<string, string> _values = [];

    /// <summary>As somebody wrote them.</summary>
    private readonly Dictionary<string, string> _names = [];

    /// <summary>The empty text when nothing is set.</summary>
    public string Get(string name) => _values.GetValueOrDefault(Normalize(name), "");

    public bool GetBool(string name, bool defaultValue = false) => bool.TryParse(Get(name), out bool value) ? value : defaultValue;

    public int GetInt(string name, int defaultValue = 0) => int.TryParse(Get(name), out int value) ? value : defaultValue;

    public string GetRegion(string name, string defaultValue = "") => IsRegion(Get(name)) ? Get(name).Trim() : defaultValue;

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
            if (variable is { Key: string name, Value: string value } && name.StartsWith(VariablePrefix, StringComparison.Ordinal)
                && name != DataFolderVariable)
                Set(name[VariablePrefix.Length..], value, writtenAs: name);
        }

        return this;
    }

    public Settings With(string name, string value)
    {
        Set(name, value, writtenAs: name);
        return this;
    }

    /// <summary>
    /// What cannot be meant as it stands: names that the shipped settings lack, and values that are no switch, address or region where one
    /// is wanted. The values are not told, for they may be secrets.
    /// </summary>
    public IEnumerable<string> FindSlips(Settings shipped)
    {
        foreach ((string key, string value) in _values)
        {
            if (shipped._values.GetValueOrDefault(key) is not { } usual)
                yield return $"[Settings] {_names[key]} is unknown.";
            else if (value.Length > 0 && IsSwitch(key, usual) && !bool.TryParse(value, out _))
                yield return $"[Settings] {_names[key]} is neither true nor false.";
            else if (value.Length > 0 && IsAddress(key, usual) && !IsWebAddress(value))
                yield return $"[Settings] {_names[key]} is no address: it begins with neither https:// nor http://.";
            else if (value.Length > 0 && key.EndsWith("REGION", StringComparison.Ordinal) && !IsRegion(value))
                yield return $"[Settings] {_names[key]} is no region: that is two letters, such as DE.";
        }
    }

    // Some ship empty, so their names have to tell.
    private static bool IsSwitch(string key, string usual) =>
        bool.TryParse(usual, out _) || key.EndsWith("ALLOWED", StringComparison.Ordinal);

    private static bool IsAddress(string key, string usual) =>
        IsWebAddress(usual) || key.EndsWith("URL", StringComparison.Ordinal) || key.EndsWith("WEBAPI", StringComparison.Ordinal);

    private static bool IsWebAddress(string text) =>
        Uri.TryCreate(text, UriKind.Absolute, out Uri? address) && address.Scheme is "https" or "http";

    private static bool IsRegion(string text) => text.Trim() is { Length: 2 } code && code.All(char.IsAsciiLetter);

    private static string Normalize(string name) => string.Concat(name.Where(char.IsLetterOrDigit)).ToUpperInvariant();

    private void Add(string name, JsonElement element)
    {
        if (element.ValueKind != JsonValueKind.Object)
        {
            With(name, element.ToString());
            return;
        }

        foreach (JsonProperty member in element.EnumerateObject())
            Add(name.Length > 0 ? $"{name}.{member.Name}" : member.Name, member.Value);
    }

    private void Set(string name, string value, string writtenAs)
    {
        string key = Normalize(name);
        (_values[key], _names[key]) = (value, writtenAs);
    }
}
