namespace Quorvanta.Game.Challenge.Timed;

/// <summary>How much time one play has, and on what terms it gets more. Without an attempt the general settings hold.</summary>
public sealed class TimeAllowance(MonthlyChallengeAttemptContext? attempt, IInternetConnectivityService connectivity)
{
    public const int UsualSeconds = 120;

    public int ContinuesUsed { get; set; }

    public int BaseSeconds => attempt?.BaseGameplayDurationSeconds ?? UsualSeconds;

    public int ExtraSeconds => attempt?.ExtraTimeDurationSeconds ?? (int)MathF.Round((float)General.DailyChallengeExtraTime);

    /// <summary>0 when time is not for sale.</summary>
    public int CoinCost => attempt?.ExtraTimeCoinCost ?? 0;

    public bool IsAdAvailable => connectivity.NetworkStatus > NetworkStatus.NoInternet
        && (attempt?.ExtraTimeRewardedAdEnabled ?? General.IsDailyChallengeExtraTimeEnabled);

    public bool IsExtraTimeAvailable =>
        ContinuesUsed < (attempt?.MaxContinuesPerAttempt ?? int.MaxValue) && ExtraSeconds > 0 && (IsAdAvailable || CoinCost > 0);

    private static DailyChallengeConfigModel General => RemoteConfigController.Instance.DailyChallengeConfig;
}
