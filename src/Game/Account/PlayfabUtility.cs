namespace Quorvanta.Game.Account;

/// <summary>The found extra words and their copy in the account.</summary>
public static class PlayfabUtility
{
    /// <summary>Adds the current language's words to the account's.</summary>
    public static void SetUserExtraFromLocal() => PlayFabController.Account.ExtraWords.UploadAsync().Forget();

    /// <summary>Adds the account's words of every language to those found here.</summary>
    public static void SetUserExtraFromPlayFab() => PlayFabController.Account.ExtraWords.DownloadAsync().Forget();
}
