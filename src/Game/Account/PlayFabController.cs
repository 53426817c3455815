namespace Quorvanta.Game.Account;

/// <summary>
/// The player's account. No account service is connected yet: every login fails, and the game behaves as it does for a player
/// who is logged out. Nothing is uploaded, and nothing comes back.
/// </summary>
public sealed partial class PlayFabController : Component
{
    /// <summary>Raised with the result of a login, never within the call that started it.</summary>
    public static event Action<bool>? OnLoginResultRecieved
    {
        add => State.LoginResult += value;
        remove => State.LoginResult -= value;
    }

    /// <summary>Raised with the server's progress after a level sync, which takes a login.</summary>
    public static event Action<LevelToRetrieveModel>? OnPlayerLevelRecieved
    {
        add => State.PlayerLevel += value;
        remove => State.PlayerLevel -= value;
    }

    /// <summary>Raised when a Google account has been linked or signed out of, which takes a login.</summary>
    public static event Action<bool>? OnGoogleOidcLinkStateChanged { add { } remove { } }

    public static bool IsLogin => false;

    /// <summary>Whether the account's write policy forbids uploads. Without an account there is nothing to write to.</summary>
    public static bool IsPlayerProgressUploadBlocked => true;

    public static bool IsCoinBalanceReadyForActiveAccount => false;

    public static bool IsProgressRecoveryConsentRequired => false;

    public static bool IsGoogleOidcAccountLinked => false;

    public static bool IsGameCenterAccountLinked => false;

    private static Session State => App.Shared<Session>();

    /// <summary>Starts a login, unless one is under way.</summary>
    public static void InitialPlayFab()
    {
        Session state = State;
        if (state.IsLoggingIn)
            return;

        state.IsLoggingIn = true;
        App.Current.Post(() =>
        {
            state.IsLoggingIn = false;
            state.LoginResult?.Invoke(false);
        });
    }

    /// <summary>Asks for the server's time (UTC), logging in first. As the login fails, so does this.</summary>
    public static void GetPlayFabTime(Action<DateTime> onTime, Action<PlayFabErrorCode> onError)
    {
        OnLoginResultRecieved += Answer;
        InitialPlayFab();

        void Answer(bool _)
        {
            OnLoginResultRecieved -= Answer;
            onError(PlayFabErrorCode.Unknown);
        }
    }

    /// <summary>Turns what the server has granted into local coins. Does nothing while logged out.</summary>
    public static void ManageInventory(bool handleCoins)
    {
    }

    /// <summary>Uploads level and scores. Does nothing while logged out.</summary>
    public static void UpdatePlayerLevel(bool shouldSyncCoins = false, bool isFirstTime = false)
    {
    }

    /// <summary>Uploads the coin balance. While logged out it only says that it did not.</summary>
    public static void UpdateVirtualCurrency(int value, string reason) =>
        MyDebug.LogWarning($"[Account] The balance was not uploaded: not logged in. value={value}, reason={reason}.");

    /// <summary>Writes an event into the player's history. Does nothing while logged out.</summary>
    public static void SendCustomEvent(string eventName, IReadOnlyDictionary<string, object> body)
    {
    }

    public static void LinkToCloudWithRecovery(Action<GoogleCloudLinkResult>? onCompleted) =>
        App.Current.Post(() => onCompleted?.Invoke(GoogleCloudLinkResult.Failed(GoogleCloudLinkFailureReason.PlayFab)));

    public static void ResolvePendingGoogleRecovery(bool restore, Action<bool>? onCompleted) => onCompleted?.Invoke(false);

    public static void UnlinkGoogleOidcAccount(Action<bool, GoogleCloudLinkFailureReason>? onCompleted) =>
        App.Current.Post(() => onCompleted?.Invoke(false, GoogleCloudLinkFailureReason.PlayFab));

    private sealed class Session
    {
        public Action<bool>? LoginResult { get; set; }
        public Action<LevelToRetrieveModel>? PlayerLevel { get; set; }
        public bool IsLoggingIn { get; set; }
    }
}
