using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>One named part of the configuration document: its model, what makes it usable, and what stands in when nothing is.</summary>
/// <param name="rule">What <paramref name="isValid"/> asks for, as the log tells whoever wrote the section.</param>
internal sealed class ConfigSection(string key, Type modelType, Func<object, bool> isValid, string rule, Func<object?> lastResort)
{
    private const string BundleRule =
        "each bundle needs Id and Uuid, and a Price and CurrencyCode; one that IsFree has a Price of 0 and leaves the ads";

    // The game does not start without these three, so nothing stands in for them.
    public static ConfigSection Home { get; } = Checked<HomeSceneConfig>(
        "HomeConfig", RemoteConfigRules.IsHomeConfigValid,
        "each language needs a Name, is one of the game's and is listed once; one at least has IsEnable", () => null);
    public static ConfigSection Update { get; } = Checked<UpdateConfig>(
        "UpdateConfig", config => config.IsValid(),
        "versions are written as 5.0.0, and one above 0.0.0 needs a whole address as Link", () => null);
    public static ConfigSection Shop { get; } = Checked<ShopDataModel>(
        "ShopConfig", RemoteConfigRules.IsShopConfigValid,
        "it needs StoreInfo and Urls, and what is sold an Id, a Price and a CurrencyCode; what IsFree has a Price of 0", () => null);

    public static IReadOnlyList<ConfigSection> All { get; } =
    [
        Plain<AdsConfig>("AdsSystemConfig"),
        Plain<BannersConfig>("Banners"),
        Plain<DialogsConfig>("Dialogs"),
        Home,
        Checked<InGameCurrenciesConfig>(
            "InGameCurrencies",
            GameplayDataValidator.IsValidInGameCurrenciesConfig,
            "WheelOfFortune has eight prizes, the two prize ranges have entries, each with a higher Value than the one before, "
                + "and no amount is below 0 or above a million",
            GameplayDataValidator.CreateSafeInGameCurrenciesConfig),
        Plain<DailyChallengeConfigModel>("DailyChallengeConfig"),
        Checked("MonthlyChallengeConfig", _ => true, "", MonthlyChallengeConfigDefaults.Create),
        Plain<MainGameConfigModel>("MainGameConfig"),
        Update,
        Plain<NotificationsConfig>("Notifications"),
        Shop,
        Checked<StaticBundlesModel>("StaticBundles", ShopConfigValidator.IsValidBundles, BundleRule, () => new()),
        Checked<ShopOccasionalBundlesModel>("OccasionalBundles", ShopConfigValidator.IsValidOccasionalBundles, BundleRule, () => new()),
        Checked<ShopSegmentBundlesModel>(
            "SegmentBundles", ShopConfigValidator.IsValidSegmentBundles, $"{BundleRule}; each needs a SpenderType too", () => new()),
        Plain<ShareConfig>("ShareBtnsConfig"),
        Plain<ThemeConfig>("ThemeConfig"),
        Plain<LevelsInfoConfig>("LevelsInfo"),
        Plain<PlayFabConfig>("PlayFabConfig"),
        Plain<RemoteConfigSetting>("ForcedRemoteConfigSetting"),
        Plain<WeeklyLeaderboardConfig>("WeeklyLeaderboardConfig"),
        Plain<RewardedHintConfig>("RewardedHintConfig"),
        Plain<MediationConfig>("MediationConfig"),
        Checked<NetworkConfig>(
            "NetworkConfig", RemoteConfigRules.IsNetworkConfigValid,
            "without an address to ask, the game would take itself to be offline", () => new()),
        Plain<HapticConfig>("HapticConfig"),
        Checked<SpenderSegmentation>(
            "SpenderSegmentation", ShopConfigValidator.IsValidSpenderSegmentation,
            "each entry needs a SpenderType and more PurchasedCoins than the one before", () => new()),
    ];

    public string Key => key;

    public Type ModelType => modelType;

    /// <summary>The first usable one of: the document's section, the model held so far, the built-in section, the last resort.</summary>
    public object? Resolve(JsonObject? document, object? held, Lazy<JsonObject?> builtIn) =>
        TryReadConfig(document) ?? (held is not null && isValid(held) ? held : TryReadConfig(builtIn.Value)) ?? lastResort();

    /// <summary>Null when the document lacks the section or, which is logged, has an unusable one.</summary>
    public object? TryReadConfig(JsonObject? document)
    {
        if (document?[key] is not { } node)
            return null;

        string objection = "section is not an object";
        if (node is JsonObject)
        {
            try
            {
                if (ConfigJson.Read(node, modelType) is { } model && isValid(model))
                    return model;
                objection = $"failed validation: {rule}";
            }
            catch (Exception e)
            {
                objection = $"{e.GetType().Name}: {e.Message}";
            }
        }

        MyDebug.LogError($"RemoteConfig:{key}:Rejected {objection}");
        return null;
    }

    /// <summary>For a document that has just come in. The cached one is written from the models, and has none.</summary>
    public static void ReportUnknownEntries(JsonObject document)
    {
        foreach (ConfigSection section in All)
        {
            // An entry that stands twice throws here; when the section is applied, the last one counts.
            Guard.Run(Report, failure => MyDebug.LogWarning($"RemoteConfig:{section.Key}: {failure.Message}"));

            void Report()
            {
                foreach (string entry in ConfigJson.FindUnknownEntries(document[section.Key], section.ModelType))
                    MyDebug.LogWarning($"RemoteConfig:{section.Key}: {entry} is unknown");
            }
        }
    }

    private static ConfigSection Plain<T>(string key) where T : class, new() => new(key, typeof(T), _ => true, "", () => new T());

    private static ConfigSection Checked<T>(string key, Func<T, bool> isValid, string rule, Func<T?> lastResort) where T : class =>
        new(key, typeof(T), model => isValid((T)model), rule, lastResort);
}
