namespace Quorvanta.Game.Play;

/// <summary>What the parts of a play screen ask about the level in play.</summary>
public static class LevelInPlay
{
    public static bool IsChallenge => GameState.CurrentLevelsType == GameState.LevelsType.DC;

    /// <summary>
    /// Whether letters and running score are saved: on the player's newest level, and on any level once the game is finished.
    /// </summary>
    public static bool KeepsProgress => Prefs.IsPlayerLastLevel() || Prefs.IsGameFinished();

    public static string AnalyticsType => IsChallenge ? "monthly_challenge" : "main";

    public static string AnalyticsId =>
        IsChallenge ? MonthlyChallengeRuntimeContext.GetLevelId() : LanguageHandler.FormatAnalyticsLevelId(GameState.CurrentLevel + 1);

    /// <summary>The form in which swipes, answers and extra words are compared.</summary>
    public static string Fold(string word) => WordNormalizeUtil.NormalizeStringProblematicLanguages(word, LanguageHandler.CurrentLanguage);

    public static string ToUpper(string word) => WordNormalizeUtil.ToUpper(word, LanguageHandler.CurrentLanguage);
}
