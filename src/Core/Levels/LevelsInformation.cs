using System.Text.Json;

namespace Quorvanta.Core.Levels;

/// <summary>A pack list: which packs there are, and in which version.</summary>
public sealed class LevelsInformation
{
    private const string EntriesMember = "Informations";

    private readonly OrderedDictionary<string, Entry> _entries = [];

    /// <summary>A later entry replaces an earlier one with its label, and takes its place in the order.</summary>
    private LevelsInformation(IEnumerable<Entry> entries)
    {
        foreach (Entry entry in entries)
            _entries[entry.Label] = entry;
    }

    public static LevelsInformation Empty { get; } = new([]);

    public IReadOnlyList<Entry> Entries => _entries.Values;

    /// <summary>Skips entries without a label or a whole-number version. Gives none when no entry is left.</summary>
    public static LevelsInformation? TryParse(string? json)
    {
        if (string.IsNullOrEmpty(json))
            return null;

        try
        {
            JsonElement root = JsonElement.Parse(json.TrimStart('\uFEFF'));
            if (Member(root, EntriesMember) is not { ValueKind: JsonValueKind.Array } entries)
                return null;

            var information = new LevelsInformation(entries.EnumerateArray().Select(ReadEntry).OfType<Entry>());
            return information.Entries.Count > 0 ? information : null;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            MyDebug.Verbose($"Failed to parse LevelsInformation; a fallback will be used. {e.Message}");
            return null;
        }
    }

    public Entry? Find(string label) => _entries.GetValueOrDefault(label);

    /// <summary>This list with those entries of the built-in one that are newer or missing here, whose labels are named too.</summary>
    public LevelsInformation MergeNewer(LevelsInformation builtIn, out HashSet<string> builtInLabels)
    {
        Entry[] newer = [.. builtIn.Entries.Where(entry => Find(entry.Label) is not { } own || entry.Version > own.Version)];
        builtInLabels = [.. newer.Select(entry => entry.Label)];
        return new LevelsInformation([.. Entries, .. newer]);
    }

    public string ToJson() => $$"""{"{{EntriesMember}}":[{{string.Join(',', Entries.Select(entry => entry.Data.GetRawText()))}}]}""";

    // "Lable" is how the servers spell it.
    private static Entry? ReadEntry(JsonElement data) =>
        Member(data, "Lable")?.ToString() is { Length: > 0 } label && int.TryParse(Member(data, "Version")?.ToString(), out int version)
            ? new Entry(label, version, data)
            : null;

    private static JsonElement? Member(JsonElement owner, string name) =>
        owner.ValueKind == JsonValueKind.Object && owner.TryGetProperty(name, out JsonElement member) ? member : null;

    /// <param name="Data">The entry as it came, so that members we do not know survive a rewrite.</param>
    public sealed record Entry(string Label, int Version, JsonElement Data)
    {
        /// <summary>The number of levels in the pack, or 0 when the list does not say.</summary>
        public int ReadCount()
        {
            if ((Member(Data, "TotalCount") ?? Member(Data, "Count") ?? Member(Data, "LevelsCount")) is not { } text)
                return 0;

            // The raw text: a broken escape, such as half a surrogate pair, cannot be made a string.
            if (!int.TryParse(text.GetRawText().Trim('"'), out int count))
                MyDebug.LogError($"Failed to read levels count from LevelsInformation: {text.GetRawText()}");
            return count;
        }
    }
}
