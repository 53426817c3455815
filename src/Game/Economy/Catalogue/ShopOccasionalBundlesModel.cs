/*
 * Adds an optional welcome pack to the inherited list of bundle offers.
 */
namespace Quorvanta.Game.Economy.Catalogue;

/// <summary>The configuration section "OccasionalBundles".</summary>
public sealed class ShopOccasionalBundlesModel : ShopBundlesModel
{
    public ShopWelcomeBackModel? WelcomePack { get; set; }
}
