namespace Quorvanta.Shell;

/// <summary>What the view "LoadLevel" is told before it offers to restore the player's progress.</summary>
public interface ILoadLevelPanel
{
    void SetServerStat(LevelToRetrieveModel levelToRetrieve);
}
