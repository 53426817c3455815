using System.Security.Cryptography;
using System.Text;
using R3;

namespace Quorvanta.Core.PlayerData;

// Who the player is to the account service.
public static partial class Prefs
{
    private const int UsernameLength = 6;

    // The account service refuses longer ones.
    private const int LongestPassword = 100;

    private static readonly OwnKey RecoveryConsentKey = new("playfab_requires_progress_recovery_consent", Stays);
    private static readonly OwnKey KnownServerCoinKey = new("KnownServerCoin", Stays);
    private static readonly OwnKey SentServerCoinKey = new("SentServerCoin", Stays);
    private static readonly OwnKey KeptCoinSharesKey = new("KnownCoinShares", Stays);
    private static readonly OwnKey OwnCoinSharesKey = new("OwnCoinShares", Stays);
    private static readonly OwnKey PendingReferralRewardKey = new("PendingReferralReward", Sum);
    private static readonly OwnKey UnclaimedTransfersKey = new("UnclaimedTransfers", Joined((here, there) => $"{here}|{there}"));
    private static readonly OwnKey GoogleLinkUnfinishedKey = new("google_link_unfinished", Stays);
    private static readonly OwnKey ExtraWordRestoreDueKey = new("ExtraWordRestoreDue", Stays);
    private static readonly OwnKey DenyToLoadLevelKey = new("DenyToLoadLevel", Stays);

    /// <summary>The account's name and password are derived from this, so a reinstalled game finds its account again.</summary>
    public static string DeviceID => GetHashSha256(App.Shared<DeviceIdentity>().Id + App.Current.Settings.Get("Account.DeviceIdSalt"));

    /// <summary>Names the points that this run wins, so that they are never taken for those of another run or a copied folder.</summary>
    public static string RunName => App.Shared<DeviceIdentity>().RunName;

    public static string Username
    {
        get => Encrypted.HasKey("Username") ? Encrypted.GetString("Username") : DeviceID.GetLast(UsernameLength).ToUpperInvariant();
        set => Encrypted.SetString("Username", value);
    }

    public static string UserPassword
    {
        get
        {
            string derived = DeviceID + App.Current.Settings.Get("Account.PasswordSuffix");
            return Encrypted.GetString("Password", derived.Length > LongestPassword ? GetHashSha256(derived) : derived);
        }

        set => Encrypted.SetString("Password", value);
    }

    public static bool HasStoredUsername => HasText("Username");

    public static string FullPlayFabId
    {
        get => Encrypted.GetString("PlayFabID");
        set => Encrypted.SetString("PlayFabID", value);
    }

    public static string DevicePlayFabId
    {
        get => Encrypted.GetString("playfab_device_account_id");
        set => Encrypted.SetString("playfab_device_account_id", value);
    }

    /// <summary>The service was asked to make the device account. So if that turns out to exist, it is the new one.</summary>
    public static bool IsRegistrationUnanswered
    {
        get => Encrypted.GetBool("registration_unanswered");
        set => Encrypted.SetBool("registration_unanswered", value);
    }

    public static bool IsLinkedToCloud
    {
        get => Encrypted.GetBool("isLinkedToCloud");
        set => Encrypted.SetBool("isLinkedToCloud", value);
    }

    public static bool HasLegacyPlayFabIdentity
    {
        get => Encrypted.GetBool("playfab_has_legacy_identity", HasStoredPlayFabId() && !IsLinkedToCloud);
        set => Encrypted.SetBool("playfab_has_legacy_identity", value);
    }

    public static bool RequiresProgressRecoveryConsent
    {
        get => Encrypted.GetBool(RecoveryConsentKey);
        set => Encrypted.SetBool(RecoveryConsentKey, value);
    }

    public static bool IsGoogleOidcLinked
    {
        get => Encrypted.GetBool("playfab_google_oidc_linked");
        set => Encrypted.SetBool("playfab_google_oidc_linked", value);
    }

    public static string GoogleOidcPlayFabId
    {
        get => Encrypted.GetString("playfab_google_oidc_playfab_id");
        set => Encrypted.SetString("playfab_google_oidc_playfab_id", value);
    }

    public static string GoogleOidcSilentLoginId
    {
        get => Encrypted.GetString("playfab_google_oidc_silent_login_id");
        set => Encrypted.SetString("playfab_google_oidc_silent_login_id", value);
    }

    public static bool HasGoogleOidcSilentLoginId => HasText("playfab_google_oidc_silent_login_id");

    public static bool BlockBaseAccountProgressWrites
    {
        get => Encrypted.GetBool("playfab_block_base_progress_writes",
            HasGoogleOidcSilentLoginId && !IsGoogleOidcLinked && !string.IsNullOrWhiteSpace(GoogleOidcPlayFabId));
        set => Encrypted.SetBool("playfab_block_base_progress_writes", value);
    }

    public static bool IsGameCenterLinked
    {
        get => Encrypted.GetBool("playfab_game_center_linked");
        set => Encrypted.SetBool("playfab_game_center_linked", value);
    }

    public static bool IsGameCenterSignedOut
    {
        get => Encrypted.GetBool("playfab_game_center_signed_out");
        set => Encrypted.SetBool("playfab_game_center_signed_out", value);
    }

    public static bool IosGameCenterOnlyMigrationApplied
    {
        get => Encrypted.GetBool("playfab_ios_game_center_only_migrated");
        set => Encrypted.SetBool("playfab_ios_game_center_only_migrated", value);
    }

    public static string GameCenterPlayFabId
    {
        get => Encrypted.GetString("playfab_game_center_playfab_id");
        set => Encrypted.SetString("playfab_game_center_playfab_id", value);
    }

    public static string PlayFabInviteCode
    {
        get => Encrypted.GetString("playfab_invite_code");
        set => Encrypted.SetString("playfab_invite_code", value);
    }

    public static string PlayFabInviteCodeOwnerId
    {
        get => Encrypted.GetString("playfab_invite_code_owner_id");
        set => Encrypted.SetString("playfab_invite_code_owner_id", value);
    }

    public static bool IsReferralCodeEntered
    {
        get => Encrypted.GetBool("IsReferralCodeEntered");
        set => Encrypted.SetBool("IsReferralCodeEntered", value);
    }

    public static int InviteCount
    {
        get => Encrypted.GetInt("InviteCount");
        set => Encrypted.SetInt("InviteCount", value);
    }

    public static string UserDisplayName
    {
        get => Encrypted.GetString("UserProfile_DisplayName");
        set => Encrypted.SetString("UserProfile_DisplayName", value);
    }

    public static string UserEmail
    {
        get => Encrypted.GetString("UserProfile_Email");
        set => Encrypted.SetString("UserProfile_Email", value);
    }

    /// <summary>
    /// The account whose progress the player sees; empty before there was one. Each account has its own levels, scores, coins, words and
    /// rewards, and <see cref="ShowProgressOf"/> is the only way to another one's.
    /// </summary>
    public static string ProgressOwner => Encrypted.GetString("progress_owner");

    /// <summary>Whether the account has ever had progress here.</summary>
    public static bool HasOwnCoins => Encrypted.HasKey(CoinsKey);

    /// <summary>The balance that the account holds once all that was sent has arrived; null before it has told one.</summary>
    public static int? KnownServerCoin
    {
        get => Encrypted.HasKey(KnownServerCoinKey) ? Encrypted.GetInt(KnownServerCoinKey) : null;
        set => Encrypted.SetInt(KnownServerCoinKey, value ?? 0);
    }

    /// <summary>The last balance that the account has told or was told, confirmed or not.</summary>
    public static int SentServerCoin
    {
        get => Encrypted.GetInt(SentServerCoinKey);
        set => Encrypted.SetInt(SentServerCoinKey, value);
    }

    /// <summary>Entries of the account's coins that the service may lack, as JSON; empty where it keeps none.</summary>
    public static string KeptCoinShares
    {
        get => Encrypted.GetString(KeptCoinSharesKey);
        set => Encrypted.SetString(KeptCoinSharesKey, value);
    }

    /// <summary>
    /// The entry of this run and, after it, the receipts since the account told its balance; empty before the first. They lie apart from
    /// <see cref="KeptCoinShares"/>, so that no coin won or spent rewrites a long list.
    /// </summary>
    public static string OwnCoinShares
    {
        get => Encrypted.GetString(OwnCoinSharesKey);
        set => Encrypted.SetString(OwnCoinSharesKey, value);
    }

    /// <summary>Coins for invited friends that have left the server and wait to be claimed.</summary>
    public static int PendingReferralReward
    {
        get => Encrypted.GetInt(PendingReferralRewardKey);
        set => Encrypted.SetInt(PendingReferralRewardKey, value);
    }

    /// <summary>The transfers that have arrived as rewards and wait to be claimed. Older versions kept only the sums.</summary>
    public static IReadOnlyList<CoinTransfer> UnclaimedTransfers
    {
        get => [.. Encrypted.GetString(UnclaimedTransfersKey).Split('|').Select(CoinTransfer.Read).OfType<CoinTransfer>()];
        set => Encrypted.SetString(UnclaimedTransfersKey, string.Join('|', value.Select(transfer => transfer.ToText())));
    }

    /// <summary>The player wants to sign in to this account with Google, and the service may have heard so.</summary>
    public static bool IsGoogleLinkUnfinished
    {
        get => Encrypted.GetBool(GoogleLinkUnfinishedKey);
        set => Encrypted.SetBool(GoogleLinkUnfinishedKey, value);
    }

    /// <summary>Name and avatar are not known to be the same here and in the account.</summary>
    public static bool IsProfileUnsettled
    {
        get => Encrypted.GetBool("profile_unsettled");
        set => Encrypted.SetBool("profile_unsettled", value);
    }

    public static bool IsExtraWordRestoreDue
    {
        get => Encrypted.GetBool(ExtraWordRestoreDueKey);
        set => Encrypted.SetBool(ExtraWordRestoreDueKey, value);
    }

    /// <summary>Address and title of the service that the stored accounts belong to.</summary>
    public static string AccountServiceAddress
    {
        get => Encrypted.GetString("account_service_address");
        set => Encrypted.SetString("account_service_address", value);
    }

    public static string AccountServiceId
    {
        get => Encrypted.GetString("account_service_id");
        set => Encrypted.SetString("account_service_id", value);
    }

    public static string RemoteMessageToken
    {
        get => Encrypted.GetString("RemoteMessageToken");
        set => Encrypted.SetString("RemoteMessageToken", value);
    }

    public static string UserAvatar => Encrypted.GetString("UserProfile_Avatar", "Default");

    public static Observable<string> OnAvatarChanged => Shared.AvatarChanged;

    public static void SetUserAvatar(string avatar)
    {
        Encrypted.SetString("UserProfile_Avatar", avatar);
        Shared.AvatarChanged.OnNext(avatar);
    }

    public static CoinTransfer? GetCoinTransfer(string accountId) => CoinTransfer.Read(Encrypted.GetString($"CoinTransfer_{accountId}"));

    public static void SetCoinTransfer(string accountId, CoinTransfer? note)
    {
        if (note is null)
            Encrypted.DeleteKey($"CoinTransfer_{accountId}");
        else
            Encrypted.SetString($"CoinTransfer_{accountId}", note.ToText());
    }

    /// <summary>The account ids and the Google link. Each account's progress, name and avatar stay.</summary>
    public static void ForgetAccounts()
    {
        FullPlayFabId = DevicePlayFabId = GoogleOidcPlayFabId = GoogleOidcSilentLoginId = PlayFabInviteCodeOwnerId = "";
        IsLinkedToCloud = IsGoogleOidcLinked = HasLegacyPlayFabIdentity = BlockBaseAccountProgressWrites = false;
        IsReferralCodeEntered = IsRegistrationUnanswered = false;
    }

    /// <summary>Shows the account's own progress from now on.</summary>
    public static void ShowProgressOf(string accountId)
    {
        Encrypted.SetString("progress_owner", accountId);
        Shared.Drawer = DrawerOf(accountId);
        Shared.WeeklyChallengeReward.Value = Encrypted.GetInt(WeeklyChallengeRewardKey);
    }

    /// <summary>
    /// Gives the account all the progress that is shown, whoever had it before: what was played without an account, or on another service.
    /// </summary>
    public static void HandProgressTo(string accountId)
    {
        if (Shared.Drawer.Length == 0)
        {
            Encrypted.SetString("first_progress_owner", accountId);
        }
        else
        {
            Encrypted.SetString(DrawerKey(accountId), Shared.Drawer);
            Encrypted.SetString(DrawerKey(ProgressOwner), accountId.ToUpperInvariant());
        }

        ShowProgressOf(accountId);
    }

    /// <summary>For the data of a version that kept all progress in one place, where the first account's is now.</summary>
    public static void AdoptOlderProgress(string accountId)
    {
        Shared.Drawer = "";
        HandProgressTo(accountId);

        // Such a version named the account that its notes on the balance were about.
        if (Encrypted.GetString("KnownServerCoinOwnerId") != accountId)
            Array.ForEach([KnownServerCoinKey, KeptCoinSharesKey], key => Encrypted.DeleteKey(key));
    }

    /// <summary>Reads what another account has here, without showing it.</summary>
    public static T ReadProgressOf<T>(string accountId, Func<T> read)
    {
        string shown = Shared.Drawer;
        Shared.Drawer = DrawerOf(accountId);
        try
        {
            return read();
        }
        finally
        {
            Shared.Drawer = shown;
        }
    }

    /// <summary>
    /// The digits before the present name in the device's hash, so that a reinstalled game comes to the same one. False when none are left.
    /// </summary>
    public static bool TryTakeNextUsername()
    {
        string digits = DeviceID.ToUpperInvariant();
        int end = digits.IndexOf(Username, StringComparison.Ordinal);

        // A name that is not among them is from before another salt.
        if (end < 0)
            end = digits.Length;
        if (end < UsernameLength)
            return false;
        Username = digits[(end - UsernameLength)..end];
        return true;
    }

    public static bool HasStoredPlayFabId() => HasText("PlayFabID");

    /// <summary>Stays true after <see cref="ForgetAccounts"/>: only a new player, or lost data, has never had one.</summary>
    public static bool HasEverHadAccount() => Encrypted.HasKey("PlayFabID");

    public static bool IsDenyToLoadLevel() => Encrypted.GetBool(DenyToLoadLevelKey);

    public static void SetDenyToLoadLevel(bool isDenied) => Encrypted.SetBool(DenyToLoadLevelKey, isDenied);

    public static string GetHashSha256(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.Unicode.GetBytes(text)));

    private static string DrawerOf(string accountId) =>
        accountId.Equals(Encrypted.GetString("first_progress_owner"), StringComparison.OrdinalIgnoreCase)
            ? ""
            : Encrypted.GetString(DrawerKey(accountId), accountId.ToUpperInvariant());

    private static string DrawerKey(string accountId) => $"drawer_{accountId.ToUpperInvariant()}";

    private static bool HasText(string key) => !string.IsNullOrWhiteSpace(Encrypted.GetString(key));
}
