namespace Quorvanta.Shell;

/// <summary>Reports opened views under their analytics names. A view that has none is not reported.</summary>
internal static class ViewTracking
{
    private const string Gameplay = "gameplay";
    private const string Unknown = "unknown";

    public static void TrackMainOpened(string viewName)
    {
        string screen = ScreenNameOf(viewName);
        (string? levelType, string? levelId) = LevelOn(screen, isChallenge: viewName == "DailyChallenge");
        if (screen != Unknown)
            ProductAnalytics.TrackScreenOpened(screen, levelType, levelId);
    }

    public static void TrackPanelOpened(string viewName, string currentMain)
    {
        if (viewName is "Shop" or "Leaderboard" or "Spinner")
        {
            ProductAnalytics.TrackScreenOpened(ScreenNameOf(viewName));
        }
        else if (viewName is "DoubleReward")
        {
            ProductAnalytics.TrackScreenOpened("spinner_doublereward");
        }
        else if (PopupNameOf(viewName) is { } popup)
        {
            string screen = ScreenNameOf(currentMain);
            (string? levelType, string? levelId) = LevelOn(screen, isChallenge: GameState.CurrentLevelsType == GameState.LevelsType.DC);
            ProductAnalytics.TrackPopupOpened(screen, popup, levelType, levelId);
        }
    }

    private static (string? Type, string? Id) LevelOn(string screen, bool isChallenge) => (screen, isChallenge) switch
    {
        (Gameplay, true) => ("monthly_challenge", MonthlyChallengeRuntimeContext.GetLevelId()),
        (Gameplay, false) => ("main", LanguageHandler.FormatAnalyticsLevelId(GameState.CurrentLevel + 1)),
        _ => (null, null),
    };

    private static string ScreenNameOf(string viewName) => viewName switch
    {
        "Main" or "DailyChallenge" => Gameplay,
        "Home" => "home",
        "Chapter" => "chapter",
        "DailyStreak" => "monthly_challenge_calendar",
        "Shop" => "shop",
        "Spinner" => "spinner",
        "Leaderboard" => "leaderboard",
        _ => Unknown,
    };

    private static string? PopupNameOf(string viewName) => viewName switch
    {
        "Message" => "message",
        "RateGame" => "rateus",
        "InviteFriends" => "invitefriends",
        "ReferralCode" => "referral",
        "LoadLevel" => "loadlevel",
        "Win" => "gameplay_ending",
        "ExtraTimeVideo" => "monthly_challenge_timeout",
        "DailyChallengeExit" => "monthly_challenge_exit",
        "DailyChallengeFinish" => "monthly_challenge_ending",
        "Prize" => "reward",
        "ExtraWord" => "extraword",
        "GiftPopup" => "gift",
        _ => null,
    };
}
