namespace Quorvanta.Core.Configuration;

/// <summary>Where a local video may stand in for a rewarded ad.</summary>
public sealed record RewardedFallbackConfig
{
    public bool EnableOnIOS { get; set; }
    public bool EnableOnAndroid { get; set; }
    public bool EnableInEditor { get; set; }
}
