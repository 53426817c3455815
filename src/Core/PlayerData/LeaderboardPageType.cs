/*
 * Names the leaderboard pages; None, the default value, selects no page.
 */
namespace Quorvanta.Core.PlayerData;

public enum LeaderboardPageType
{
    None,
    TopPlayers,
    WeekTopPlayers,
    DailyChallenge,
}
