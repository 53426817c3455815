namespace Quorvanta.Core.DeepLinks;

/// <summary>The section "DeepLinks" of the settings.</summary>
/// <param name="EnableAppMetricaAndroid">The desktop's switch too.</param>
/// <param name="AppMetricaApiKey">That of "Analytics": the service is activated once, for both.</param>
public sealed record DeepLinkSettings(
    bool EnableAppLinkDeepLinks, bool LogReceivedLinks, bool EnableAppMetricaAndroid, bool AppMetricaEnableLogging, string AppMetricaApiKey)
{
    public static DeepLinkSettings From(Settings settings) => new(
        settings.GetBool("DeepLinks.EnableAppLinkDeepLinks", true),
        settings.GetBool("DeepLinks.LogReceivedLinks"),
        settings.GetBool("DeepLinks.EnableAppMetricaAndroid", true),
        settings.GetBool("DeepLinks.AppMetricaEnableLogging"),
        settings.Get("Analytics.AppMetricaApiKey").Trim());
}
