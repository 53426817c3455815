namespace Quorvanta.Game.Challenge;

public enum MonthlyChallengeDayState
{
    FutureLocked,
    AvailableFree,
    RequiresRewardedAd,
    InProgress,
    Completed,
    Lost,
    Unavailable,

    /// <summary>The open day that the calendar proposes once today is completed.</summary>
    SuggestedPreviousIncomplete,
}
