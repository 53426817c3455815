namespace Quorvanta.Game.Ads;

/// <summary>
/// The places that offer an ad. A <see cref="Rewards.VideoContainView"/> gives its member's name to the <see cref="AdManager"/> as the
/// placement; everyone else names the placement in words of its own.
/// </summary>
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
