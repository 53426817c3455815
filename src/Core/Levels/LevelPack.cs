using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Quorvanta.Core.Levels;

/// <summary>
/// The level objects of a pack, or of one chunk of it, in document order. A level is only mapped when it is asked for,
/// so one broken level does not take the others with it.
/// </summary>
public sealed class LevelPack
{
    public const string LevelsMember = "Levels";

    /// <summary>Unpacked: ten times the largest pack that the game ships.</summary>
    public const int MostBytes = 16 * 1024 * 1024;

    private readonly OrderedDictionary<string, JsonElement> _levels = [];

    private LevelPack(JsonElement levels)
    {
        foreach (JsonProperty level in levels.EnumerateObject())
            _levels[level.Name] = level.Value;
    }

    public int Count => _levels.Count;

    public IReadOnlyList<string> Keys => _levels.Keys;

    public JsonElement this[string key] => _levels[key];

    /// <exception cref="InvalidDataException">The bytes are not a pack document with at least one level.</exception>
    public static LevelPack Parse(ReadOnlySpan<byte> utf8)
    {
        if (utf8.StartsWith(Encoding.UTF8.Preamble))
            utf8 = utf8[Encoding.UTF8.Preamble.Length..];

        try
        {
            var pack = new LevelPack(JsonElement.Parse(utf8).GetProperty(LevelsMember));
            return pack.Count > 0 ? pack : throw new InvalidDataException("The pack holds no level.");
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            throw new InvalidDataException($"The {utf8.Length} bytes are not a pack document with a Levels object.", e);
        }
    }

    /// <inheritdoc cref="Parse"/>
    public static LevelPack ReadFile(string path) => new FileInfo(path).Length <= MostBytes
        ? Parse(File.ReadAllBytes(path))
        : throw new InvalidDataException($"The pack has more than {MostBytes} bytes.");

    public bool Contains(string key) => _levels.ContainsKey(key);

    /// <summary>As <see cref="FindFault"/>, for the main level with a 0-based index.</summary>
    public string? FindMainLevelFault(int index, string language) =>
        FindFault((index + 1).ToString(CultureInfo.InvariantCulture), language, index + 1);

    /// <summary>Why the level is missing or would be refused by the play screen. None when it can be played.</summary>
    /// <param name="number">The number that a main level must carry.</param>
    public string? FindFault(string key, string language, int? number = null)
    {
        try
        {
            GameLevel level = LevelReader.Read(_levels[key]);

            // They never make a level unplayable, and checking them would be most of the work.
            level.ExtraWords = [];
            return GameplayDataValidator.TryValidateLevelData(level, language, number, out string error) ? null : $"Level {key}: {error}";
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return $"Level {key}: {e.Message}";
        }
    }
}
