namespace Quorvanta.Core.Configuration;

public static class StoreAssets
{
    /// <summary>The base address of the web API, ending with a slash; empty when neither configuration nor settings name one.</summary>
    public static string ForooshgahPeyvand =>
        RemoteConfigController.Instance.ShopConfig?.Urls?.Api is { Length: > 0 } configured
            ? configured
            : App.Current.Settings.Get("Hosts.WebApi");
}
