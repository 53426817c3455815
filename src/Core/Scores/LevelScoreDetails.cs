/*
 * Holds the parts of a level's score, which ScoreHandler fills and which are saved as JSON.
 * Property names, in camel case, are the stored names: after a renaming, older text would leave
 * that part at 0.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Scores;

/// <summary>What a level's score is made of.</summary>
public sealed partial record LevelScoreDetails
{
    /// <summary>
    /// Holds negative points: at a penalty of 10, two hints leave -20.
    /// </summary>
    public int HintScoreReduce { get; set; }

    public int WrongWordScoreReduce { get; set; }

    /// <summary>
    /// ScoreHandler puts the level's time here, cut to a whole number.
    /// </summary>
    public int TimePenalty { get; set; }

    public int ExtraWordScore { get; set; }

    public int CorrectWordScore { get; set; }

    public int ComboBonusScore { get; set; }

    public int TimeBonus { get; set; }

    /// <exception cref="JsonException">The text is not saved score details.</exception>
    public static LevelScoreDetails? FromJson(string json) => JsonSerializer.Deserialize(json, ScoreDetailsJson.Default.LevelScoreDetails);

    public string ToJson() => JsonSerializer.Serialize(this, ScoreDetailsJson.Default.LevelScoreDetails);

    [JsonSourceGenerationOptions(PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase)]
    [JsonSerializable(typeof(LevelScoreDetails))]
    private sealed partial class ScoreDetailsJson : JsonSerializerContext;
}
