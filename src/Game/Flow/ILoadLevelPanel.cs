using Quorvanta.Game.PlayerData;

namespace Quorvanta.Game.Flow;

/// <summary>What the view "LoadLevel" is told before it offers to restore the player's progress.</summary>
public interface ILoadLevelPanel
{
    void SetServerStat(LevelToRetrieveModel levelToRetrieve);
}
