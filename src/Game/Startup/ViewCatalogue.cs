using Quorvanta.Game.Chapters;
using Quorvanta.Game.Home;
using Quorvanta.Game.Options;
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Ending;
using Quorvanta.Game.Play.Extras;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Game.Rewards;
using static Quorvanta.Shell.ViewObject;

namespace Quorvanta.Game.Startup;

/// <summary>
/// Every view of the game. A screen is a component that builds its tree in <c>Build</c>; name it here in its placeholder's place.
/// </summary>
public static class ViewCatalogue
{
    public static IReadOnlyList<ViewObject> Views { get; } =
    [
        Main<SplashScreen>(SplashScreen.ViewName),
        Main<IntroScreen>("Intro"),
        Main<HomeController>("Home") with { LevelToPreload = 1 },
        Main<MainController>("Main") with { LevelToPreload = 1 },
        Main<Chapter>(Chapter.ViewName) with { LevelToPreload = 5 },
        Main<PlaceholderMain>("DailyStreak"),
        Main<PlaceholderMain>("DailyChallenge"),

        // Everywhere
        Panel<MessagePanel>("Message") with { LevelToPreload = 1 },
        Panel<ErrorToast>("ErrorToast") with { LevelToPreload = 1 },
        Panel<PlaceholderPanel>("Loading"),

        // Playing a level
        Panel<MainEnding>("Win") with { LevelToPreload = 1 },
        Panel<ExtraWordPanel>("ExtraWord"),
        Panel<GameplayTutorial>("TutorialPanel"),
        Panel<PlaceholderPanel>("GameplayBundleOffer"),

        // Home and the map
        Panel<MainTutorial>("HomeTutorial"),
        Panel<ChapterLevelsPanel>(ChapterLevelsPanel.ViewName),
        Panel<ClaimRewardPanel>(ClaimRewardPanel.ViewName) with { LevelToPreload = 5 },
        Panel<SettingPanel>("Settings"),
        Panel<SelectLanguagePanel>("SelectLanguage"),
        Panel<PlaceholderPanel>("RateGame"),
        Panel<PlaceholderPanel>("Criticism"),

        // Coins and offers
        Panel<PlaceholderPanel>("Shop"),
        Panel<PlaceholderPanel>("FreeCoin"),
        Panel<PlaceholderPanel>("BundlePopup"),
        Panel<PlaceholderPanel>("GiftPopup"),
        Panel<PlaceholderPanel>("Spinner"),
        Panel<PlaceholderPanel>("DoubleReward"),
        Panel<PlaceholderPanel>("RemoveAdsPopup"),
        Panel<PlaceholderPanel>("RemoveAdsOffer"),
        Panel<PlaceholderPanel>("FullBannerAd"),

        // The daily challenge
        Panel<PlaceholderPanel>("DailyChallengeTutorial"),
        Panel<PlaceholderPanel>("StreakTutorial"),
        Panel<PlaceholderPanel>("DailyChallengeExit"),
        Panel<PlaceholderPanel>("DailyChallengeFinish"),
        Panel<PlaceholderPanel>("ExtraTimeVideo"),

        // Account and friends
        Panel<PlaceholderPanel>("LoginPanel"),
        Panel<PlaceholderPanel>("AccountSignOutPanel"),
        Panel<PlaceholderPanel>("LoadLevel"),
        Panel<PlaceholderPanel>("Profile"),
        Panel<PlaceholderPanel>("Leaderboard"),
        Panel<PlaceholderPanel>("LeaderboardTutorial"),
        Panel<PlaceholderPanel>("FriendPanel"),
        Panel<PlaceholderPanel>("FriendProfilePanel"),
        Panel<PlaceholderPanel>("InviteFriends"),
        Panel<PlaceholderPanel>("ReferralCode"),
    ];
}
