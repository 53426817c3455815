using System.Globalization;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>What a document must hold for the game to start with it. It comes from outside, so its lists may hold nulls.</summary>
internal static class RemoteConfigRules
{
    public static bool IsHomeConfigValid(HomeSceneConfig config)
    {
        List<LanguageModelConfig> languages = config.Languages.LanguageList;
        return languages.TrueForAll(entry =>
                entry is not null && !string.IsNullOrWhiteSpace(entry.Name) && LanguageHandler.SupportedLanguages.Contains(entry.Language))
            && languages.Exists(entry => entry.IsEnable)
            && languages.DistinctBy(entry => entry.Language).Count() == languages.Count;
    }

    public static bool IsShopConfigValid(ShopDataModel config) =>
        config is { StoreInfo: not null, Urls: not null }
        && (config.ShopRemoveAds is null || IsPayable(config.ShopRemoveAds))
        && (config.CoinItems ?? []).TrueForAll(IsPayable);

    /// <summary>One address at least is asked.</summary>
    public static bool IsNetworkConfigValid(NetworkConfig config) =>
        (config.ConnectionType() == NetworkConnectionType.International ? [] : config.DomesticUrls)
        .Concat(config.ConnectionType() == NetworkConnectionType.Domestic ? [] : config.InternationalUrls)
        .Any(url => Uri.TryCreate(url, UriKind.Absolute, out _));

    public static int? VersionOf(JsonObject document) =>
        int.TryParse(ConfigJson.TextOf(document, "version"), NumberStyles.Integer, CultureInfo.InvariantCulture, out int version)
            ? version
            : null;

    /// <summary>A document kept for the next launch gets no fallback: it must bring the start-up sections itself.</summary>
    public static bool TryValidateRemoteConfigForNextLaunch(string text, out int version, out string failureReason)
    {
        JsonObject? document = ConfigJson.ParseDocument(text);
        version = (document is null ? null : VersionOf(document)) ?? -1;
        failureReason =
            document is null ? "invalid_json"
            : version < 0 ? "missing_or_invalid_version"
            : ConfigSection.Home.TryReadConfig(document) is null ? "missing_or_invalid_home_config"
            : ConfigSection.Shop.TryReadConfig(document) is null ? "missing_or_invalid_shop_config"
            : ConfigSection.Update.TryReadConfig(document) is null ? "missing_or_invalid_update_config"
            : "";
        return failureReason.Length == 0;
    }

    /// <summary>The store knows what it sells by its id.</summary>
    private static bool IsPayable(ShopItemModel? item) =>
        item is not null
        && (!item.IsEnabled || (item.HasValidPaymentConfiguration() && (item.IsFree || !string.IsNullOrWhiteSpace(item.Id))));
}
