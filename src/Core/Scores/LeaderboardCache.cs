using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Quorvanta.Core.Scores;

/// <summary>The leaderboard's week rule, which the weekly score follows too, and the stored form of a board's last good answer.</summary>
public static partial class LeaderboardCache
{
    private static readonly TimeSpan WeekStartTime = new(hours: 20, minutes: 30, seconds: 0);

    /// <summary>The latest Friday 20:30 UTC (midnight in Tehran) that is not after the given time.</summary>
    public static DateTime GetWeekStartUtc(DateTime utcNow)
    {
        int daysSinceFriday = (utcNow.DayOfWeek - DayOfWeek.Friday + 7) % 7;
        DateTime start = utcNow.Date.AddDays(-daysSinceFriday) + WeekStartTime;
        return utcNow < start ? start.AddDays(-7) : start;
    }

    public static bool IsSamePeriod(LeaderboardPageType pageType, DateTime savedAtUtc, DateTime utcNow) =>
        savedAtUtc <= utcNow && savedAtUtc != DateTime.MinValue && pageType switch
        {
            LeaderboardPageType.TopPlayers => true,
            LeaderboardPageType.WeekTopPlayers => savedAtUtc >= GetWeekStartUtc(utcNow),
            _ => false,
        };

    public static string Encode(LeaderBoardPageModel page, string playerId, LeaderBoardContentModel content, DateTime savedAtUtc) =>
        JsonSerializer.Serialize(new Snapshot(playerId, page.Name, page.Count, savedAtUtc.Ticks, content), SnapshotJson.Default.Snapshot);

    /// <summary>All or nothing: a board of another account, request or week is refused, and so is one with a single unusable row.</summary>
    public static bool TryDecode(
        string json, LeaderBoardPageModel page, string playerId, DateTime utcNow, [NotNullWhen(true)] out LeaderBoardContentModel? content)
    {
        content = playerId.Length > 0 && Parse(json) is { Content: { AllPlayers: not null } board } saved
            && (saved.PlayerId, saved.StatisticName, saved.Count, board.PageType) == (playerId, page.Name, page.Count, page.PageType)
            && saved.SavedAtUtcTicks >= 0 && saved.SavedAtUtcTicks <= DateTime.MaxValue.Ticks
            && IsSamePeriod(board.PageType, new DateTime(saved.SavedAtUtcTicks, DateTimeKind.Utc), utcNow)
            && board.AllPlayers.All(IsValidEntry) && (board.CurrentPlayer is null || IsValidEntry(board.CurrentPlayer))
                ? board with { IsFromCache = true }
                : null;
        return content is not null;
    }

    /// <summary>Builds the reader of the stored form. For any thread.</summary>
    public static void WarmUp() => _ = SnapshotJson.Default.Snapshot;

    private static bool IsValidEntry(CompactPlayerLeaderboardEntry? entry) =>
        entry is { PlayerData: { Name: not null, PlayFabID.Length: > 0, Rank: > 0 } };

    private static Snapshot? Parse(string json)
    {
        try
        {
            return json.Length > 0 ? JsonSerializer.Deserialize(json, SnapshotJson.Default.Snapshot) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private sealed record Snapshot(
        string? PlayerId, string? StatisticName, int Count, long SavedAtUtcTicks, LeaderBoardContentModel? Content);

    [JsonSerializable(typeof(Snapshot))]
    private sealed partial class SnapshotJson : JsonSerializerContext;
}
