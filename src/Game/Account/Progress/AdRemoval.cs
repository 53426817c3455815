using System.Text.Json.Nodes;
using Quorvanta.Game.Economy.Store;

namespace Quorvanta.Game.Account;

/// <summary>
/// The removal of the ads belongs to the account that has bought it, and is no progress: it comes to all the player's computers, whatever
/// becomes of an offer to restore levels.
/// </summary>
internal sealed class AdRemoval(AccountSession session, WritePolicy policy, AccountPrompts prompts)
{
    private const string Key = "AdsRemoved";

    private static long Today => TimeController.GetCurrentTime(DateTimeKind.Local).Date.Ticks;

    public async Task UploadAsync()
    {
        if (!Prefs.IsAdRemovalToBeNoted || !policy.Allows("Ad-removal note"))
            return;
        AccountAnswer answer = await session.WriteAsync("UpdateUserData", new() { ["Data"] = new JsonObject { [Key] = "true" } });
        if (answer.Error is null)
            Prefs.IsAdRemovalToBeNoted = false;
    }

    /// <summary>Asks once a day, as long as there are ads: another computer may have bought it since.</summary>
    public async Task DownloadAsync()
    {
        // What the device account has is no answer while it stands in for the Google account.
        if (Prefs.AreAdsRemoved || Prefs.LastAdRemovalCheck == Today || !session.IsActive(Prefs.ProgressOwner))
            return;
        AccountAnswer answer = await session.CallAsync("GetUserData", new() { ["Keys"] = new JsonArray(Key) });
        if (answer.Data.Member("Data").Member(Key).Text("Value") == "true")
        {
            prompts.Game?.Ads.HandleRemoveAds();
            StoreEventHandler.Instance.Announce(Key);
        }
        else if (answer.Error is null)
        {
            Prefs.LastAdRemovalCheck = Today;
        }
    }
}
