/*
 * Holds the weekly leaderboard's switch, on by default, under a fixed JSON name.
 */
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Configuration;

public sealed record WeeklyLeaderboardConfig
{
    [JsonPropertyName("isWeeklyLeaderboardEnabled")]
    public bool IsWeeklyLeaderboardEnabled { get; set; } = true;
}
