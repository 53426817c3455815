namespace Quorvanta.Core.PlayerData;

/// <summary>A service that repairs its own stored data after an update of the game.</summary>
public interface IDataSyncer
{
    void SyncData();
}
