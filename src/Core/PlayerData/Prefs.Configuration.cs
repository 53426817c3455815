/*
 * Keeps the remote configuration in use and a pending one for the next launch in the plain store;
 * the saved version and the update reward lie in the encrypted one. A pending configuration is
 * five values that count only together: TrySavePendingRemoteConfig checks them before writing,
 * TryGetPendingRemoteConfig checks them again on reading, and ClearPendingRemoteConfig removes
 * them. Clearing the configuration in use leaves the pending one alone, and the reverse.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.PlayerData;

// The cached remote configuration, its copy for the next launch, the choice of host, and versions.
public static partial class Prefs
{
    public const string CustomRemoteConfigVersionKey = "custom_remote_config_version";
    public const string SavedRemoteConfigDataKey = "configs";
    /// <summary>
    /// This key and the four after it form one set. Their texts name data already on players'
    /// devices, so changing one orphans what was stored under it.
    /// </summary>
    public const string PendingRemoteConfigDataKey = "pending_remote_config_data_v1";
    public const string PendingRemoteConfigVersionKey = "pending_remote_config_version_v1";
    public const string PendingRemoteConfigLanguageKey = "pending_remote_config_language_v1";
    public const string PendingRemoteConfigAppVersionKey = "pending_remote_config_app_version_v1";
    public const string PendingRemoteConfigBuildTypeKey = "pending_remote_config_build_type_v1";
    public const string ExchangeRatesKey = "ExchangeRates";

    /// <summary>What <see cref="LastSavedVersion"/> reads before the game has ever run.</summary>
    public const string FirstInstallVersion = "1.0.0";

    /// <summary>
    /// Finding, reading and clearing the pending set go through this list. A further value must be
    /// added here and also in the save, the read and IsComplete.
    /// </summary>
    private static readonly string[] PendingKeys =
    [
        PendingRemoteConfigDataKey, PendingRemoteConfigVersionKey, PendingRemoteConfigLanguageKey,
        PendingRemoteConfigAppVersionKey, PendingRemoteConfigBuildTypeKey,
    ];

    public static string SavedRemoteConfigData
    {
        // HasKey decides, so the default data is fetched only when nothing was saved; a saved
        // empty text is returned as it is.
        get => Plain.HasKey(SavedRemoteConfigDataKey) ? Plain.GetString(SavedRemoteConfigDataKey) : DefaultData.GetDefaultData();
        set => Plain.SetString(SavedRemoteConfigDataKey, value);
    }

    public static int CustomRemoteConfigVersion
    {
        get => Plain.GetInt(CustomRemoteConfigVersionKey);
        set => Plain.SetInt(CustomRemoteConfigVersionKey, value);
    }

    /// <summary>
    /// Each read parses the stored text into a new node. Changing that node alone stores nothing;
    /// it must be assigned back.
    /// </summary>
    public static JsonNode ExchangeRates
    {
        get
        {
            try
            {
                // Without a saved text this parses "{}", and a null result becomes an empty object
                // too, so callers never get null.
                return InvariantJson.Parse(Plain.GetString(ExchangeRatesKey, "{}")) ?? new JsonObject();
            }
            catch (JsonException e)
            {
                MyDebug.LogError($"Failed to parse saved exchange rates: {e}");
                return new JsonObject();
            }
        }
        set
        {
            try
            {
                // The text is made before the store is touched, so rates that cannot be serialized
                // leave the earlier ones in place.
                Plain.SetString(ExchangeRatesKey, value.ToJsonString());
            }
            catch (Exception e) when (e is ArgumentException or InvalidOperationException)
            {
                MyDebug.LogError($"Failed to serialize exchange rates: {e}");
            }
        }
    }

    /// <summary>
    /// The stored key differs from the property's name; changing it to match would lose the saved
    /// value.
    /// </summary>
    public static bool IsIranian
    {
        get => Plain.GetBool("is_persian");
        set => Plain.SetBool("is_persian", value);
    }

    /// <summary>
    /// The fallback of -1 matches no real month, so a first run differs from any current date. The
    /// year is stored separately and must be set along with it.
    /// </summary>
    public static int LastGeneratedUrlMonth
    {
        get => Plain.GetInt("LastGeneratedUrlMonth", -1);
        set => Plain.SetInt("LastGeneratedUrlMonth", value);
    }

    public static int LastGeneratedUrlYear
    {
        get => Plain.GetInt("LastGeneratedUrlYear", -1);
        set => Plain.SetInt("LastGeneratedUrlYear", value);
    }

    /// <summary>A day of the month.</summary>
    public static int LastURLRefreshDate
    {
        get => Plain.GetInt("LastURLRefreshDate", -1);
        set => Plain.SetInt("LastURLRefreshDate", value);
    }

    public static int GeneratedURLFailureCount
    {
        get => Encrypted.GetInt("GeneratedURLFailureCount");
        set => Encrypted.SetInt("GeneratedURLFailureCount", value);
    }

    public static string LastSavedVersion
    {
        get => Encrypted.GetString("LastSavedVersion", FirstInstallVersion);
        set => Encrypted.SetString("LastSavedVersion", value);
    }

    /// <summary>The version that promised <see cref="GameUpdateReward"/>. Older ones did not note theirs.</summary>
    public static string GameUpdateRewardVersion
    {
        get => Encrypted.GetString("GameUpdateRewardVersion");
        set => Encrypted.SetString("GameUpdateRewardVersion", value);
    }

    public static int GameUpdateReward
    {
        get => Encrypted.GetInt("GameUpdateReward");
        set => Encrypted.SetInt("GameUpdateReward", value);
    }

    public static void SetAndroidVersion(string version) => Encrypted.SetString("android_version", version);

    public static void SetIOSVersion(string version) => Encrypted.SetString("ios_version", version);

    public static void SetWindowsPhoneVersion(string version) => Encrypted.SetString("wp_version", version);

    /// <summary>
    /// Any key is enough, so leftovers of an incomplete set are reported too. With only the data
    /// key present this is true, while TryGetPendingRemoteConfig returns false.
    /// </summary>
    public static bool HasPendingRemoteConfig() => PendingKeys.Any(Plain.HasKey);

    public static bool TrySavePendingRemoteConfig(string? data, int version, string? language, string? appVersion, string? buildType)
    {
        // Refusing before the first write keeps an earlier pending configuration untouched.
        if (!IsComplete(data, version, language, appVersion, buildType))
            return false;

        Plain.SetString(PendingRemoteConfigDataKey, data);
        Plain.SetInt(PendingRemoteConfigVersionKey, version);
        Plain.SetString(PendingRemoteConfigLanguageKey, language);
        Plain.SetString(PendingRemoteConfigAppVersionKey, appVersion);
        Plain.SetString(PendingRemoteConfigBuildTypeKey, buildType);
        return true;
    }

    /// <summary>
    /// With a key missing, the results are empty texts and 0. If the final check fails they hold
    /// whatever was read, so use them only after true.
    /// </summary>
    public static bool TryGetPendingRemoteConfig(
        out string data, out int version, out string language, out string appVersion, out string buildType)
    {
        (data, version, language, appVersion, buildType) = ("", 0, "", "", "");
        if (!PendingKeys.All(Plain.HasKey))
            return false;

        data = Plain.GetString(PendingRemoteConfigDataKey);
        version = Plain.GetInt(PendingRemoteConfigVersionKey, -1);
        language = Plain.GetString(PendingRemoteConfigLanguageKey);
        appVersion = Plain.GetString(PendingRemoteConfigAppVersionKey);
        buildType = Plain.GetString(PendingRemoteConfigBuildTypeKey);
        return IsComplete(data, version, language, appVersion, buildType);
    }

    public static void ClearPendingRemoteConfig() => Array.ForEach(PendingKeys, Plain.DeleteKey);

    /// <summary>
    /// Afterwards SavedRemoteConfigData gives the default data again and ExchangeRates an empty
    /// object.
    /// </summary>
    public static void ClearRemoteConfigCache() =>
        Array.ForEach([SavedRemoteConfigDataKey, CustomRemoteConfigVersionKey, ExchangeRatesKey], Plain.DeleteKey);

    /// <summary>
    /// Version 0 is valid, -1 is not. Version 0 with "{}", "en", "1.2.0" and "release" passes; a
    /// language of " " fails the whole set.
    /// </summary>
    private static bool IsComplete(string? data, int version, string? language, string? appVersion, string? buildType) =>
        version >= 0 && !new[] { data, language, appVersion, buildType }.Any(string.IsNullOrWhiteSpace);
}
