namespace Quorvanta.Game.Account;

/// <summary>
/// The login, which never shows anything: into the device account, registering it if need be, and from there into the Google account
/// that the player accepted earlier.
/// </summary>
internal sealed class AccountLogin(
    AccountSession session, WritePolicy policy, Reconciliation reconciliation, ProgressRestore restore)
{
    private Task<bool>? _run;
    private bool _hasRestarted;

    /// <summary>A new device account has been made.</summary>
    public event Action? Registered;

    /// <summary>Before <see cref="Announced"/>, when the write policy is settled.</summary>
    public event Action? Completed;

    public event Action<bool>? Announced;

    public bool IsRunning => _run is { IsCompleted: false };

    /// <summary>Starts a login, unless one is under way. If the player is logged in already, that is announced again.</summary>
    public void Start()
    {
        if (IsRunning)
            return;
        if (session.IsLoggedIn)
            Announce(true);
        else
            (_run = RunAsync()).Forget();
    }

    /// <summary>Whether there is a login, after one try for it.</summary>
    public Task<bool> EnsureAsync()
    {
        if (!session.IsLoggedIn)
            Start();
        return IsRunning ? _run! : Task.FromResult(session.IsLoggedIn);
    }

    private static void LogFailure(PlayFabError error) =>
        MyDebug.Info($">>>>>>>>>> on playFab login error: {error.Code} - {error.Message}");

    private static void Adopt(string id, int knownCoins)
    {
        Prefs.AdoptProgress(id);
        CoinLedger.Expect(new AccountBalance(knownCoins));
    }

    private async Task<bool> RunAsync()
    {
        bool isLinked = policy.IsReconciliationPending = AccountSession.IsGoogleLinked;
        MyDebug.Info("[GoogleOIDC] Startup path: resolving the deterministic device account first. "
            + $"savedGoogleTarget={(isLinked ? Prefs.GoogleOidcPlayFabId : "none")}, reconcileProgress={isLinked}. "
            + "Google UI remains Settings-only.");

        bool isLoggedIn = await LogInAsDeviceAsync() && await ReachGoogleAccountAsync();
        if (isLoggedIn)
            await FinishAsync(wasLinked: isLinked);

        // A listener may start the next login.
        _run = null;
        if (isLoggedIn)
            Completed?.Invoke();
        Announce(isLoggedIn);
        return isLoggedIn;
    }

    private async Task FinishAsync(bool wasLinked)
    {
        session.Activate(session.Client.PlayFabId);
        if (session.IsOnGoogleAccount)
        {
            await reconciliation.RunAsync();
        }
        else if (wasLinked)
        {
            policy.IsReconciliationPending = false;
            MyDebug.Info("[GoogleOIDC] Startup reconciliation skipped because no Google-linked PlayFab account is active.");
        }

        await policy.ResolveLinkStateAsync();
        if (!AccountSession.IsGoogleLinked && !session.IsActive(Prefs.ProgressOwner))
            await ComeToDeviceAccountAsync();
    }

    /// <summary>
    /// After a change of service, or when the Google account no longer lets this installation in. The account there keeps the higher of each,
    /// as at signing out. Until it can be read, the player sees the earlier progress, and nothing is written.
    /// </summary>
    private async Task ComeToDeviceAccountAsync()
    {
        string id = session.ActiveId;
        bool wasSignedIn = AccountSession.AreSame(Prefs.ProgressOwner, Prefs.GoogleOidcPlayFabId);
        (ProgressSnapshot? progress, _) = await ProgressSnapshot.ReadAsync(session.CallAsync);
        if (progress is null || (wasSignedIn && policy.KnownState == WritePolicy.ServerGoogleLinkState.Unknown))
            return;
        restore.Show(id, progress, bringsAlong: !wasSignedIn || policy.KnownState == WritePolicy.ServerGoogleLinkState.NotLinked);
        await reconciliation.CatchUpAsync(id, progress);
    }

    private void Announce(bool isLoggedIn)
    {
        if (isLoggedIn && session.UniqueId.Length > 0)
            AnalyticsBootstrap.SetUserId(session.UniqueId);
        Guard.RunEach(Announced, isLoggedIn);
    }

    /// <summary>
    /// Forgets the stored accounts, but not the progress, when the service is not the one that made them or has lost them: it would refuse
    /// them for ever. The game's own services are told apart by their ids, whatever their address; others by their addresses.
    /// </summary>
    private void NoteService(AccountAnswer login)
    {
        if (login.Error?.Reason == GoogleCloudLinkFailureReason.Network)
            return;

        string address = $"{AccountClient.Address} {AccountClient.TitleId}";
        bool isOther = login.ServiceId is { } id && Prefs.AccountServiceId.Length > 0
            ? id != Prefs.AccountServiceId
            : Prefs.AccountServiceAddress.Length > 0 && address != Prefs.AccountServiceAddress;
        bool hasLostAccount = login is { ServiceId: not null, Error.Code: PlayFabErrorCode.AccountNotFound } && Prefs.HasStoredPlayFabId();
        Prefs.AccountServiceAddress = address;
        Prefs.AccountServiceId = login.ServiceId ?? (isOther ? "" : Prefs.AccountServiceId);
        if (!isOther && !hasLostAccount)
            return;

        MyDebug.Info("[Account] This service does not hold the stored accounts: they are dropped.");
        Prefs.ForgetAccounts();
        session.UniqueId = "";
    }

    private async Task<bool> LogInAsDeviceAsync()
    {
        // Written back, so that the name in use is always stored.
        string username = Prefs.Username;
        Prefs.Username = username;
        AccountAnswer answer = await session.Client.LogInAsDeviceAsync();
        NoteService(answer);
        if (answer.Error is not { } error)
            return AcceptDeviceAccount(answer.PlayFabId, hasLostData: !Prefs.HasEverHadAccount());
        return error.Code == PlayFabErrorCode.AccountNotFound && !Prefs.HasStoredPlayFabId()
            ? await RegisterAsync(error)
            : await FailOrRestartAsync(error);
    }

    private async Task<bool> FailOrRestartAsync(PlayFabError error)
    {
        LogFailure(error);
        if (error.Code != PlayFabErrorCode.PartyError || _hasRestarted)
            return false;
        _hasRestarted = true;
        Prefs.IsLinkedToCloud = false;
        return await LogInAsDeviceAsync();
    }

    private async Task<bool> RegisterAsync(PlayFabError notFound)
    {
        LogFailure(notFound);
        AccountAnswer answer = await session.Client.RegisterAsync();
        session.Report(answer);
        if (answer.Error is { } error)
            return await FailOrRestartAsync(error);

        (Prefs.DevicePlayFabId, Prefs.HasLegacyPlayFabIdentity, Prefs.RequiresProgressRecoveryConsent) = (answer.PlayFabId, true, false);
        session.Activate(answer.PlayFabId);
        policy.SetLinkState(answer.PlayFabId, WritePolicy.ServerGoogleLinkState.NotLinked);
        if (Prefs.ProgressOwner.Length == 0)
            Adopt(answer.PlayFabId, knownCoins: 0);
        Registered?.Invoke();
        return true;
    }

    private bool AcceptDeviceAccount(string id, bool hasLostData)
    {
        if (!string.IsNullOrWhiteSpace(Prefs.DevicePlayFabId) && !AccountSession.AreSame(id, Prefs.DevicePlayFabId))
        {
            MyDebug.LogError("[GoogleOIDC] Deterministic username/password returned a different PlayFab account. "
                + $"expected={Prefs.DevicePlayFabId}, actual={id}.");
            session.Client.ForgetLogin();
            return false;
        }

        (Prefs.DevicePlayFabId, Prefs.HasLegacyPlayFabIdentity) = (id, true);

        // An offer that the player has not answered stands. After "Never", the account is written again from the next start on.
        Prefs.RequiresProgressRecoveryConsent = hasLostData || (Prefs.RequiresProgressRecoveryConsent && !Prefs.IsDenyToLoadLevel());
        if (hasLostData)
        {
            // Whatever the new wallet gains or loses beyond its starting coins will be carried over to the account.
            Adopt(id, knownCoins: Prefs.StartingCoins);
            MyDebug.Info("[GoogleOIDC] Existing device account found after local data reset; "
                + "server progress will remain read-only until the level-2 recovery decision.");
        }

        return true;
    }

    /// <summary>True also when no Google account is linked, or when its login fails and the device account is used instead.</summary>
    private async Task<bool> ReachGoogleAccountAsync()
    {
        (string device, string target) = (session.Client.PlayFabId, Prefs.GoogleOidcPlayFabId);
        if (!AccountSession.IsGoogleLinked || AccountSession.AreSame(device, target))
            return true;

        MyDebug.Info("[GoogleOIDC] Device account resolved; switching silently to the previously accepted Google account. "
            + $"device={device}, target={target}.");
        AccountAnswer answer = await session.Client.LogInSilentlyAsync();
        if (answer.Error is { } error)
            return await FallBackAsync(error);
        if (AccountSession.AreSame(answer.PlayFabId, target))
        {
            MyDebug.Info("[GoogleOIDC] Silent local login succeeded without opening Google UI.");
            return true;
        }

        MyDebug.LogError("[GoogleOIDC] silent Custom ID returned an unexpected PlayFab account. "
            + $"expected={target}, actual={answer.PlayFabId}. Local state was not overwritten.");
        session.Client.ForgetLogin();
        return false;
    }

    private Task<bool> FallBackAsync(PlayFabError error)
    {
        MyDebug.LogWarning($"[GoogleOIDC] Silent local login failed. code={error.Code}. Google UI will not be opened automatically.");
        if (error.Code == PlayFabErrorCode.AccountNotFound)
        {
            (Prefs.GoogleOidcSilentLoginId, Prefs.IsGoogleOidcLinked, Prefs.IsLinkedToCloud) = ("", false, false);
            MyDebug.LogWarning("[GoogleOIDC] Silent identity is no longer linked; Settings sign-in repair enabled.");
        }

        MyDebug.Info("[GoogleOIDC] Trying the stored legacy identity as a UI-free fallback.");
        session.Client.ForgetLogin();
        return LogInAsDeviceAsync();
    }
}
