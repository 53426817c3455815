using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Levels;

/// <summary>Maps a pack's level object onto a <see cref="GameLevel"/>.</summary>
public static partial class LevelReader
{
    /// <summary>The set of answers that is played when a level offers several.</summary>
    public const string NormalDifficultyKey = nameof(Difficulty.Normal);

    private const string AnswerSetsMember = "MainWords";

    public static Difficulty GetDifficulty(int score) => score switch
    {
        < 200 => Difficulty.Normal,
        < 700 => Difficulty.Hard,
        _ => Difficulty.VeryHard,
    };

    /// <exception cref="JsonException">The object is not a level.</exception>
    public static GameLevel Read(JsonElement levelObject, string difficultyKey = NormalDifficultyKey)
    {
        GameLevel level = levelObject.Deserialize(LevelJsonContext.Default.GameLevel) ?? throw new JsonException("The level is null.");
        if (levelObject.TryGetProperty(nameof(GameLevel.Difficulty), out _))
            level.DifficultyType = GetDifficulty(level.Difficulty);

        if (levelObject.TryGetProperty(AnswerSetsMember, out JsonElement sets))
        {
            string[] keys = GetDifficultyKeys(levelObject);
            string key = ((string[])[difficultyKey, NormalDifficultyKey, .. keys]).FirstOrDefault(keys.Contains)
                ?? throw new JsonException("No valid difficulty found for the level.");
            level.AnswerWords = sets.GetProperty(key).Deserialize(LevelJsonContext.Default.StringArray);
        }

        return level;
    }

    /// <summary>The names of the level's sets of answers; none when it has only the one.</summary>
    public static string[] GetDifficultyKeys(JsonElement levelObject) =>
        levelObject.ValueKind == JsonValueKind.Object
        && levelObject.TryGetProperty(AnswerSetsMember, out JsonElement sets)
        && sets.ValueKind == JsonValueKind.Object
            ? [.. sets.EnumerateObject().Select(set => set.Name)]
            : [];

    [JsonSourceGenerationOptions(NumberHandling = JsonNumberHandling.AllowReadingFromString)]
    [JsonSerializable(typeof(GameLevel))]
    private sealed partial class LevelJsonContext : JsonSerializerContext;
}
