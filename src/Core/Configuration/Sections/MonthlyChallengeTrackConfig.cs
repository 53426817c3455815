/*
 * Gathers the rules of one challenge track: calendar and time zone, attempts, extra time, entry,
 * stars, recovery and milestones. Values that are not set keep the defaults given here, and the
 * built-in tracks rely on them too. CalendarId is put in lower case when set; the other values are
 * stored as given, without a check.
 */
namespace Quorvanta.Core.Configuration;

/// <summary>One calendar of challenge days, with its rules and rewards.</summary>
public sealed record MonthlyChallengeTrackConfig
{
    public string TrackId { get; set; } = "";

    /// <summary>Months are stored under it, so its spelling must not matter.</summary>
    public string CalendarId { get; set => field = value.ToLowerInvariant(); } = "";

    public bool IsEnabled { get; set; } = true;
    public string Timezone { get; set; } = "UTC";
    /// <summary>
    /// The marker keeps a missing offset apart from a real 0. Test for it before any arithmetic,
    /// since it is int.MinValue.
    /// </summary>
    public int UtcOffsetMinutes { get; set; } = MonthlyChallengeConfigConstants.UnspecifiedUtcOffsetMinutes;
    public int DailyResetHour { get; set; }
    public string FirstDayOfWeek { get; set; } = "";
    /// <summary>
    /// The defaults agree with those of RetryPricing: four attempts for its four costs, and one
    /// free attempt for the leading 0. Change them together.
    /// </summary>
    public int MaxAttemptsPerDay { get; set; } = 4;
    public int FreeAttemptCount { get; set; } = 1;
    public int BaseGameplayDurationSeconds { get; set; } = 120;
    public int ExtraTimeDurationSeconds { get; set; } = 30;
    public bool ExtraTimeRewardedAdEnabled { get; set; } = true;
    public int ExtraTimeCoinCost { get; set; } = 100;
    public int MaxContinuesPerAttempt { get; set; } = 2;
    public bool FirstCurrentDayEntryFree { get; set; } = true;
    public bool CalendarRewardedAdEntryEnabled { get; set; } = true;
    public bool CalendarRewardedAdEntryLimitEnabled { get; set; }
    /// <summary>
    /// Starts at 0 with the limit switched off, so set both when turning the limit on.
    /// </summary>
    public int MaxCalendarRewardedAdEntriesPerDay { get; set; }
    public int FailedRetryCoinCost { get; set; } = 100;
    public int CompletionCoinReward { get; set; } = 100;
    /// <summary>
    /// Rises to 1 and has as many entries as StarCoinRewards below.
    /// </summary>
    public List<double> StarProgressThresholds { get; set; } = [0.33, 0.66, 1];
    public List<int> StarCoinRewards { get; set; } = [10, 20, 40];
    public bool CompletedDayReplayEnabled { get; set; }
    public bool LostDayRecoveryEnabled { get; set; }
    public int RecoveryCost { get; set; }
    public int RecoveryLimitPerMonth { get; set; }
    public string InProgressRecoveryPolicy { get; set; } = "KeepAttemptConsumedAndMarkFailed";
    public MonthlyChallengeRetryPricingConfig RetryPricing { get; set; } = new();
    public List<MonthlyChallengeRewardMilestoneConfig> RewardMilestones { get; set; } = [];
    public List<string> ChallengeContentPool { get; set; } = [];
    public List<string> FeatureFlags { get; set; } = [];
}
