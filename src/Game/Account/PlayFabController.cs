using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using R3;

namespace Quorvanta.Game.Account;

/// <summary>
/// The player's account, as the other features see it; <see cref="PlayerAccount"/> has the parts that do the work.
/// A write that the policy blocks is not kept for later.
/// </summary>
public sealed class PlayFabController : Component
{
    private AccountPrompts.Screens _screens = null!;
    private IInternetConnectivityService _connectivity = null!;

    /// <summary>Raised when a login has ended, and again whenever a login is asked for while the player is logged in.</summary>
    public static event Action<bool>? OnLoginResultRecieved
    {
        add => Account.Login.Announced += value;
        remove => Account.Login.Announced -= value;
    }

    /// <summary>Raised with the server's progress after a level sync.</summary>
    public static event Action<LevelToRetrieveModel>? OnPlayerLevelRecieved
    {
        add => Account.Levels.Received += value;
        remove => Account.Levels.Received -= value;
    }

    /// <inheritdoc cref="AccountPrompts.ProgressEntered"/>
    public static event Action? OnProgressEntered
    {
        add => Account.Prompts.ProgressEntered += value;
        remove => Account.Prompts.ProgressEntered -= value;
    }

    public static event Action<bool>? OnGoogleOidcLinkStateChanged
    {
        add => Account.Switch.LinkStateChanged += value;
        remove => Account.Switch.LinkStateChanged -= value;
    }

    public static event Action<bool>? OnGameCenterLinkStateChanged { add { } remove { } }

    public static event Action<PlayFabErrorCode>? OnError
    {
        add => Session.ErrorReported += value;
        remove => Session.ErrorReported -= value;
    }

    public static event Action? OnRedeemSuccess
    {
        add => Account.Referrals.Redeemed += value;
        remove => Account.Referrals.Redeemed -= value;
    }

    /// <summary>For a feature that makes calls of its own.</summary>
    public static AccountSession Session => Account.Session;

    public static bool IsLogin => Session.IsLoggedIn;

    public static bool IsLoggingIn => Account.Login.IsRunning;

    public static string UniquePlayfabId => Session.UniqueId;

    public static string ActiveInviteCode => Account.InviteCodes.Active;

    public static bool IsPlayerProgressUploadBlocked => Account.Policy.IsBlocked;

    /// <summary>
    /// What the player wins stays on this computer until a sign-in. As long as the service has not said where the account belongs, that is
    /// assumed only of somebody who has signed in here before.
    /// </summary>
    public static bool IsSignedOut => IsPlayerProgressUploadBlocked && !IsGoogleOidcAccountLinked
        && (Prefs.GoogleOidcPlayFabId.Length > 0 || Account.Policy.KnownState != WritePolicy.ServerGoogleLinkState.Unknown);

    public static bool IsCoinBalanceReadyForActiveAccount => Account.Coins.IsReady;

    public static bool IsProgressRecoveryConsentRequired => Prefs.RequiresProgressRecoveryConsent;

    public static bool IsGoogleOidcAccountLinked => AccountSession.IsGoogleLinked;

    /// <inheritdoc cref="GoogleSignIn.HasRecovery"/>
    public static bool HasPendingGoogleRecovery => Account.Google.HasRecovery;

    public static bool IsGameCenterAccountLinked => false;

    /// <summary>The player has redeemed a friend's code.</summary>
    public static bool WasReferralBadgeFound => Account.Inventory.HasReferralBadge;

    internal static PlayerAccount Account => App.Shared<PlayerAccount>();

    public static void InitialPlayFab() => Account.Login.Start();

    /// <summary>For what cannot do without a login: whether there is one, after one try for it.</summary>
    public static Task<bool> LogInAsync() => Account.Login.EnsureAsync();

    /// <summary>Asks for the server's time (UTC), logging in first.</summary>
    public static void GetPlayFabTime(Action<DateTime>? onTime, Action<PlayFabErrorCode>? onError) =>
        ServerTime.ReadAsync(Session, Account.Login, onTime, onError).Forget();

    /// <param name="isFirstTime">Only learns the server's coin balance, after which the wallet may be uploaded.</param>
    public static void UpdatePlayerLevel(bool shouldSyncCoins = false, bool isFirstTime = false) =>
        Account.Levels.SyncAsync(shouldSyncCoins, isFirstTime).Forget();

    /// <summary>Brings the account's balance up to date with the wallet.</summary>
    public static void UpdateVirtualCurrency(string reason) => Account.Coins.Upload(reason);

    public static void ResolveProgressRecoveryConsent(bool restore) => Account.Levels.ResolveConsent(restore);

    /// <summary>Reads the inventory; with <paramref name="handleCoins"/> it also collects what the server has granted or fined.</summary>
    public static void ManageInventory(bool handleCoins) => Account.Inventory.Manage(handleCoins);

    public static void SubtractVirtualCurrency(int value, string currencyCode) =>
        Account.Inventory.SubtractAsync(value, currencyCode).Forget();

    public static void UpdateDisplayName(string displayName, Action<ErrorType>? response) =>
        Account.Profile.UpdateDisplayNameAsync(displayName).Then(response, LogProfileCallback);

    public static void UpdateAvatar(string avatar, Action<bool>? response) =>
        Account.Profile.UpdateAvatarAsync(avatar).Then(response, LogProfileCallback);

    /// <summary>When the login fails, a toast answers in place of <paramref name="response"/>.</summary>
    public static void UpdateEmail(string email, Action<bool> response) => Account.Profile.UpdateEmailAsync(email, response).Forget();

    /// <summary>Takes over the name and the avatar that the account has.</summary>
    public static void GetPlayerAccountInfo() => Account.Profile.RefreshAsync().Forget();

    /// <summary>Logged out, or after a failure, nothing is answered.</summary>
    public static void GetUserExtra(Action<string> response, string language) => Account.ExtraWords.ReadAsync(language).Then(words =>
    {
        if (words is not null)
            response(words);
    });

    public static void SetUserExtra(string extras, string language, Action<bool> successful) =>
        Account.ExtraWords.WriteAsync(extras, language).Then(successful);

    public static void SendCustomEvent(string eventName, IReadOnlyDictionary<string, object> body) =>
        Account.Profile.SendEvent(eventName, body);

    public static void RegisterForPush(string token) => Account.Profile.RegisterForPush(token);

    public static void RefreshActiveInviteCode(Action<string>? onCompleted) =>
        Account.InviteCodes.EnsureAsync().Then(_ => onCompleted?.Invoke(ActiveInviteCode));

    public static void RedeemReferralCode(string code) => RedeemReferralCode(code, Account.Referrals.RaiseRedeemed, Session.RaiseError);

    public static void RedeemReferralCode(string code, Action? onSuccess, Action<PlayFabErrorCode>? onFailure) =>
        Account.Referrals.RedeemAsync(code, onSuccess, onFailure).Forget();

    /// <summary>Signs in with Google. An identity that belongs to another account is offered as a recovery.</summary>
    public static void LinkToCloudWithRecovery(Action<GoogleCloudLinkResult>? onCompleted) =>
        Account.Google.SignInAsync().Then(onCompleted);

    public static void LinkToCloud(Action<bool>? onCompleted) =>
        LinkToCloudWithRecovery(result => onCompleted?.Invoke(result.State == GoogleCloudLinkState.Linked));

    /// <summary>With <paramref name="restore"/>, account and progress are replaced together.</summary>
    public static void ResolvePendingGoogleRecovery(bool restore, Action<bool>? onCompleted) =>
        Account.Google.ResolveRecoveryAsync(restore).Then(onCompleted);

    /// <summary>Returns to the device account. Nothing is unlinked on the server.</summary>
    public static void UnlinkGoogleOidcAccount(Action<bool, GoogleCloudLinkFailureReason>? onCompleted) =>
        Account.Google.SignOutAsync().Then(reason => onCompleted?.Invoke(reason == GoogleCloudLinkFailureReason.None, reason));

    public static void SignInWithGameCenter(Action<bool>? onCompleted) => onCompleted?.Invoke(false);

    public static void SignInWithGameCenterWithRecovery(Action<GoogleCloudLinkResult>? onCompleted) =>
        onCompleted?.Invoke(GoogleCloudLinkResult.Failed(GoogleCloudLinkFailureReason.PlayFab));

    public static void SignOutGameCenter(Action<bool>? onCompleted)
    {
        MyDebug.LogWarning("[GameCenter] Sign-out is disabled; iOS uses a persistent Game Center-only account.");
        onCompleted?.Invoke(false);
    }

    /// <inheritdoc cref="CoinLedger.Book"/>
    public static void CountBalance(IReadOnlyList<CoinReceipt> receipts) => Account.Coins.Book(receipts);

    /// <inheritdoc cref="Inventory.TakeReceipts"/>
    public static IReadOnlyList<CoinReceipt> TakeReceiptsOfWeeklyPrize(int coins) => Inventory.TakeReceipts(Inventory.Weekly, coins);

    /// <summary>The player has bought the removal of the ads.</summary>
    public static void NoteAdRemoval()
    {
        Prefs.IsAdRemovalToBeNoted = true;
        Account.AdRemoval.UploadAsync().Forget();
    }

    public void Construct(
        IUiManager uiManager, IFlowSetter flowSetter, ICoinGrantFlow coinGrantFlow, HomeQuestions homeQuestions, AdManager adManager,
        VersionDataSyncer versionDataSyncer, IInternetConnectivityService connectivity) => (_screens, _connectivity) =
        (new AccountPrompts.Screens(uiManager, flowSetter, coinGrantFlow, homeQuestions, adManager, versionDataSyncer), connectivity);

    protected override void OnCreated()
    {
        Account.Prompts.Game = _screens;
        AdoptOlderProgress();
        if (App.Current.Store.CameFromSpare)
            CoinLedger.DistrustNotes();
        Account.Coins.Open();
        App.Current.OnQuit(Session.WaitForWritesAsync);
        FirebaseMessagingService.TokenReceived += RegisterForPush;
        _screens.Ui.MainViewChanging += Account.MakeUp;
        _connectivity.Status.Where(_ => _connectivity.ConnectToAnyNetwork).Subscribe(_ => Account.MakeUp()).RegisterTo(WhileAlive);
        if (AccountClient.TitleId.Length == 0)
            MyDebug.LogError(">>>>> playfab key is not set");
    }

    protected override void OnApplicationPause(bool paused)
    {
        if (!paused)
            Account.MakeUp();
    }

    protected override void OnDestroyed()
    {
        FirebaseMessagingService.TokenReceived -= RegisterForPush;
        _screens.Ui.MainViewChanging -= Account.MakeUp;
        Account.Prompts.Game = null;
    }

    /// <summary>Only an older version, played in between, leaves a Google account whose progress is not the one shown.</summary>
    private static void AdoptOlderProgress()
    {
        string account = AccountSession.IsGoogleLinked ? Prefs.GoogleOidcPlayFabId : Prefs.FullPlayFabId;
        bool hasOwner = Prefs.ProgressOwner.Length > 0;
        if (account.Length > 0 && (!hasOwner || (AccountSession.IsGoogleLinked && !AccountSession.AreSame(account, Prefs.ProgressOwner))))
            Prefs.AdoptOlderProgress(account);
    }

    private static void LogProfileCallback(Exception failure) => MyDebug.LogError($"[GoogleOIDC] Profile-write callback failed: {failure}");
}
