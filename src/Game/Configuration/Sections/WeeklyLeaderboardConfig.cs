/*
 * Keeps the weekly leaderboard on unless its JSON key, matched by exact name, says otherwise.
 */
using System.Text.Json.Serialization;

namespace Quorvanta.Game.Configuration;

public sealed record WeeklyLeaderboardConfig
{
    [JsonPropertyName("isWeeklyLeaderboardEnabled")]
    public bool IsWeeklyLeaderboardEnabled { get; set; } = true;
}
