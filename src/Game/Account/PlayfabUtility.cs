namespace Quorvanta.Game.Account;

/// <summary>The found extra words and their copy in the account.</summary>
public static class PlayfabUtility
{
    /// <summary>Adds the current language's words to the account's.</summary>
    public static void SetUserExtraFromLocal() => PlayFabController.Account.ExtraWords.UploadAsync().Forget();

    /// <summary>Replaces the words of every language for which the account has some.</summary>
    public static void SetUserExtraFromPlayFab() => PlayFabController.Account.ExtraWords.DownloadAsync().Forget();
}
