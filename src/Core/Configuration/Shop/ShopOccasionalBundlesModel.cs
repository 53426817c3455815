namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "OccasionalBundles".</summary>
public sealed class ShopOccasionalBundlesModel : ShopBundlesModel
{
    public ShopWelcomeBackModel? WelcomePack { get; set; }
}
