/*
 * Gathers what the game knows of the player, the device and the build into one flat JSON object.
 * Collect reads the app, the preferences and the install state afresh on each call, then adds two
 * entries for each supported language.
 */
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;

namespace Quorvanta.Core.Configuration;

/// <summary>The facts about player and device by which the configuration server chooses what to send.</summary>
internal static class PlayerProperties
{
    /// <summary>
    /// The caller gets a new object each time and may add to it or place it in a larger document; a
    /// JsonNode can have only one parent.
    /// </summary>
    public static JsonObject Collect()
    {
        App app = App.Current;
        // Counts and flags go in as text, so 50 coins are sent as "50" and not as a number.
        var properties = new JsonObject
        {
            ["language"] = LanguageHandler.CurrentLanguage,
            ["platform"] = DeviceFacts.Platform,
            ["os_version"] = app.Device.OperatingSystem,
            ["device_model"] = app.Device.Model,
            ["device_name"] = app.Device.Name,
            ["device_type"] = app.Device.DeviceClass,
            ["device_unique_id"] = App.Shared<DeviceIdentity>().Id,
            ["version"] = app.Version,
            ["latest_install_date"] = Prefs.NewFirstOpenTime,
            ["engine_version"] = RuntimeInformation.FrameworkDescription,
            ["devmode"] = Flag(Prefs.IsDeveloper),
            ["playfab_id"] = Prefs.FullPlayFabId,
            ["coins"] = Prefs.Coins.ToString(),
            ["purchased_coins"] = Prefs.PurchasedCoins.ToString(),
            ["score"] = Prefs.TotalScoreOfAllLanguages.ToString(),
            ["build"] = Utils.GetBuildNumber(),
            ["build_type"] = Utils.GetBuildType(),
            ["new_shop"] = Flag(Prefs.IsNewShopAvailable),
            ["rewarded_ads_completed"] = Prefs.RewardedAdWatched.ToString(),
            ["user_display_name"] = Prefs.UserDisplayName,
            ["username"] = Prefs.Username,
            ["user_avatar"] = Prefs.UserAvatar,
            ["user_is_cloud_linked"] = Flag(Prefs.IsLinkedToCloud),
            [Experiments.AssignmentKey] = Experiments.LastExperimentId,
            ["fb_notification_token"] = Prefs.RemoteMessageToken,
            ["installation_build"] = AnalyticsInstallState.InstallationBuild,
            ["installation_version"] = AnalyticsInstallState.InstallationVersion,
        };
        foreach (string language in LanguageHandler.SupportedLanguages)
        {
            string name = language.ToLowerInvariant();
            properties[$"dailystrike_{name}"] = "0";
            properties[$"level_{name}"] = Prefs.GetMainLevel(language).ToString();
        }

        return properties;
    }

    private static string Flag(bool isSet) => isSet ? "1" : "0";
}
