namespace Quorvanta.Game.Account;

/// <summary>The account service is the only party that tells the time.</summary>
public static class ServerTime
{
    extension(TimeController)
    {
        public static void ReadAndSaveCurrentTimeFromInternet() =>
            PlayFabController.GetPlayFabTime(onTime: _ => TimeController.IsNetTime = true, onError: _ => TimeController.IsNetTime = false);
    }
}
