using System.Text.Json.Serialization;

namespace Quorvanta.Core.Configuration;

/// <summary>A timed offer whose window opens when the player could first see it.</summary>
public class ShopRecurringItemModel : ShopBundleItemModel
{
    public double LastPurchaseLimitHour { get; set; }

    /// <summary>How long the window stays open.</summary>
    public double CooldownTimeHour { get; set; }

    [JsonIgnore]
    public bool IsActivated { get; private set; }

    [JsonIgnore]
    public string ActivationKey => "Activated_" + Uuid;

    [JsonIgnore]
    public string ExpirationKey => OfferClock.ExpiryKey(Uuid);

    /// <summary>False while the window is open, and before it was ever opened.</summary>
    [JsonIgnore]
    public bool HasWindowClosed =>
        OfferClock.ReadExpiry(ExpirationKey, CooldownTimeHour) is { } end && OfferClock.Since(end) > TimeSpan.Zero;

    /// <summary>Takes up the window that this device has opened before.</summary>
    public void Initialize()
    {
        IsActivated = App.Current.Store.Plain.GetInt(ActivationKey) == 1;
        if (OfferClock.ReadExpiry(ExpirationKey, CooldownTimeHour) is { } expiry)
        {
            ExpireAt = expiry;
            MarkActivated();
        }
    }

    public sealed override bool IsValid() => IsValid(activeWhenCheck: true);

    /// <param name="activeWhenCheck">False asks without opening the window.</param>
    public virtual bool IsValid(bool activeWhenCheck)
    {
        if (!IsOpen || !HasClaimsLeft)
            return false;
        ExpireAt = OfferClock.Recheck(ExpireAt, ExpirationKey, CooldownTimeHour);
        if (activeWhenCheck && !IsActivated)
            Activate();
        return !HasEnded;
    }

    private void Activate()
    {
        MarkActivated();
        if (CooldownTimeHour > 0)
            ExpireAt = OfferClock.OpenWindow(ExpirationKey, CooldownTimeHour);
    }

    private void MarkActivated()
    {
        IsActivated = true;
        App.Current.Store.Plain.SetInt(ActivationKey, 1);
    }
}
