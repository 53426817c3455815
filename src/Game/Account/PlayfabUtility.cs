namespace Quorvanta.Game.Account;

public static class PlayfabUtility
{
    /// <summary>Reconciles the found extra words with the account's. Without an account the local ones stay as they are, unsynced.</summary>
    public static void SetUserExtraFromLocal()
    {
    }
}
