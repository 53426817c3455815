/*
 * Grants the coins of a free bundle once its checks pass, marks it as purchased, then raises
 * Claimed. Refusals and exceptions from the grant come back as reason codes.
 */
namespace Quorvanta.Game.Economy.Store;

public sealed class FreeBundleClaimService(ICoinGrantFlow coinGrantFlow) : IFreeBundleClaimService
{
    private readonly HashSet<string> _claimsInProgress = [];

    public event Action<string>? Claimed;

    public FreeBundleClaimResult TryClaim(ShopBundleItemModel? bundle, Vector2? origin = null)
    {
        if (bundle is null)
            return new("bundle_not_found");
        if (ReasonToRefuse(bundle) is { } reason)
            return new(reason);
        // Add returns false for a Uuid already in the set, so a second claim made while the first
        // is still granting pays nothing.
        if (!_claimsInProgress.Add(bundle.Uuid))
            return new("claim_in_progress");

        try
        {
            // The grant comes first: if it throws, the bundle is not marked as purchased.
            coinGrantFlow.Grant(bundle.Coin, origin, $"Free bundle {bundle.Id}", "FreeBundle");
            ShopRemoteConfigUtils.SetItemPurchased(bundle.Uuid);
        }
        catch (Exception failure)
        {
            MyDebug.LogException(failure, $"Free bundle claim failed: {bundle.Id}");
            return new("claim_exception");
        }
        finally
        {
            _claimsInProgress.Remove(bundle.Uuid);
        }

        // Raised after the Uuid is released, and a failing listener is only logged, since the
        // coins are already granted.
        Guard.RunEach(Claimed, bundle.Id, failure => MyDebug.LogError($"Free bundle claim callback failed for {bundle.Id}: {failure}"));
        return new(FailureReason: null);
    }

    /// <summary>
    /// The first matching arm wins, so a free bundle with a blank Id and zero coins reports its
    /// identity, not its coins. Null lets the claim go on.
    /// </summary>
    private static string? ReasonToRefuse(ShopBundleItemModel bundle) => bundle switch
    {
        { IsFree: false } => "bundle_is_not_free",
        _ when !bundle.HasValidPaymentConfiguration() => "invalid_payment_configuration",
        _ when !bundle.HasValidFreeBundleConfiguration() => "free_bundle_cannot_remove_ads",
        _ when string.IsNullOrWhiteSpace(bundle.Id) || string.IsNullOrWhiteSpace(bundle.Uuid) => "invalid_bundle_identity",
        { Coin: <= 0 } => "invalid_entitlement",
        _ when !bundle.IsValid() || !bundle.HasAvailableFreeClaim() => "bundle_unavailable",
        _ => null,
    };
}
