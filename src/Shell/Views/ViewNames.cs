/*
 * Holds the texts by which views are registered, requested and reported. ViewObject also forms the
 * asset key from them, so Home is loaded as Views/Home. They must stay compile-time constants,
 * because ViewTracking matches on them in patterns and UiManager uses one as a default argument.
 * Two equal texts would collide in the catalogue, where only the first entry is kept.
 */
namespace Quorvanta.Shell;

/// <summary>The name of every view. The flows and the remote configuration use the same texts, so they never change.</summary>
public static class ViewNames
{
    // Screens
    public const string SplashScreen = "SplashScreen";
    public const string Intro = "Intro";
    /// <summary>
    /// LeaveFor falls back to this view when the requested one cannot be shown, so it has to be in
    /// the catalogue.
    /// </summary>
    public const string Home = "Home";
    public const string Main = "Main";
    public const string Chapter = "Chapter";
    public const string DailyStreak = "DailyStreak";
    /// <summary>
    /// Reported as the same screen as Main, gameplay; the level type tells the two apart.
    /// </summary>
    public const string DailyChallenge = "DailyChallenge";

    // Everywhere
    public const string Message = "Message";
    /// <summary>
    /// Has no analytics name, so its opening is not reported.
    /// </summary>
    public const string ErrorToast = "ErrorToast";
    public const string Loading = "Loading";
    public const string ShareSheet = "ShareSheet";
    public const string NotificationPermission = "NotificationPermission";

    // Playing a level
    public const string Win = "Win";
    public const string ExtraWord = "ExtraWord";
    public const string TutorialPanel = "TutorialPanel";
    public const string GameplayBundleOffer = "GameplayBundleOffer";

    // Home and the map
    public const string HomeTutorial = "HomeTutorial";
    /// <summary>
    /// The text differs from the constant's name: a configuration that says Levels would not find
    /// this view.
    /// </summary>
    public const string Levels = "Panel-Levels";
    public const string Prize = "Prize";
    public const string Settings = "Settings";
    public const string SelectLanguage = "SelectLanguage";
    public const string PrivacyConsent = "PrivacyConsent";
    public const string RateGame = "RateGame";
    public const string Criticism = "Criticism";

    // Coins and offers
    public const string Shop = "Shop";
    public const string TestPurchase = "TestPurchase";
    public const string FreeCoin = "FreeCoin";
    public const string BundlePopup = "BundlePopup";
    public const string GiftPopup = "GiftPopup";
    public const string Spinner = "Spinner";
    /// <summary>
    /// Reported as a screen of its own, not as a popup over the current main.
    /// </summary>
    public const string DoubleReward = "DoubleReward";
    public const string RemoveAdsPopup = "RemoveAdsPopup";
    public const string RemoveAdsOffer = "RemoveAdsOffer";
    public const string FullBannerAd = "FullBannerAd";

    // The daily challenge
    public const string DailyChallengeTutorial = "DailyChallengeTutorial";
    public const string StreakTutorial = "StreakTutorial";
    public const string DailyChallengeExit = "DailyChallengeExit";
    public const string DailyChallengeFinish = "DailyChallengeFinish";
    public const string ExtraTimeVideo = "ExtraTimeVideo";

    // Account and friends
    public const string LoginPanel = "LoginPanel";
    public const string AccountSignOutPanel = "AccountSignOutPanel";
    public const string LoadLevel = "LoadLevel";
    public const string Profile = "Profile";
    public const string Leaderboard = "Leaderboard";
    public const string LeaderboardTutorial = "LeaderboardTutorial";
    public const string FriendProfilePanel = "FriendProfilePanel";
    public const string InviteFriends = "InviteFriends";
    public const string ReferralCode = "ReferralCode";
}
