using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>Notes in the account that it has bought the removal of the ads, so that restoring its progress brings that back too.</summary>
internal sealed class AdRemoval(AccountSession session, WritePolicy policy, AccountPrompts prompts)
{
    private const string Key = "AdsRemoved";

    public async Task UploadAsync()
    {
        if (!Prefs.IsAdRemovalToBeNoted || !policy.Allows("Ad-removal note"))
            return;
        AccountAnswer answer = await session.WriteAsync("UpdateUserData", new() { ["Data"] = new JsonObject { [Key] = "true" } });
        if (answer.Error is null)
            Prefs.IsAdRemovalToBeNoted = false;
    }

    /// <summary>False when the account could not be asked.</summary>
    public async Task<bool> DownloadAsync()
    {
        AccountAnswer answer = await session.CallAsync("GetUserData", new() { ["Keys"] = new JsonArray(Key) });
        if (answer.Data.Member("Data").Member(Key).Text("Value") == "true")
            prompts.Game?.Ads.HandleRemoveAds();
        return answer.Error is null;
    }
}
