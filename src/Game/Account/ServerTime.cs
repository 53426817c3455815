/*
 * Asks the account service for the time once a login stands, and hands the caller either that time
 * in UTC or an error code, through one of two callbacks.
 */
using System.Globalization;

namespace Quorvanta.Game.Account;

/// <summary>The account service is the only party that tells the time.</summary>
public static class ServerTime
{
    extension(TimeController)
    {
        public static void ReadAndSaveCurrentTimeFromInternet() =>
            PlayFabController.GetPlayFabTime(onTime: _ => TimeController.IsNetTime = true, onError: _ => TimeController.IsNetTime = false);
    }

    internal static async Task ReadAsync(
        AccountSession session, AccountLogin login, Action<DateTime>? onTime, Action<PlayFabErrorCode>? onError)
    {
        if (!await login.EnsureAsync())
        {
            onError?.Invoke(PlayFabErrorCode.Unknown);
            session.RaiseError(PlayFabErrorCode.UnkownError);
            return;
        }

        AccountAnswer answer = await session.CallAsync("GetTime");
        // A time without an offset is read as UTC. An answer that cannot be parsed counts as a
        // failure, with Unknown where it names no error.
        if (DateTimeOffset.TryParse(answer.Data.Text("Time"), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var time))
            onTime?.Invoke(time.UtcDateTime);
        else
            onError?.Invoke(answer.Error?.Code ?? PlayFabErrorCode.Unknown);
        session.Report(answer);
    }
}
