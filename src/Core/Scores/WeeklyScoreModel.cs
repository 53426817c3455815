using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Scores;

/// <summary>What one completed level adds to the weekly score.</summary>
public sealed partial class WeeklyScoreModel
{
    public DateTime ClaimDateTime { get; set; }
    public int Score { get; set; }

    /// <summary>0 in entries older than this member.</summary>
    public long WeekStartUtcTicks { get; set; }

    /// <summary>The run that won the points. Null in older entries, which all count under <see cref="Prefs.WeeklyTallyId"/>.</summary>
    public string? Tally { get; set; }

    public static List<WeeklyScoreModel> FromJson(string json) => string.IsNullOrWhiteSpace(json)
        ? []
        : [.. JsonSerializer.Deserialize(json, WeeklyScoresJson.Default.ListWeeklyScoreModel)?.OfType<WeeklyScoreModel>() ?? []];

    public static string ToJson(List<WeeklyScoreModel> entries) =>
        JsonSerializer.Serialize(entries, WeeklyScoresJson.Default.ListWeeklyScoreModel);

    public bool IsForWeek(DateTime utcNow) => LeaderboardCache.GetWeekStartUtc(utcNow).Ticks == GetWeekStartUtcTicks();

    public long GetWeekStartUtcTicks()
    {
        if (WeekStartUtcTicks <= 0)
            WeekStartUtcTicks = ClaimDateTime == default ? 0 : LeaderboardCache.GetWeekStartUtc(ClaimDateTime.ToUniversalTime()).Ticks;
        return WeekStartUtcTicks;
    }

    [JsonSourceGenerationOptions(PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase, Converters = [typeof(InvariantDateTimeConverter)])]
    [JsonSerializable(typeof(List<WeeklyScoreModel>))]
    private sealed partial class WeeklyScoresJson : JsonSerializerContext;
}
