using System.Text.Json.Serialization;

namespace Quorvanta.Core.Configuration;

/// <summary>An offer that may be bound to a level, a span of time and a number of purchases.</summary>
public class ShopBundleItemModel : ShopItemModel
{
    public PurchaseLimitModel? PurchaseLimit { get; set; }

    /// <summary>The index of the level that must be unlocked.</summary>
    public int Level { get; set; }

    /// <summary>The zero date stands for "not set", here and in <see cref="StartAt"/>.</summary>
    public DateTime ExpireAt { get; set; }

    public DateTime StartAt { get; set; }
    public ShopBundleItemPopupModel? Popup { get; set; }

    [JsonIgnore]
    public bool HasStartDate => StartAt != default;

    [JsonIgnore]
    public bool HasExpireDate => ExpireAt != default;

    [JsonIgnore]
    public bool IsStarted => OfferClock.Since(StartAt) > TimeSpan.Zero;

    /// <summary>Also true without an expiry date.</summary>
    [JsonIgnore]
    public bool IsExpired => RemainingTime <= 0;

    /// <summary>Seconds until <see cref="ExpireAt"/>; negative once it has passed.</summary>
    [JsonIgnore]
    public double RemainingTime => -OfferClock.Since(ExpireAt).TotalSeconds;

    private protected bool IsOpen => IsOnSale && IsStarted && Prefs.MaxUnlockedLevel >= Level;

    private protected bool HasClaimsLeft => HasAvailableFreeClaim() && !HasReached(PurchaseLimit);

    private protected bool HasEnded => HasExpireDate && IsExpired;

    public bool HasValidFreeBundleConfiguration() => !(IsFree && RemoveAds);

    /// <summary>A free bundle without a limit of its own can be claimed once.</summary>
    public bool HasAvailableFreeClaim() =>
        !IsFree || PurchaseLimit is { ActiveLimit: true, LimitCount: >= 0 } || (!string.IsNullOrWhiteSpace(Uuid) && !WasPurchased);

    public override bool IsValid() => IsOpen && HasValidFreeBundleConfiguration() && HasClaimsLeft && !HasEnded;
}
