/*
 * Holds one network's app key and a key per ad format; unset keys are empty, not null.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>The keys of one advertising network.</summary>
public sealed record IRMediationConfig
{
    public string AppKey { get; set; } = "";
    public string BannerKey { get; set; } = "";
    public string InterstitialKey { get; set; } = "";
    public string RewardedKey { get; set; } = "";
}
