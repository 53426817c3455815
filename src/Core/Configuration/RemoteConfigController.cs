using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>
/// Holds the configuration that tunes the game. It starts from the cached or built-in document, so no network is needed;
/// a fetched one replaces it section by section.
/// </summary>
public sealed partial class RemoteConfigController
{
    private readonly RemoteConfigFetcher _fetcher;
    private Action? _filled;
    private Action<bool>? _syncCompleted;

    public RemoteConfigController() => _fetcher = new RemoteConfigFetcher(this, new Experiments(this));

    /// <summary>A document was applied.</summary>
    public static event Action OnRemoteDataFill
    {
        add => Instance._filled += value;
        remove => Instance._filled -= value;
    }

    /// <summary>The newest start-up fetch has ended, with or without success.</summary>
    public static event Action<bool> OnDataSyncTryCompleted
    {
        add => Instance._syncCompleted += value;
        remove => Instance._syncCompleted -= value;
    }

    /// <summary>Until <see cref="EnsureInitialized"/> has run, its sections are empty models.</summary>
    public static RemoteConfigController Instance => App.Shared<RemoteConfigController>();

    /// <summary>The sections applied last are enough to start with.</summary>
    public static bool RemoteDataFill => Instance.IsStartupConfigReady;

    /// <summary>How the start-up fetch ended; null until it has.</summary>
    public static bool? ServerAnswer => Instance._fetcher.ServerAnswer;

    public bool IsStartupConfigReady { get; private set; }

    /// <summary>The country from which the server saw the last request come.</summary>
    public string RealTimeCountryCode { get; private set; } = "";

    internal static string LanguageContext =>
        string.IsNullOrWhiteSpace(LanguageHandler.CurrentLanguage) ? Prefs.Language : LanguageHandler.CurrentLanguage;

    /// <summary>Builds the sections' readers, which takes longer than reading them. For any thread.</summary>
    public static void WarmUp()
    {
        foreach (ConfigSection section in ConfigSection.All)
            ConfigJson.WarmUp(section.ModelType);
    }

    /// <summary>Once, when the game starts.</summary>
    public RemoteConfigController Start()
    {
        RemoteConfigCacheMigration.Run();
        EnsureInitialized();
        RevenueAnalytics.SetActiveRemoteConfigVersion(Prefs.CustomRemoteConfigVersion.ToString());
        return this;
    }

    /// <summary>Applies the cached document, then one that the last run kept for this launch, unless a configuration is in force.</summary>
    public bool EnsureInitialized()
    {
        if (IsStartupConfigReady)
            return true;

        try
        {
            if (HandleCustomRemoteConfigData(Prefs.SavedRemoteConfigData, invokeCallbacks: false))
            {
                ApplyPendingRemoteConfig();
                NotifyRemoteDataFill();
            }
        }
        catch (Exception e)
        {
            MyDebug.LogWarning($"RemoteConfig: local initialization failed: {e.Message}");
        }

        return IsStartupConfigReady;
    }

    /// <summary>Fetches the server's document and applies it. A fetch still under way is dropped.</summary>
    public void SyncWithRemote(CancellationToken cancellation)
    {
        EnsureInitialized();
        _fetcher.Sync(cancellation);
    }

    /// <summary>After a failed start-up fetch, tries once more and keeps the answer for the next launch.</summary>
    public bool RequestHomeRemoteConfigRetry() => _fetcher.RequestHomeRetry();

    /// <summary>Applies a document. Sections that it lacks, or has in an unusable form, stay as they are.</summary>
    public bool HandleCustomRemoteConfigData(string text, bool invokeCallbacks, int? remoteVersion = null)
    {
        JsonObject? document = ConfigJson.ParseDocument(text);
        var builtIn = new Lazy<JsonObject?>(() => ConfigJson.ParseDocument(DefaultData.GetDefaultData()));
        foreach (ConfigSection section in ConfigSection.All)
            _models[section.ModelType] = section.Resolve(document, _models.GetValueOrDefault(section.ModelType), builtIn);
        RestoreLocalOfferState();

        IsStartupConfigReady = HomeConfig is not null && ShopConfig is not null && UpdateConfig is not null;
        if (!IsStartupConfigReady)
        {
            MyDebug.LogError("RemoteConfig: startup settings are invalid in both local and default data.");
            return false;
        }

        SaveRemoteConfigData(builtIn);
        if (remoteVersion is { } version)
            Prefs.CustomRemoteConfigVersion = version;
        if (invokeCallbacks)
            NotifyRemoteDataFill();
        return true;
    }

    internal void NotifySyncCompleted(bool isSuccess) => Guard.RunEach(
        _syncCompleted, isSuccess, e => MyDebug.LogError(new InvalidOperationException("RemoteConfig: completion callback failed", e)));

    /// <summary>Takes over what a server's document says about the player rather than about the game.</summary>
    internal void ApplyMetadata(JsonObject document)
    {
        // Never taken back: a player in Iran may seem to be elsewhere for a day.
        if (ConfigJson.TextOf(document, "country") == WebsiteFinder.IranCountryCode)
            Prefs.IsIranian = true;
        RealTimeCountryCode = ConfigJson.TextOf(document, "country_realtime") ?? RealTimeCountryCode;
        if (document["exchange_rates"] is JsonObject rates)
            Prefs.ExchangeRates = rates;
    }

    private void NotifyRemoteDataFill() => Guard.RunEach(_filled, e => MyDebug.LogException(e));

    private void RestoreLocalOfferState()
    {
        OccasionalBundles.WelcomePack?.Initialize();
        SegmentBundles.Items?.ForEach(item => item.Initialize());
    }

    private void SaveRemoteConfigData(Lazy<JsonObject?> builtIn)
    {
        try
        {
            if ((ConfigJson.ParseDocument(Prefs.SavedRemoteConfigData) ?? builtIn.Value) is not { } cache)
                return;

            foreach (ConfigSection section in ConfigSection.All)
                cache[section.Key] = ConfigJson.Write(_models[section.ModelType], section.ModelType);
            Prefs.SavedRemoteConfigData = cache.ToJsonString();
        }
        catch (Exception e)
        {
            MyDebug.LogError($"RemoteConfig:SaveRemoteConfigData:Error {e}");
        }
    }

    private void ApplyPendingRemoteConfig()
    {
        if (!Prefs.HasPendingRemoteConfig())
            return;

        bool isComplete = Prefs.TryGetPendingRemoteConfig(
            out string text, out int version, out string language, out string appVersion, out string buildType);

        // Gone whatever comes of it: a copy that cannot be applied must not be met again at every start.
        Prefs.ClearPendingRemoteConfig();
        if (!isComplete)
            return;

        if (language == LanguageContext && appVersion == App.Current.Version && buildType == Utils.GetBuildType())
            ApplyPendingDocument(text, version);
        else
            MyDebug.Info("Pending remote config discarded because its language or build context changed.");
    }

    private void ApplyPendingDocument(string text, int version)
    {
        (string cachedText, int cachedVersion) = (Prefs.SavedRemoteConfigData, Prefs.CustomRemoteConfigVersion);
        try
        {
            if (!RemoteConfigRules.TryValidateRemoteConfigForNextLaunch(text, out int ownVersion, out string reason)
                || ownVersion != version)
            {
                MyDebug.LogWarning($"Pending remote config discarded: {(reason.Length > 0 ? reason : "version_mismatch")}.");
                return;
            }

            HandleCustomRemoteConfigData(text, invokeCallbacks: false, version);
            ApplyMetadata(ConfigJson.ParseDocument(text)!);
            MyDebug.Info($"Pending remote config version {version} applied on startup.");
        }
        catch (Exception e)
        {
            MyDebug.LogException(e);
            MyDebug.LogWarning("Pending remote config could not be applied and was discarded.");
            HandleCustomRemoteConfigData(cachedText, invokeCallbacks: false, cachedVersion);
        }
    }
}
