/*
 * Turns view names into analytics names and sends them with the level being played. UiManager
 * reports a main just before showing it, and a panel when the panel layer says it has opened.
 * Mains count as screens; panels count as popups over the current main, except for a few that are
 * reported as screens themselves.
 */
namespace Quorvanta.Shell;

/// <summary>Reports opened views under their analytics names. A view that has none is not reported.</summary>
internal static class ViewTracking
{
    private const string Gameplay = "gameplay";
    private const string Unknown = "unknown";

    public static void TrackMainOpened(string viewName)
    {
        // Only the two gameplay mains yield a level. Here the view's name decides whether it is
        // the challenge, while for a popup the current levels type does.
        string screen = ScreenNameOf(viewName);
        (string? levelType, string? levelId) = LevelOn(screen, isChallenge: viewName == ViewNames.DailyChallenge);
        if (screen != Unknown)
            ProductAnalytics.TrackScreenOpened(screen, levelType, levelId);
    }

    public static void TrackPanelOpened(string viewName, string currentMain)
    {
        // These panels fill the role of a screen in the reports, so they go out without the main
        // beneath or a level.
        if (viewName is ViewNames.Shop or ViewNames.Leaderboard or ViewNames.Spinner)
        {
            ProductAnalytics.TrackScreenOpened(ScreenNameOf(viewName));
        }
        else if (viewName is ViewNames.DoubleReward)
        {
            ProductAnalytics.TrackScreenOpened("spinner_doublereward");
        }
        else if (PopupNameOf(viewName) is { } popup)
        {
            // An unknown main does not hold the popup back: with no main current, the name is
            // empty and the screen is sent as unknown, without a level.
            string screen = ScreenNameOf(currentMain);
            (string? levelType, string? levelId) = LevelOn(screen, isChallenge: GameState.CurrentLevelsType == GameState.LevelsType.DC);
            ProductAnalytics.TrackPopupOpened(screen, popup, levelType, levelId);
        }
    }

    /// <summary>
    /// Off gameplay both values are null. In the main levels the id is formed from CurrentLevel
    /// plus one, so a CurrentLevel of 0 is passed on as 1.
    /// </summary>
    private static (string? Type, string? Id) LevelOn(string screen, bool isChallenge) => (screen, isChallenge) switch
    {
        (Gameplay, true) => ("monthly_challenge", MonthlyChallengeRuntimeContext.GetLevelId()),
        (Gameplay, false) => ("main", LanguageHandler.FormatAnalyticsLevelId(GameState.CurrentLevel + 1)),
        _ => (null, null),
    };

    private static string ScreenNameOf(string viewName) => viewName switch
    {
        ViewNames.Main or ViewNames.DailyChallenge => Gameplay,
        ViewNames.Home => "home",
        ViewNames.Chapter => "chapter",
        ViewNames.DailyStreak => "monthly_challenge_calendar",
        ViewNames.Shop => "shop",
        ViewNames.Spinner => "spinner",
        ViewNames.Leaderboard => "leaderboard",
        _ => Unknown,
    };

    /// <summary>
    /// Null keeps a panel out of the reports, so a new panel stays unreported until it is given a
    /// name here.
    /// </summary>
    private static string? PopupNameOf(string viewName) => viewName switch
    {
        ViewNames.Message => "message",
        ViewNames.RateGame => "rateus",
        ViewNames.InviteFriends => "invitefriends",
        ViewNames.ReferralCode => "referral",
        ViewNames.LoadLevel => "loadlevel",
        ViewNames.Win => "gameplay_ending",
        ViewNames.ExtraTimeVideo => "monthly_challenge_timeout",
        ViewNames.DailyChallengeExit => "monthly_challenge_exit",
        ViewNames.DailyChallengeFinish => "monthly_challenge_ending",
        ViewNames.Prize => "reward",
        ViewNames.ExtraWord => "extraword",
        ViewNames.GiftPopup => "gift",
        _ => null,
    };
}
