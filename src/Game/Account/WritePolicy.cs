namespace Quorvanta.Game.Account;

/// <summary>
/// Keeps an account read-only until it is known that this installation may write to it. The accepted Google account may be written
/// once it has been compared; any other only after the service has said, in this run, that no Google identity leads to it.
/// </summary>
public sealed class WritePolicy(AccountSession session)
{
    private (string Id, ServerGoogleLinkState State) _link = ("", ServerGoogleLinkState.Unknown);
    private bool _isPlayerAsked;

    public enum ServerGoogleLinkState { Unknown, NotLinked, Linked }

    /// <summary>The accepted Google account has yet to be compared, or the player to agree to what that has found.</summary>
    public bool IsReconciliationPending
    {
        get;
        set => (field, _isPlayerAsked) = (value, false);
    }

    /// <summary>False while the comparison waits for the player's answer: another would ask a second time.</summary>
    public bool MustCompare => IsReconciliationPending && session.IsOnGoogleAccount && !_isPlayerAsked;

    /// <summary>The service has not said yet what decides on this account, so it is worth asking again.</summary>
    public bool LacksAnswer =>
        MustCompare || (!session.IsOnGoogleAccount && KnownState == ServerGoogleLinkState.Unknown) || IsProgressElsewhere;

    /// <summary>The device account is active, but could not be read yet, so that the player still sees an earlier account's progress.</summary>
    public bool IsProgressElsewhere => !AccountSession.IsGoogleLinked && !session.IsActive(Prefs.ProgressOwner);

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

    /// <summary>Says in the log what was refused.</summary>
    public bool Allows(string write)
    {
        if (IsBlocked)
            MyDebug.LogWarning($"[GoogleOIDC] {write} blocked by the account write policy.");
        return !IsBlocked;
    }

    public void WaitForPlayer() => _isPlayerAsked = true;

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
        AccountAnswer answer = await session.CallAsync("GetAccountInfo");
        var info = answer.Data.Member("AccountInfo");
        if (answer.IsStale)
        {
            MyDebug.Info($"[GoogleOIDC] Ignoring a stale Google-link policy response for {id}.");
        }
        else if (answer.Error is { } error)
        {
            MyDebug.LogWarning($"[GoogleOIDC] Could not verify server-side Google keys. code={error.Name}. "
                + "Client writes remain blocked until it is asked again.");
        }
        else if (!AccountSession.AreSame(info.Text("PlayFabId"), id))
        {
            MyDebug.LogWarning(
                "[GoogleOIDC] PlayFab returned incomplete account-link data. Client writes remain blocked until it is asked again.");
        }
        else
        {
            bool hasGoogleKey = info.List("OpenIdInfo").Any(key => key.Text("ConnectionId") == AccountClient.GoogleConnection);
            SetLinkState(id, hasGoogleKey ? ServerGoogleLinkState.Linked : ServerGoogleLinkState.NotLinked);
            MyDebug.Info("[GoogleOIDC] Server-side Google-link policy resolved. "
                + $"account={id}, hasGoogleKey={hasGoogleKey}, localGoogleLogin={session.IsOnGoogleAccount}.");
        }
    }
}
