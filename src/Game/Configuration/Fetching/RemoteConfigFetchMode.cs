/*
 * Chooses whether fetched remote configuration applies now or at the next launch.
 */
namespace Quorvanta.Game.Configuration;

internal enum RemoteConfigFetchMode
{
    ApplyImmediately,
    StageForNextLaunch,
}
