namespace Quorvanta.Core.Configuration;

/// <summary>An offer for one spender segment. It is valid only inside a window, and windows come again.</summary>
public sealed class ShopSegmentItemModel : ShopBundleItemModel
{
    public string? SpenderType { get; set; }

    /// <summary>The quiet time after any purchase, and after a missed window.</summary>
    public double LastPurchaseLimitHour { get; set; }

    /// <summary>How long a window stays open.</summary>
    public double CooldownTimeHour { get; set; }

    private string ExpirationKey => OfferClock.ExpiryKey(Id);

    private bool CanBeActive => CooldownTimeHour > 0 && IsOpen && (WasPurchased || HasBeenQuietSince(ExpireAt));

    /// <summary>Takes up the window that this device has opened before.</summary>
    public void Initialize() => ExpireAt = OfferClock.ReadExpiry(ExpirationKey, CooldownTimeHour) ?? ExpireAt;

    public bool IsPlayerSegment(string playerSegment) => playerSegment == SpenderType;

    public bool IsValid(string playerSegment) => IsPlayerSegment(playerSegment) && IsValid();

    public override bool IsValid()
    {
        ExpireAt = OfferClock.Recheck(ExpireAt, ExpirationKey, CooldownTimeHour);
        return IsOpen && !IsExpired && !WasPurchased;
    }

    /// <summary>Whether the offer is on, after opening a new window if one is due.</summary>
    public bool CheckAndActiveBundle(out bool firstActive)
    {
        firstActive = false;
        if (IsValid())
            return true;
        if (!CanBeActive || !HasBeenQuietSince(new DateTime(Prefs.LastPurchaseTime)))
            return false;

        ShopRemoteConfigUtils.RemovePurchasedItem(Uuid);
        ExpireAt = OfferClock.OpenWindow(ExpirationKey, CooldownTimeHour);
        firstActive = true;
        return true;
    }

    private bool HasBeenQuietSince(DateTime moment) => OfferClock.Since(moment).TotalHours >= LastPurchaseLimitHour;
}
