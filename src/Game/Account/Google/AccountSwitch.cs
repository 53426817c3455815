using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Quorvanta.Game.Economy;
using static Quorvanta.Game.Account.WritePolicy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Changes which account the installation belongs to. An account, its progress and the key for later starts are stored in one frame,
/// so that a kill cannot leave one account's progress under another's name.
/// </summary>
internal sealed class AccountSwitch(
    AccountSession session, WritePolicy policy, CoinLedger coins, ProgressRestore restore, Reconciliation reconciliation, PlayerProfile profile,
    InviteCodes inviteCodes, AccountPrompts prompts)
{
    public event Action<bool>? LinkStateChanged;

    /// <summary>Makes the active account the accepted Google account. Null when that worked.</summary>
    public async Task<PlayFabError?> AcceptCurrentAsync(string id)
    {
        (string silentId, PlayFabError? error) = await EnsureSilentIdAsync(id, session.WriteAsync);
        if (error is null)
        {
            MarkLinked(id, silentId);
            Guard.RunEach(LinkStateChanged, true);
            await App.Current.Store.TryCommitAsync();

            // What was won while the account was read-only, here or on another computer, has not been compared yet.
            policy.IsReconciliationPending = true;
            await reconciliation.RunAsync();
        }

        return error;
    }

    public async Task<bool> AcceptAsync(PendingGoogleRecovery recovery)
    {
        (string id, bool wasPending) = (recovery.RemotePlayFabId, policy.IsReconciliationPending);
        List<CoinReceipt> bought = coins.GrantedMeanwhile = [];
        policy.IsReconciliationPending = true;
        string? silentId = await LogIntoAsync(recovery);
        coins.GrantedMeanwhile = null;
        if (silentId is null)
        {
            await RestoreLoginAsync(recovery.LocalPlayFabId);
            policy.IsReconciliationPending = wasPending;
            return false;
        }

        // A purchase that was answered after the player's yes is for the account that was chosen.
        int coinsBought = bought.Sum(receipt => receipt.Coins);
        CurrencyController.SetBalance(CurrencyController.GetBalance() - coinsBought);
        coins.Book();
        MarkLinked(id, silentId);
        policy.IsReconciliationPending = false;
        restore.Show(id, recovery.Progress, bringsAlong: false);
        Prefs.RequiresProgressRecoveryConsent = false;
        coins.BringAlong(coinsBought, bought);
        Guard.RunEach(LinkStateChanged, true);
        await App.Current.Store.TryCommitAsync();
        reconciliation.CatchUpAsync(id, recovery.Progress).Forget();

        MoveInAsync(
            "[GoogleOIDC] Google account is active, but its profile could not be refreshed.",
            "[GoogleOIDC] Google account is active, but its short invite code could not be refreshed.").Forget();
        MyDebug.Info("[GoogleOIDC] Google link finalized; future startup will use the local silent identity.");
        return true;
    }

    /// <summary>Always succeeds. If the previous account cannot be logged into again, the game stays logged out and read-only.</summary>
    public async Task<bool> RejectAsync(PendingGoogleRecovery recovery)
    {
        if ((session.HoldsActiveAccount && session.IsActive(recovery.LocalPlayFabId))
            || await RestoreLoginAsync(recovery.LocalPlayFabId) is not { } error)
            return true;

        MyDebug.LogWarning($"[GoogleOIDC] Could not restore the previous PlayFab session after rejecting recovery. code={error.Name}, "
            + $"report={error.Report}. The pending Google recovery will be canceled and server writes will remain blocked.");
        session.UniqueId = "";
        (Prefs.IsGoogleOidcLinked, Prefs.IsLinkedToCloud, Prefs.BlockBaseAccountProgressWrites) = (false, false, true);
        ClearRestore();
        Guard.RunEach(LinkStateChanged, false);
        MyDebug.Info("[AccountRecovery] Recovery rejected. No provider was activated; "
            + "the PlayFab session is closed until the next explicit sign-in.");
        return true;
    }

    public async Task<GoogleCloudLinkFailureReason> ReturnToDeviceAccountAsync()
    {
        MyDebug.Info("[GoogleOIDC] Google credential state cleared; restoring the legacy username/password account.");
        AccountAnswer login = await session.Client.LogInAsDeviceAsync();
        if (login.Error is { } error)
        {
            MyDebug.LogWarning("[GoogleOIDC] Could not restore the platform base PlayFab account during sign-out. "
                + $"code={error.Name}, reason={error.Reason}. The Google session remains active.");
            return error.Reason;
        }

        // Where the device account itself has the Google key, it is read-only from now on.
        string id = login.PlayFabId;
        bool isOtherAccount = Activate(id);
        policy.SetLinkState(
            id, AccountSession.AreSame(id, Prefs.GoogleOidcPlayFabId) ? ServerGoogleLinkState.Linked : ServerGoogleLinkState.Unknown);
        policy.IsReconciliationPending = false;
        (Prefs.DevicePlayFabId, Prefs.HasLegacyPlayFabIdentity) = (id, true);
        Prefs.IsGoogleOidcLinked = Prefs.IsLinkedToCloud = Prefs.BlockBaseAccountProgressWrites = false;
        await App.Current.Store.TryCommitAsync();
        await policy.ResolveLinkStateAsync();
        await restore.ComeToDeviceAccountAsync(isExpected: true);

        Guard.RunEach(LinkStateChanged, false);
        MyDebug.Info($"[GoogleOIDC] Platform base PlayFab session restored. baseAccount={id}, accountChanged={isOtherAccount}.");
        MoveInAsync(
            "[GoogleOIDC] Base account restored, but its profile could not be refreshed.",
            "[GoogleOIDC] Base account restored, but its invite code could not be refreshed.").Forget();
        return GoogleCloudLinkFailureReason.None;
    }

    /// <summary>
    /// Logs into the recovery's account and returns its silent id. After a failure (null) the client may be in any account.
    /// </summary>
    private async Task<string?> LogIntoAsync(PendingGoogleRecovery recovery)
    {
        AccountAnswer login = await session.Client.LogInWithGoogleAsync(recovery.GoogleIdToken);
        recovery.IsRefused = login.Error is { Reason: not GoogleCloudLinkFailureReason.Network };
        if (login.Error is { } error)
            MyDebug.LogWarning($"[GoogleOIDC] Google account activation failed. code={error.Name}.");
        else if (!AccountSession.AreSame(login.PlayFabId, recovery.RemotePlayFabId))
            MyDebug.LogError("[GoogleOIDC] Google account activation returned a different PlayFab account.");
        else if (await EnsureSilentIdAsync(recovery.RemotePlayFabId, session.Client.CallAsync) is (string silentId, null))
            return silentId;
        return null;
    }

    /// <summary>Null when it worked. Otherwise the client has no login any more, rather than somebody else's.</summary>
    private async Task<PlayFabError?> RestoreLoginAsync(string id)
    {
        AccountAnswer login = string.IsNullOrWhiteSpace(id)
            ? AccountAnswer.Failed(PlayFabErrorCode.AccountNotFound, "No local PlayFab account is available.")
            : await AccountSession.LogInAgainAsync(session.Client, id);
        if (AccountSession.AreSame(login.PlayFabId, id))
        {
            session.Activate(id);
            AnalyticsBootstrap.SetUserId(id);
            MyDebug.Info("[GoogleOIDC] Previous local PlayFab session restored.");
            return null;
        }

        session.Client.ForgetLogin();
        if (login.Error is null)
            MyDebug.LogError("[GoogleOIDC] Local session restore returned a different PlayFab account.");
        return login.Error ?? new PlayFabError(PlayFabErrorCode.InvalidParams, "Local PlayFab ID mismatch.");
    }

    /// <summary>
    /// A random id that is linked to the account, so that later starts need no browser. The stored one, if it still works.
    /// </summary>
    private async Task<(string SilentId, PlayFabError? Error)> EnsureSilentIdAsync(
        string id, Func<string, JsonObject, Task<AccountAnswer>> call)
    {
        if (AccountSession.HasSilentIdFor(id) && session.IsLoggedIn)
        {
            AccountAnswer check = await new AccountClient().LogInSilentlyAsync();
            if (AccountSession.AreSame(check.PlayFabId, id))
                return (Prefs.GoogleOidcSilentLoginId, null);
            if (check.Error is { Code: not PlayFabErrorCode.AccountNotFound } error)
            {
                MyDebug.LogWarning($"[GoogleOIDC] Silent identity verification failed. code={error.Name}.");
                return ("", error);
            }

            if (check.Error is null)
                MyDebug.LogWarning("[GoogleOIDC] Stored silent identity points to another account; replacing it safely.");
            else
                MyDebug.Info("[GoogleOIDC] Stored silent identity is no longer linked; creating a replacement.");
        }

        string silentId = RandomNumberGenerator.GetHexString(32, lowercase: true);
        AccountAnswer link = await LinkAsync();
        if (link.Error?.Reason == GoogleCloudLinkFailureReason.Network)
            link = await LinkAsync();
        if (link.Error is null)
            MyDebug.Info("[GoogleOIDC] Installation-local silent identity linked successfully.");
        else
            MyDebug.LogWarning($"[GoogleOIDC] Could not link the silent local identity. code={link.Error.Name}.");
        session.Report(link);
        return (silentId, link.Error);

        Task<AccountAnswer> LinkAsync() => call("LinkCustomID", new() { ["CustomId"] = silentId, ["ForceLink"] = false });
    }

    private void MarkLinked(string id, string silentId)
    {
        bool isOtherAccount = Activate(id);
        (Prefs.GoogleOidcPlayFabId, Prefs.GoogleOidcSilentLoginId) = (id, silentId);
        (Prefs.IsGoogleOidcLinked, Prefs.IsLinkedToCloud, Prefs.BlockBaseAccountProgressWrites) = (true, true, false);
        Prefs.IsGoogleLinkUnfinished = false;
        policy.SetLinkState(id, ServerGoogleLinkState.Linked);
        MyDebug.Info($"[GoogleOIDC] Local account state marked as OIDC-linked. accountChanged={isOtherAccount}.");
    }

    /// <summary>Makes the account the active one. True when another account was active before, or this one stood in for another.</summary>
    private bool Activate(string id)
    {
        bool isOtherAccount = session.IsStandIn || !session.IsActive(id);
        session.Activate(id);
        if (isOtherAccount)
        {
            ClearRestore();
            PlayerProfile.ClearStored();
        }

        return isOtherAccount;
    }

    private void ClearRestore()
    {
        prompts.ClearRestore();
        MyDebug.Info("[GoogleOIDC] Pending level recovery from the previous PlayFab account was cleared.");
    }

    /// <summary>No player waits for this: what it lacks is asked for again on the next screen.</summary>
    private async Task MoveInAsync(string withoutProfile, string withoutInviteCode)
    {
        AnalyticsBootstrap.SetUserId(session.ActiveId);
        profile.RegisterForPush();
        await profile.SettleAsync();
        if (Prefs.IsProfileUnsettled)
            MyDebug.LogWarning(withoutProfile);
        if (!await inviteCodes.EnsureAsync())
            MyDebug.LogWarning(withoutInviteCode);
    }
}
