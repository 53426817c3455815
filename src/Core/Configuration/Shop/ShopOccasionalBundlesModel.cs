namespace Quorvanta.Core.Configuration;

/// <summary>The configuration section "OccasionalBundles".</summary>
public sealed class ShopOccasionalBundlesModel : ShopBundlesModel
{
    public ShopWelcomeBackModel? WelcomePack { get; set; }

    // The shop shows the welcome pack only once its time limit is running; it never starts that limit itself.
    public override ShopBundleItemModel? FindForShop() =>
        WelcomePack?.IsValid(activeWhenCheck: false) == true ? WelcomePack : base.FindForShop();
}
