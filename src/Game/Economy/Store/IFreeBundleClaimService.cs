namespace Quorvanta.Game.Economy.Store;

/// <summary>Hands out the bundles that the catalogue gives away.</summary>
public interface IFreeBundleClaimService
{
    /// <summary>The bundle with this id has been claimed.</summary>
    event Action<string>? Claimed;

    FreeBundleClaimResult TryClaim(ShopBundleItemModel? bundle, Vector2? origin = null);
}
