namespace Quorvanta.Core.Configuration;

/// <summary>A pack of coins.</summary>
public sealed class CoinItemModel : ShopItemModel
{
    /// <summary>The waiting time of a pack that never comes back.</summary>
    public const int Never = -1;

    public PurchaseLimitModel? PurchaseLimit { get; set; }

    /// <summary>A used-up pack that will come back stays listed, with a countdown.</summary>
    public override bool IsValid() =>
        IsOnSale
        && (PurchaseLimit is not { ActiveLimit: true } limit
            || (RemainingTimeToActive() != Never && Prefs.MaxUnlockedLevel + 1 >= limit.LevelToShow));

    /// <summary>Seconds until the pack can be had again: 0 for now, or <see cref="Never"/>.</summary>
    public int RemainingTimeToActive()
    {
        if (PurchaseLimit is not { } limit || !HasReached(limit))
            return 0;
        return limit.ResetInterval > 0 ? ShopRemoteConfigUtils.RemainingTimeToActiveItem(Uuid, limit.ResetInterval) : Never;
    }

    /// <summary>Whether the next free claim needs a rewarded video.</summary>
    public bool ClaimByAd() =>
        IsFree
        && PurchaseLimit is { FreeToAdThreshold: not 0 } limit
        && ShopRemoteConfigUtils.CountOfItemPurchased(Uuid, limit.ResetInterval) >= limit.FreeToAdThreshold - 1;

    /// <summary>Whether the pack can be claimed now, for nothing and without a video.</summary>
    public bool IsActiveFreeItem() => IsValid() && IsFree && !ClaimByAd() && RemainingTimeToActive() == 0;
}
