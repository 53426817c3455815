using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>Redeems the code of the friend who invited the player. It is the friend who gets coins.</summary>
internal sealed class Referrals(
    AccountSession session, WritePolicy policy, AccountLogin login, InviteCodes inviteCodes, Inventory inventory)
{
    public event Action? Redeemed;

    public void RaiseRedeemed() => Redeemed?.Invoke();

    public async Task RedeemAsync(string code, Action? onSuccess, Action<PlayFabErrorCode>? onFailure)
    {
        if (await TryRedeemAsync(code.Trim()) is { } error)
        {
            Guard.Run(() => onFailure?.Invoke(error), failure => MyDebug.LogError($"Referral failure callback failed: {failure}"));
            return;
        }

        Guard.Run(() => onSuccess?.Invoke(), failure => MyDebug.LogError($"Referral success callback failed: {failure}"));
        inventory.Manage(handleCoins: true);
    }

    private static PlayFabErrorCode Logged(PlayFabError error)
    {
        MyDebug.Info($"Referral redemption error: {error.Name} - {error.Message}");
        return error.Code;
    }

    /// <summary>Null when it worked.</summary>
    private async Task<PlayFabErrorCode?> TryRedeemAsync(string code)
    {
        if (code.Length == 0)
            return PlayFabErrorCode.InvalidParams;

        // Before the login, the policy allows nothing.
        if (!await login.EnsureAsync())
            return PlayFabErrorCode.UnkownError;
        if (!policy.Allows("Referral redemption"))
            return PlayFabErrorCode.NotAuthorized;
        if (code == Prefs.Username || code == inviteCodes.Active)
            return PlayFabErrorCode.InvalidBuyerInfo;

        string id = session.ActiveId;
        AccountAnswer named = await session.CallAsync("GetAccountInfo", new() { ["Username"] = code });
        string byUsername = named.Data.Member("AccountInfo").Text("PlayFabId") ?? "";
        (string byInviteCode, AccountAnswer lookup) = await inviteCodes.LookUpAsync(code);
        if (lookup.Error is { } lookupError)
            return Logged(lookupError);
        if (policy.IsBlocked || !session.IsActive(id))
            return PlayFabErrorCode.NotAuthorized;
        if (session.IsActive(byUsername) || session.IsActive(byInviteCode))
            return PlayFabErrorCode.InvalidBuyerInfo;

        // A lookup that never arrived does not make a code wrong.
        if (byUsername.Length == 0 && byInviteCode.Length == 0)
            return named.Error is { Reason: GoogleCloudLinkFailureReason.Network } lost ? Logged(lost) : PlayFabErrorCode.AccountNotFound;

        AccountAnswer answer = await session.ExecuteAsync(
            "RedeemReferral", new() { ["referralCode"] = byUsername, ["referralCodeOnGenericId"] = byInviteCode });
        if (answer.FunctionResult is JsonArray)
            return null;

        // The code may have been redeemed all the same, now or earlier. If so, the inventory has the badge, of which the caller can tell.
        inventory.Manage(handleCoins: false);
        await inventory.LatestRead;
        return answer.Error is { } error ? Logged(error) : PlayFabErrorCode.Unknown;
    }
}
