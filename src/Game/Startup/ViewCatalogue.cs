/*
 * Lists the views as data, so that a view is declared by one entry instead of code of its own.
 * Each entry ties a component type to a name from ViewNames, through the Main or Panel factory
 * that the static import of ViewObject brings in. The start-up code shows views by these names:
 * the splash with ShowMain, the message with ShowPanel. A name and its component therefore belong
 * together: StartupSequence shows ViewNames.Message and then gets a MessagePanel from the view's
 * object, so that entry must keep this component type.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Ads.House;
using Quorvanta.Game.Challenge.CalendarScreen;
using Quorvanta.Game.Challenge.Timed;
using Quorvanta.Game.Chapters;
using Quorvanta.Game.Economy.Store;
using Quorvanta.Game.Feedback;
using Quorvanta.Game.Home;
using Quorvanta.Game.Leaderboard;
using Quorvanta.Game.LiveOps;
using Quorvanta.Game.LiveOps.Wheel;
using Quorvanta.Game.Notifications;
using Quorvanta.Game.Options;
using Quorvanta.Game.Play;
using Quorvanta.Game.Play.Ending;
using Quorvanta.Game.Play.Extras;
using Quorvanta.Game.Play.Tutorials;
using Quorvanta.Game.Privacy;
using Quorvanta.Game.Rewards;
using Quorvanta.Game.Sharing;
using Quorvanta.Game.Shop;
using static Quorvanta.Shell.ViewObject;

namespace Quorvanta.Game.Startup;

/// <summary>
/// Every view of the game. A screen is a component that builds its tree in <c>Build</c>.
/// </summary>
public static class ViewCatalogue
{
    /// <summary>
    /// Built once, when the class is initialised, and read-only for callers; later reads return the
    /// same list. The names often differ from the component types, so look up an entry by its
    /// ViewNames member: Criticism is the FeedbackPanel, Prize the ClaimRewardPanel and
    /// ExtraTimeVideo the DailyChallengeTimeOut. Where an entry has a with expression, it sets
    /// LevelToPreload on a copy of what the factory returned: 5 for Chapter and Prize, 1 for Home,
    /// Main, Message, ErrorToast and Win. The other entries keep the value that the factory gives
    /// them.
    /// </summary>
    public static IReadOnlyList<ViewObject> Views { get; } =
    [
        Main<SplashScreen>(ViewNames.SplashScreen),
        Main<IntroScreen>(ViewNames.Intro),
        Main<HomeController>(ViewNames.Home) with { LevelToPreload = 1 },
        Main<MainController>(ViewNames.Main) with { LevelToPreload = 1 },
        Main<Chapter>(ViewNames.Chapter) with { LevelToPreload = 5 },
        Main<MonthlyChallengePanelController>(ViewNames.DailyStreak),
        Main<DailyChallengeController>(ViewNames.DailyChallenge),

        // Everywhere
        Panel<MessagePanel>(ViewNames.Message) with { LevelToPreload = 1 },
        Panel<ErrorToast>(ViewNames.ErrorToast) with { LevelToPreload = 1 },
        Panel<ShareSheet>(ViewNames.ShareSheet),
        Panel<LoadingPanel>(ViewNames.Loading),
        Panel<NotificationPermissionPanel>(ViewNames.NotificationPermission),

        // Playing a level
        Panel<MainEnding>(ViewNames.Win) with { LevelToPreload = 1 },
        Panel<ExtraWordPanel>(ViewNames.ExtraWord),
        Panel<GameplayTutorial>(ViewNames.TutorialPanel),
        Panel<GameplayBundleOffer>(ViewNames.GameplayBundleOffer),

        // Home and the map
        Panel<MainTutorial>(ViewNames.HomeTutorial),
        Panel<ChapterLevelsPanel>(ViewNames.Levels),
        Panel<ClaimRewardPanel>(ViewNames.Prize) with { LevelToPreload = 5 },
        Panel<SettingPanel>(ViewNames.Settings),
        Panel<SelectLanguagePanel>(ViewNames.SelectLanguage),
        Panel<PrivacyConsentPanel>(ViewNames.PrivacyConsent),
        Panel<RateUsPanel>(ViewNames.RateGame),
        Panel<FeedbackPanel>(ViewNames.Criticism),

        // Coins and offers
        Panel<ShopPanel>(ViewNames.Shop),
        Panel<TestPurchasePanel>(ViewNames.TestPurchase),
        Panel<FreeCoinPanel>(ViewNames.FreeCoin),
        Panel<LiveOpsBundlePopup>(ViewNames.BundlePopup),
        Panel<GiftPopup>(ViewNames.GiftPopup),
        Panel<Spinner>(ViewNames.Spinner),
        Panel<DoubleRewardPanel>(ViewNames.DoubleReward),
        Panel<RemoveAdsPopup>(ViewNames.RemoveAdsPopup),
        Panel<RemoveAdsOfferPopup>(ViewNames.RemoveAdsOffer),
        Panel<FullBannerAdDialog>(ViewNames.FullBannerAd),

        // The daily challenge
        Panel<DailyChallengeTutorial>(ViewNames.DailyChallengeTutorial),
        Panel<StreakTutorial>(ViewNames.StreakTutorial),
        Panel<DailyChallengeExitPanel>(ViewNames.DailyChallengeExit),
        Panel<DailyChallengeEnding>(ViewNames.DailyChallengeFinish),
        Panel<DailyChallengeTimeOut>(ViewNames.ExtraTimeVideo),

        // Account and friends
        Panel<LoginPanel>(ViewNames.LoginPanel),
        Panel<LogOutPanel>(ViewNames.AccountSignOutPanel),
        Panel<LoadLevelPanel>(ViewNames.LoadLevel),
        Panel<ProfilePanel>(ViewNames.Profile),
        Panel<LeaderboardPanel>(ViewNames.Leaderboard),
        Panel<LeaderboardTutorial>(ViewNames.LeaderboardTutorial),
        Panel<FriendProfileDialog>(ViewNames.FriendProfilePanel),
        Panel<InviteFriendPanel>(ViewNames.InviteFriends),
        Panel<InvitationCodePanel>(ViewNames.ReferralCode),
    ];
}
