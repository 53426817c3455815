using System.Text.Json;

namespace Quorvanta.Core.Localization;

/// <summary>The files of content/texts, read once.</summary>
internal sealed class TextTables
{
    private readonly Dictionary<LocalizeKey, JsonElement> _entries = [];

    public TextTables()
    {
        // Keys also come from the configuration, so a table's name never becomes a path.
        foreach (string file in Directory.EnumerateFiles(App.Current.Assets.PathOf("texts"), "*.json"))
        {
            string table = Path.GetFileNameWithoutExtension(file);
            foreach (JsonProperty entry in JsonElement.Parse(File.ReadAllBytes(file)).EnumerateObject())
                _entries.Add(new LocalizeKey(table, entry.Name), entry.Value);
        }
    }

    public IEnumerable<LocalizeKey> Keys => _entries.Keys;

    /// <summary>A text that lacks the language is answered in English.</summary>
    public string? Find(LocalizeKey key, Locale locale) => FindOwn(key, locale) ?? FindOwn(key, Locale.English);

    public string? FindOwn(LocalizeKey key, Locale locale)
    {
        if (!_entries.TryGetValue(key, out JsonElement entry))
            return null;
        if (entry.ValueKind == JsonValueKind.Object && !entry.TryGetProperty(locale.Code, out entry))
            return null;
        return entry.GetString() is { Length: > 0 } text ? text : null;
    }
}
