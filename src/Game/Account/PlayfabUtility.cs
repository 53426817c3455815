namespace Quorvanta.Game.Account;

public static class PlayfabUtility
{
    /// <summary>Reconciles the found extra words with the account's. Without an account nothing changes.</summary>
    public static void SetUserExtraFromLocal()
    {
    }
}
