/*
 * None is the zero value, so a field never set reads as None.
 */
namespace Quorvanta.Game.PlayerData;

public enum LeaderboardPageType
{
    None,
    TopPlayers,
    WeekTopPlayers,
    DailyChallenge,
}
