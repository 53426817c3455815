namespace Quorvanta.Game.Ads;

/// <summary>The places that offer an ad. A member's name is the placement that the <c>AdManager</c> is given.</summary>
public enum AdPlace
{
    InMap,
    InGame,
    DailyChallenge,
    SpinnerForDouble,
    FreeCoin,
    LeaderBoard,
    OfferAction,
    Win,
    SeasonEndPrize,
    SpinnerForSpinAgain,
    SpecialRewardVideo,
    ExtraTime,
    RvHint,
    BottomBanner,
    Unknown,
}
