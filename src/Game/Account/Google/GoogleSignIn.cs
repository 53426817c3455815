/*
 * Runs Google sign-in as a chain: the chooser yields an ID token, a probe asks which account the
 * token leads to, and the answer decides between linking, finalizing and offering a recovery. An
 * offered recovery ends the request and stays in a field until a later call accepts or rejects it,
 * or a sign-out succeeds. Requests that do work share one busy flag, which their entry points test
 * before they start. Linking and finalizing also leave a persistent "unfinished" mark, from which
 * FinishAsync can complete a sign-in that was cut short.
 */
namespace Quorvanta.Game.Account;

/// <summary>
/// Signing in and out with Google, one request at a time. No account is made for an identity and no identity is moved: a new one becomes
/// a second key to the current account, and one that leads to another account is offered as a recovery.
/// </summary>
internal sealed class GoogleSignIn(
    AccountSession session, WritePolicy policy, AccountLogin login, LevelSync levels, AccountSwitch accountSwitch, InviteCodes inviteCodes)
{
    /// <summary>
    /// Set only by ProbeAsync. While it is set, SignInAsync returns it instead of opening the
    /// chooser.
    /// </summary>
    private PendingGoogleRecovery? _recovery;
    /// <summary>
    /// A plain flag without a lock: no await lies between an entry point's test and the assignment
    /// in AloneAsync, so it excludes overlapping requests as long as callers share one thread.
    /// </summary>
    private bool _isBusy;

    /// <summary>Another account was found, and the player has not decided yet.</summary>
    public bool HasRecovery => _recovery is not null;

    /// <summary>
    /// Looked up anew on each use; null when there are no services yet or none of this type, which
    /// callers report as a Google failure.
    /// </summary>
    private static AuthenticateController? Bridge =>
        App.Current.Services?.GetService(typeof(AuthenticateController)) as AuthenticateController;

    public async Task<GoogleCloudLinkResult> SignInAsync()
    {
        MyDebug.Info($"[GoogleOIDC] Settings sign-in requested. loggedIn={session.IsLoggedIn}, "
            + $"oidcLinked={Prefs.IsGoogleOidcLinked}, hasSilentId={Prefs.HasGoogleOidcSilentLoginId}.");
        // The earlier probe's token and snapshot are still held, so asking again needs neither the
        // chooser nor the network.
        if (_recovery is not null)
        {
            MyDebug.Info("[GoogleOIDC] Returning the already discovered recovery account.");
            return GoogleCloudLinkResult.Recovery(_recovery.Outcome);
        }

        if (_isBusy)
            return Failed(GoogleCloudLinkFailureReason.Busy, "Settings sign-in ignored because another request is in progress.");
        if (Bridge is not { } bridge)
            return Failed(GoogleCloudLinkFailureReason.Google, "Settings sign-in stopped: AuthenticateController is unavailable.");

        GoogleCloudLinkResult result = await AloneAsync(() => ChooseAndProbeAsync(bridge));
        MyDebug.Info($"[GoogleOIDC] Settings sign-in flow finished. state={result.State}, failure={result.FailureReason}.");
        return result;
    }

    /// <summary>
    /// Finishes a sign-in of which an answer was lost. Otherwise its new Google key would keep the current account read-only for good.
    /// </summary>
    public async Task FinishAsync()
    {
        // Linked is the proof that the link reached the server although its answer did not. With
        // Unknown or NotLinked nothing is done, and the mark stays for a later call.
        if (Prefs.IsGoogleLinkUnfinished && !_isBusy && !policy.IsProgressElsewhere
            && policy.KnownState == WritePolicy.ServerGoogleLinkState.Linked)
            await AloneAsync(() => FinalizeAsync(session.ActiveId));
    }

    /// <summary>After a switch that failed, the recovery can be decided again, unless the identity's token was refused.</summary>
    public async Task<bool> ResolveRecoveryAsync(bool restore)
    {
        if (_recovery is not { } recovery || _isBusy)
            return false;

        MyDebug.Info(restore
            ? "[AccountRecovery] Player accepted the Google PlayFab recovery."
            : "[AccountRecovery] Player kept the current local progress instead of the Google account.");
        bool isResolved = await AloneAsync(() => login.StandAsideAsync(
            () => restore ? accountSwitch.AcceptAsync(recovery) : accountSwitch.RejectAsync(recovery)));
        // Read after the switch, because the refusal is noted on this same object. Dropping a
        // refused recovery lets the next SignInAsync open the chooser and get a fresh token, where
        // it would otherwise return the useless one.
        if (isResolved || recovery.IsRefused)
            _recovery = null;
        return isResolved;
    }

    public async Task<GoogleCloudLinkFailureReason> SignOutAsync()
    {
        if (_isBusy)
            return GoogleCloudLinkFailureReason.Busy;
        if (Bridge is not { } bridge)
            return Failed(GoogleCloudLinkFailureReason.Google, "Sign-out stopped: AuthenticateController is unavailable.").FailureReason;

        MyDebug.Info($"[GoogleOIDC] Local sign-out started. googleAccount={session.ActiveId}; "
            + "clearing the Google credential state before finishing the local sign-out.");
        // Done before the switch, so the credential state stays cleared even if returning to the
        // device account fails.
        bridge.ClearGoogleCredentialState();
        GoogleCloudLinkFailureReason reason = await AloneAsync(() => login.StandAsideAsync(accountSwitch.ReturnToDeviceAccountAsync));
        if (reason == GoogleCloudLinkFailureReason.None)
            _recovery = null;
        return reason;
    }

    private static GoogleCloudLinkResult Failed(GoogleCloudLinkFailureReason reason, string warning)
    {
        MyDebug.LogWarning("[GoogleOIDC] " + warning);
        return GoogleCloudLinkResult.Failed(reason);
    }

    /// <summary>
    /// Does not test the flag itself: callers must do so first, and must not nest calls, since the
    /// inner one would clear the flag while the outer still runs. The finally block frees it after
    /// an exception too.
    /// </summary>
    private async Task<T> AloneAsync<T>(Func<Task<T>> request)
    {
        _isBusy = true;
        try
        {
            return await request();
        }
        finally
        {
            _isBusy = false;
        }
    }

    private async Task<GoogleCloudLinkResult> ChooseAndProbeAsync(AuthenticateController bridge)
    {
        MyDebug.Info("[GoogleOIDC] Opening the Google account chooser from Settings.");
        (string idToken, GoogleSignInError? error) = await Callbacks.Answer<(string, GoogleSignInError?)>(answer =>
            bridge.AuthenticateWithGoogleIdToken(interactive: true, token => answer((token, null)), failure => answer(("", failure))));
        // The two callbacks are folded into one pair: success brings a token and a null error,
        // failure an empty token and the error.
        if (error is not null)
        {
            return Failed(error.IsCanceled ? GoogleCloudLinkFailureReason.Canceled : GoogleCloudLinkFailureReason.Google,
                $"Google chooser canceled/failed. code={error.Code}, message={error.Message}");
        }

        // The game may have started without a network. Another account's progress must not replace what no account could keep yet.
        await login.EnsureAsync();
        // The login's own result is not looked at; what counts is whether an account id is known,
        // since the probe is compared with it.
        if (session.ActiveId.Length == 0)
            return Failed(GoogleCloudLinkFailureReason.Network, "The progress shown belongs to no account yet.");
        return await ProbeAsync(idToken, session.ActiveId, mayProbeAgain: true);
    }

    private async Task<GoogleCloudLinkResult> ProbeAsync(string idToken, string localId, bool mayProbeAgain)
    {
        MyDebug.Info("[GoogleOIDC] Google credential received; probing PlayFab without account creation.");
        // A client of its own keeps the probe's login apart from the session; the preview below is
        // read through it as well.
        var probe = new AccountClient();
        AccountAnswer found = await probe.LogInWithGoogleAsync(idToken);
        bool isNew = found.Error?.Code == PlayFabErrorCode.AccountNotFound, isSame = AccountSession.AreSame(found.PlayFabId, localId);
        // Both cases would end in FinalizeAsync, which accepts the current account together with
        // the progress shown. An identity of a different account passes, as it only leads to an
        // offer.
        if ((isNew || isSame) && policy.IsProgressElsewhere)
            return Failed(GoogleCloudLinkFailureReason.Network, "The current account was not read yet: another one's progress is shown.");
        // AccountNotFound is an expected answer here, so it has to be handled before the general
        // error check.
        if (isNew)
            return await LinkAsync(idToken, localId, mayProbeAgain);
        if (found.Error is { } error)
            return Failed(error.Reason, $"PlayFab account probe failed. code={error.Name}.");

        MyDebug.Info($"[GoogleOIDC] Google PlayFab account discovered. local={localId}, google={found.PlayFabId}, sameAccount={isSame}. "
            + "Loading a read-only recovery preview.");
        if (isSame && !Prefs.RequiresProgressRecoveryConsent)
        {
            MyDebug.Info("[GoogleOIDC] Google identity is attached to the platform base account. "
                + "No unresolved device recovery exists, so the current account can be finalized.");
            return await FinalizeAsync(localId);
        }

        if (isSame)
        {
            MyDebug.Info("[GoogleOIDC] Google resolves to the current PlayFab account, "
                + "but its legacy server progress was previously declined. Requiring a new recovery decision.");
        }

        (ProgressSnapshot? progress, AccountAnswer read) = await ProgressSnapshot.ReadAsync(found.PlayFabId, probe.CallAsync);
        if (progress is null)
            return Failed(read.Error!.Reason, $"Recovery preview failed. code={read.Error.Name}.");
        // The same account with a declined progress is asked about again only if the server is
        // ahead; otherwise there is nothing to decide.
        if (isSame && !progress.IsAheadOfPlayer)
        {
            levels.SettleUnasked(progress);
            return await FinalizeAsync(localId);
        }

        MyDebug.Info($"[GoogleOIDC] Google recovery preview ready. google={found.PlayFabId}, highestLevel={progress.Levels.Max()}, "
            + $"totalScore={progress.TotalScore}, coins={progress.Coins}.");
        _recovery = new PendingGoogleRecovery(localId, found.PlayFabId, idToken, progress);
        return GoogleCloudLinkResult.Recovery(_recovery.Outcome);
    }

    private async Task<GoogleCloudLinkResult> LinkAsync(string idToken, string localId, bool mayProbeAgain)
    {
        MyDebug.Info(
            "[GoogleOIDC] Google identity has no PlayFab account. Linking it as another login key for the current PlayFab account.");
        // The probe was awaited, so the session may have changed since localId was taken; the key
        // must not go to another account.
        if (!session.IsLoggedIn || !session.IsActive(localId))
            return GoogleCloudLinkResult.Failed(GoogleCloudLinkFailureReason.PlayFab);

        if (policy.KnownState == WritePolicy.ServerGoogleLinkState.Unknown)
            return Failed(GoogleCloudLinkFailureReason.Network, "The service has not said yet whether the account has a Google key.");

        // An account that has a key takes no second one. As unfinished, the refusal would sign the player in with the first.
        Prefs.IsGoogleLinkUnfinished |= policy.KnownState == WritePolicy.ServerGoogleLinkState.NotLinked;
        // Stored before the request, so that the mark survives if the game ends between the
        // server's linking and its answer.
        await App.Current.Store.TryCommitAsync();
        AccountAnswer link = await session.WriteAsync(
            "LinkOpenIdConnect", new() { ["ConnectionId"] = AccountClient.GoogleConnection, ["IdToken"] = idToken, ["ForceLink"] = false });
        bool isUnanswered = link.Error?.Reason == GoogleCloudLinkFailureReason.Network;
        // If the answer was lost but the link was made, the second probe finds the same account
        // and finalizes. If it was not made, the probe finds none and links once more, now with
        // mayProbeAgain false, so a second loss ends as Network. A claimed identity leads to its
        // owner's account, and so to a recovery.
        if (mayProbeAgain && (isUnanswered || link.Error?.Code == PlayFabErrorCode.LinkedIdentifierAlreadyClaimed))
        {
            MyDebug.Info(isUnanswered
                ? "[GoogleOIDC] The answer to the linking was lost; probing the identity again."
                : "[GoogleOIDC] Google identity was claimed during linking; probing it again without ForceLink.");
            return await ProbeAsync(idToken, localId, mayProbeAgain: false);
        }

        if (link.Error is { } error)
        {
            return Failed(error.Reason,
                $"Could not add Google as a login key for the current account. code={error.Name}. No existing link was moved or removed.");
        }

        MyDebug.Info("[GoogleOIDC] Google identity linked to the current PlayFab account without creating or switching accounts. "
            + $"account={localId}.");
        return await FinalizeAsync(localId);
    }

    private async Task<GoogleCloudLinkResult> FinalizeAsync(string id)
    {
        // Marked first: if accepting the account fails below, the mark and the Linked state are
        // what FinishAsync needs to try again.
        Prefs.IsGoogleLinkUnfinished = true;
        policy.SetLinkState(id, WritePolicy.ServerGoogleLinkState.Linked);
        // Null means success here; an error carries the reason passed on.
        if (await login.StandAsideAsync(() => accountSwitch.AcceptCurrentAsync(id)) is { } error)
            return GoogleCloudLinkResult.Failed(error.Reason);
        // Not awaited, so the sign-in counts as linked whatever becomes of the invite code.
        inviteCodes.EnsureAsync().Forget();
        return GoogleCloudLinkResult.Linked();
    }
}
