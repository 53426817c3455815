namespace Quorvanta.Core.Configuration;

public static class StoreAssets
{
    /// <summary>The base address of the web API, ending with a slash; empty when neither settings nor configuration name one.</summary>
    public static string ForooshgahPeyvand
    {
        get
        {
            string? address = App.Current.Settings.Get("Hosts.WebApi");
            if (address.Length == 0)
                address = RemoteConfigController.Instance.ShopConfig?.Urls?.Api;
            return string.IsNullOrEmpty(address) ? "" : address.TrimEnd('/') + "/";
        }
    }
}
