using System.Text.Json.Nodes;

namespace Quorvanta.Game.Account;

/// <summary>
/// Keeps an account read-only until it is known that this installation may write to it. The accepted Google account may be written
/// once it has been compared; any other only after the service has said, in this run, that no Google identity leads to it.
/// </summary>
public sealed class WritePolicy(AccountSession session)
{
    private (string Id, ServerGoogleLinkState State) _link = ("", ServerGoogleLinkState.Unknown);

    public enum ServerGoogleLinkState { Unknown, NotLinked, Linked }

    public bool IsReconciliationPending { get; set; }

    /// <summary>Whether a Google identity leads to the active account.</summary>
    public ServerGoogleLinkState KnownState => session.IsActive(_link.Id) ? _link.State : ServerGoogleLinkState.Unknown;

    public bool IsBlocked =>
        IsReconciliationPending
        || (Prefs.BlockBaseAccountProgressWrites && !AccountSession.IsGoogleLinked)
        || (session.IsLoggedIn && !(session.HoldsActiveAccount && IsActiveAccountOurs));

    // A start that cannot reach the accepted Google account ends on the device account. The local progress is still the Google account's
    // then, and must not be written there.
    private bool IsActiveAccountOurs => session.IsActive(Prefs.ProgressOwner)
        && (AccountSession.IsGoogleLinked ? session.IsOnGoogleAccount : KnownState == ServerGoogleLinkState.NotLinked);

    /// <summary>Asks whether a Google identity leads to the account. Unknown if that was not answered.</summary>
    public static async Task<(ServerGoogleLinkState State, AccountAnswer Answer)> ReadLinkAsync(
        Func<string, JsonObject?, Task<AccountAnswer>> call, string id)
    {
        AccountAnswer answer = await call("GetAccountInfo", null);
        var info = answer.Data.Member("AccountInfo");
        if (!AccountSession.AreSame(info.Text("PlayFabId"), id))
            return (ServerGoogleLinkState.Unknown, answer);

        bool hasGoogleKey = info.List("OpenIdInfo").Any(key => key.Text("ConnectionId") == AccountClient.GoogleConnection);
        return (hasGoogleKey ? ServerGoogleLinkState.Linked : ServerGoogleLinkState.NotLinked, answer);
    }

    /// <summary>Says in the log what was refused.</summary>
    public bool Allows(string write)
    {
        if (IsBlocked)
            MyDebug.LogWarning($"[GoogleOIDC] {write} blocked by the account write policy.");
        return !IsBlocked;
    }

    public void SetLinkState(string id, ServerGoogleLinkState state) => _link = (id, state);

    public async Task ResolveLinkStateAsync()
    {
        string id = session.ActiveId;
        if (!session.IsLoggedIn)
            return;
        if (session.IsOnGoogleAccount)
            SetLinkState(id, ServerGoogleLinkState.Linked);
        if (KnownState != ServerGoogleLinkState.Unknown)
            return;

        MyDebug.Info(
            $"[GoogleOIDC] Checking the active PlayFab account for server-side Google keys before enabling client writes. account={id}.");
        (ServerGoogleLinkState state, AccountAnswer answer) = await ReadLinkAsync(session.CallAsync, id);
        if (answer.IsStale)
        {
            MyDebug.Info($"[GoogleOIDC] Ignoring a stale Google-link policy response for {id}.");
        }
        else if (answer.Error is { } error)
        {
            MyDebug.LogWarning($"[GoogleOIDC] Could not verify server-side Google keys. code={error.Code}. "
                + "Client writes remain blocked for this session.");
        }
        else if (state == ServerGoogleLinkState.Unknown)
        {
            MyDebug.LogWarning(
                "[GoogleOIDC] PlayFab returned incomplete account-link data. Client writes remain blocked for this session.");
        }
        else
        {
            SetLinkState(id, state);
            MyDebug.Info("[GoogleOIDC] Server-side Google-link policy resolved. "
                + $"account={id}, hasGoogleKey={state == ServerGoogleLinkState.Linked}, localGoogleLogin={session.IsOnGoogleAccount}.");
        }
    }
}
