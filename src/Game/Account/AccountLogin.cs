namespace Quorvanta.Game.Account;

/// <summary>
/// The login, which never shows anything: into the device account, registering it if need be, and from there into the Google account
/// that the player accepted earlier. What fails of it is made up for when the network returns, when a screen opens and when somebody needs
/// the login. No timer repeats it, so that a service that is down is left in peace.
/// </summary>
internal sealed class AccountLogin(
    AccountSession session, WritePolicy policy, Reconciliation reconciliation, ProgressRestore restore)
{
    private Task<bool>? _run;
    private bool _hasBegun;
    private bool _isAskedAgain;
    private bool _hasRestarted;

    /// <summary>Before <see cref="Announced"/>, when the questions of the write policy have been asked.</summary>
    public event Action? Completed;

    public event Action<bool>? Announced;

    public bool IsRunning => _run is { IsCompleted: false };

    private bool IsInRightAccount => session is { HoldsActiveAccount: true, IsStandIn: false };

    private bool IsComplete => IsInRightAccount && !policy.LacksAnswer;

    /// <summary>Starts a login, unless one is under way. If the player is logged in already, that is announced again.</summary>
    public void Start()
    {
        if (IsRunning)
            return;
        if (session.IsLoggedIn)
            Announce(true);
        else
            Begin();
    }

    /// <summary>Whether there is a login, after one try for what is missing.</summary>
    public Task<bool> EnsureAsync()
    {
        if (!IsRunning && !IsComplete)
            Begin();
        return IsRunning ? _run! : Task.FromResult(session.IsLoggedIn);
    }

    /// <summary>
    /// Tries again whatever has failed since the start: the login, or a question whose answer the write policy needs. A network that
    /// returns during a login may be too late for that one, so another follows.
    /// </summary>
    public void MakeUp()
    {
        _isAskedAgain = IsRunning;
        if (_hasBegun && !IsRunning && !IsComplete)
            Begin();
    }

    /// <summary>
    /// Runs a switch of accounts, which shares the client with the login: first a login that is under way ends, and the next begins after
    /// the switch. The switch itself must not wait for a login.
    /// </summary>
    public async Task<T> StandAsideAsync<T>(Func<Task<T>> accountSwitch)
    {
        await Wait.Until(() => !IsRunning);
        Task<T> running = accountSwitch();
        _run = EndAsync();
        return await running;

        async Task<bool> EndAsync()
        {
            await ((Task)running).ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
            return session.IsLoggedIn;
        }
    }

    private static void LogFailure(PlayFabError error) =>
        MyDebug.Info($">>>>>>>>>> on playFab login error: {error.Name} - {error.Message}");

    /// <summary>The service has accepted it. Without this, other salts in a later version would make another.</summary>
    private static void KeepPassword()
    {
        string password = Prefs.UserPassword;
        Prefs.UserPassword = password;
    }

    private void Begin()
    {
        _hasBegun = true;
        (_run = RunAsync()).Forget();
    }

    private async Task<bool> RunAsync()
    {
        bool isLoggedIn = IsInRightAccount || await LogInAsync();
        if (isLoggedIn)
            await SettleAsync();

        // A listener may start the next login.
        _run = null;
        if (isLoggedIn)
            Completed?.Invoke();
        Announce(isLoggedIn);
        if (_isAskedAgain)
            MakeUp();
        return isLoggedIn;
    }

    private async Task<bool> LogInAsync()
    {
        bool isLinked = policy.IsReconciliationPending = AccountSession.IsGoogleLinked;
        MyDebug.Info("[GoogleOIDC] Startup path: resolving the deterministic device account first. "
            + $"savedGoogleTarget={(isLinked ? Prefs.GoogleOidcPlayFabId : "none")}, reconcileProgress={isLinked}. "
            + "Google UI remains Settings-only.");

        if (!await LogInAsDeviceAsync() || !await ReachGoogleAccountAsync())
            return false;

        session.Activate(session.Client.PlayFabId);

        // The user name by which the device account was reached is its code for friends.
        if (session.IsActive(Prefs.DevicePlayFabId))
            (Prefs.PlayFabInviteCodeOwnerId, Prefs.PlayFabInviteCode) = (session.ActiveId, Prefs.Username);
        if (isLinked && !session.IsOnGoogleAccount)
        {
            policy.IsReconciliationPending = false;
            MyDebug.Info("[GoogleOIDC] Startup reconciliation skipped because no Google-linked PlayFab account is active.");
        }

        // The player may have chosen another name or avatar on another computer.
        Prefs.IsProfileUnsettled |= session.IsOnGoogleAccount;
        return true;
    }

    private async Task SettleAsync()
    {
        if (policy.MustCompare)
            await reconciliation.RunAsync();
        await policy.ResolveLinkStateAsync();
        await restore.ComeToDeviceAccountAsync(isExpected: false);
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
        Prefs.IsProfileUnsettled = true;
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
        {
            return Prefs.IsRegistrationUnanswered
                ? AcceptNewAccount(answer.PlayFabId)
                : AcceptDeviceAccount(answer.PlayFabId, hasLostData: !Prefs.HasEverHadAccount());
        }

        // Among many players, some have the same name: a stranger's refuses the password.
        if (error.Code == PlayFabErrorCode.InvalidUsernameOrPassword && !Prefs.HasStoredPlayFabId() && Prefs.TryTakeNextUsername())
            return await LogInAsDeviceAsync();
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
        Prefs.IsRegistrationUnanswered = true;
        AccountAnswer answer = await session.Client.RegisterAsync();
        session.Report(answer);
        Prefs.IsRegistrationUnanswered = answer.Error?.Reason == GoogleCloudLinkFailureReason.Network;
        return answer.Error is { } error ? await FailOrRestartAsync(error) : AcceptNewAccount(answer.PlayFabId);
    }

    private bool AcceptNewAccount(string id)
    {
        KeepPassword();
        (Prefs.DevicePlayFabId, Prefs.HasLegacyPlayFabIdentity, Prefs.RequiresProgressRecoveryConsent) = (id, true, false);
        Prefs.IsRegistrationUnanswered = false;
        session.Activate(id);
        policy.SetLinkState(id, WritePolicy.ServerGoogleLinkState.NotLinked);
        restore.HandTo(id, knownCoins: 0);

        // A player of another service brings that along.
        Prefs.IsAdRemovalToBeNoted = Prefs.AreAdsRemoved;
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

        KeepPassword();
        (Prefs.DevicePlayFabId, Prefs.HasLegacyPlayFabIdentity) = (id, true);

        // An offer that the player has not answered stands. After "Never", the account is written again from the next start on.
        Prefs.RequiresProgressRecoveryConsent = hasLostData || (Prefs.RequiresProgressRecoveryConsent && !Prefs.IsDenyToLoadLevel());
        if (hasLostData)
        {
            // Whatever the new wallet gains or loses beyond its starting coins will be carried over to the account.
            restore.HandTo(id, knownCoins: Prefs.StartingCoins);
            Prefs.IsProfileUnsettled = true;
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
        MyDebug.LogWarning($"[GoogleOIDC] Silent local login failed. code={error.Name}. Google UI will not be opened automatically.");
        if (error.Code == PlayFabErrorCode.AccountNotFound)
        {
            (Prefs.GoogleOidcSilentLoginId, Prefs.IsGoogleOidcLinked, Prefs.IsLinkedToCloud) = ("", false, false);
            PlayerProfile.ClearStored();
            MyDebug.LogWarning("[GoogleOIDC] Silent identity is no longer linked; Settings sign-in repair enabled.");
        }

        MyDebug.Info("[GoogleOIDC] Trying the stored legacy identity as a UI-free fallback.");
        session.Client.ForgetLogin();
        return LogInAsDeviceAsync();
    }
}
