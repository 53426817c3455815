namespace Quorvanta.Core.Configuration;

/// <summary>When advertising starts, and how often it may interrupt.</summary>
public sealed record AdsConfig
{
    public int LevelToShowRemoteAd { get; set; }
    public int LevelToShowInterstitial { get; set; }

    /// <summary>In seconds.</summary>
    public int InterstitialAdsTimeInterval { get; set; }

    public int DailyInterstitialCap { get; set; }
    public List<LevelIntervalRule> LevelIntervalRules { get; set; } = [];
    public bool IsBannerAdEnable { get; set; }
    public int LevelToShowBanner { get; set; }
    public int LevelToShowRewardedVideo { get; set; }
    public int InGameRvCoin { get; set; }
    public int DailyInGameRvCap { get; set; }

    /// <summary>The number of the level from which a video is offered for coins.</summary>
    public int FirstLevelWithCoinVideos => InGameRvCoin > 0 && DailyInGameRvCap > 0 ? LevelToShowRewardedVideo : int.MaxValue;

    public bool DoubleSpinnerRewardVideo { get; set; }
    public double RewardedAdLoadTimeoutSeconds { get; set; } = 5;
    public RewardedFallbackConfig? RewardedFallback { get; set; }
    public IRMediationConfig TapsellSettings { get; set; } = new();
    public IRMediationConfig AdiverySettings { get; set; } = new();
}
