namespace Quorvanta.Core.Diagnostics;

public static class TestFunctions
{
    private const int MostShownCharacters = 6;

    /// <summary>
    /// Tells developers where to send a test push. Whoever has the token can address this device, so outside developer mode
    /// only its beginning is written.
    /// </summary>
    public static void LogFcmToken()
    {
        string token = Prefs.RemoteMessageToken;
        string shown = Prefs.IsDeveloper ? token : $"{token[..Math.Min(MostShownCharacters, token.Length / 4)]}…";
        App.Current.Console.Info(token.Length > 0 ? $"FCM Token: {shown}" : "Failed to get FCM Token: no push channel has given one.");
    }
}
