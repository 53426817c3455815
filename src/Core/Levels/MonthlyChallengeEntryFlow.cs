namespace Quorvanta.Core.Levels;

/// <summary>How an attempt was entered.</summary>
public enum MonthlyChallengeEntryFlow { FreeCalendar, RewardedCalendarAd, FailedEndingRewardedRetry }
