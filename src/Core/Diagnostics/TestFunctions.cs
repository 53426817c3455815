namespace Quorvanta.Core.Diagnostics;

public static class TestFunctions
{
    private const int MostShownCharacters = 6;

    /// <summary>Tells developers where to send a test push.</summary>
    public static void LogFcmToken() => GetFcmToken().Forget();

    /// <summary>Whoever has the token can address this device, so outside developer mode only its beginning is logged.</summary>
    /// <returns>Null when the push service has none.</returns>
    public static async Task<string?> GetFcmToken()
    {
        try
        {
            string token = await FirebaseMessagingService.GetTokenAsync();
            string shown = Prefs.IsDeveloper ? token : $"{token[..Math.Min(MostShownCharacters, token.Length / 4)]}…";
            App.Current.Console.Info($"FCM Token: {shown}");
            return token;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            App.Current.Console.Info($"Failed to get FCM Token: {failure.Message}");
            return null;
        }
    }
}
