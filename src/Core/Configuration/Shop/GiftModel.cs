using System.Text.Json.Serialization;

namespace Quorvanta.Core.Configuration;

/// <summary>Coins that every player may claim once. The zero date stands for "no bound".</summary>
public sealed class GiftModel
{
    public string GiftId { get; set; } = "";
    public int Coin { get; set; }
    public string? TitleKey { get; set; }
    public string? CoverKey { get; set; }
    public bool IsEnabled { get; set; }
    public DateTime StartAt { get; set; }
    public DateTime ExpireAt { get; set; }

    [JsonIgnore]
    public bool HasStartDate => StartAt != default;

    [JsonIgnore]
    public bool HasExpireDate => ExpireAt != default;

    [JsonIgnore]
    public bool IsStarted => OfferClock.Since(StartAt) > TimeSpan.Zero;

    [JsonIgnore]
    public bool IsExpired => HasExpireDate && RemainingTime <= 0;

    /// <summary>Seconds until <see cref="ExpireAt"/>; negative once it has passed.</summary>
    [JsonIgnore]
    public double RemainingTime => -OfferClock.Since(ExpireAt).TotalSeconds;

    [JsonIgnore]
    public bool IsValid => IsEnabled && Coin > 0 && IsStarted && !IsExpired && !Prefs.IsClaimedGift(GiftId);
}
