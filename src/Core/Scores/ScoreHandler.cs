/*
 * Keeps the score of the level in play and its parts in one shared State. The scoring methods go
 * through Add, which changes the score and returns the same points for the matching part, so the
 * two move together. Saving copies both to Prefs and loading brings them back, so an unfinished
 * level can go on. AddCurrentScoreToTotal then feeds the language's total and the weekly score.
 */
using System.Text.Json;

namespace Quorvanta.Core.Scores;

/// <summary>The score of the level in play, the running score of an unfinished level, and the totals.</summary>
public static partial class ScoreHandler
{
    /// <summary>Hints can push it below zero.</summary>
    public static int ScoreOfCurrentLevel
    {
        get => App.Shared<State>().Score;
        private set => App.Shared<State>().Score = value;
    }

    public static LevelScoreDetails LevelScoreDetails
    {
        get => App.Shared<State>().Details;
        private set => App.Shared<State>().Details = value;
    }

    private static ScoreModel Rules => RemoteConfigController.Instance.MainGameConfig.ScoreConfig ?? new ScoreModel();

    /// <summary>
    /// A level that hints pushed to -10 counts as 0 in the totals, while the raw score stays
    /// negative.
    /// </summary>
    public static int GetCurrentLevelScore() => Math.Max(0, ScoreOfCurrentLevel);

    public static void SetScoreForCorrectWord(int wordLength) =>
        LevelScoreDetails.CorrectWordScore += Add(wordLength * Rules.MainWordCharScore);

    public static void SetScoreForCorrectExtraWord(int wordLength) =>
        LevelScoreDetails.ExtraWordScore += Add(wordLength * Rules.BonusWordCharScore);

    public static void SetScoreForComboBonus()
    {
        // Only what is left below the cap is granted: with a cap of 50 and 20 per combo, the
        // combos give 20, 20, 10 and then nothing.
        int room = Rules.ComboMaxScore - LevelScoreDetails.ComboBonusScore;
        if (room > 0)
            LevelScoreDetails.ComboBonusScore += Add(Math.Min(Rules.ScorePerCombo, room));
    }

    public static void ReduceScoreForHint() => LevelScoreDetails.HintScoreReduce += Add(-Rules.PenaltyScorePerHint);

    /// <summary>
    /// Leaves the parts alone; RenewLevelScoreDetails clears those, so a fresh start needs both
    /// calls.
    /// </summary>
    public static void ResetLevelScore() => ScoreOfCurrentLevel = 0;

    public static void RenewLevelScoreDetails() => LevelScoreDetails = new LevelScoreDetails();

    /// <summary>Rounds to tens, halves to the even one.</summary>
    public static void FinalizeNormalGameplayScore() => ScoreOfCurrentLevel = (int)MathF.Round(ScoreOfCurrentLevel / 10f) * 10;

    public static void SaveLastLevelScoreProgress()
    {
        // Must come before ToJson, or the saved details would carry the earlier time.
        LevelScoreDetails.TimePenalty = (int)Prefs.LevelTimeProgress;
        Prefs.LastLevelScore = ScoreOfCurrentLevel;
        Prefs.LastLevelScoreDetails = LevelScoreDetails.ToJson();
    }

    public static void LoadSavedScoreCauseThisIsLastLevel()
    {
        // Restored before the details are parsed, so the score survives even when they cannot be
        // read.
        ScoreOfCurrentLevel = Prefs.LastLevelScore;
        try
        {
            // The JSON text "null" parses without an exception but gives no object, hence the
            // fallback.
            LevelScoreDetails = LevelScoreDetails.FromJson(Prefs.LastLevelScoreDetails) ?? new LevelScoreDetails();
        }
        catch (JsonException e)
        {
            MyDebug.LogWarning($"Could not read the saved score details; starting afresh. {e.Message}");
            RenewLevelScoreDetails();
        }
    }

    public static void ResetLastLevelScore()
    {
        // Stores details with zero parts as valid JSON, so a later load can parse them.
        Prefs.LastLevelScore = 0;
        Prefs.LastLevelScoreDetails = new LevelScoreDetails().ToJson();
    }

    public static void AddCurrentScoreToTotal()
    {
        // Nothing here clears the score, so a second call for the same level would add its points
        // again. Rounding has to happen before this call to reach the totals.
        SetTotalScore(GetTotalScoreOfCurrentLanguage() + GetCurrentLevelScore());
        SetTotalWeekScore(GetCurrentLevelScore());
    }

    public static int GetTotalScoreOfCurrentLanguage() => Prefs.TotalScoreOfCurrentLanguages;

    public static void SetTotalScore(int score) => Prefs.TotalScoreOfCurrentLanguages = score;

    public static int GetTotalScoreOfAllLanguages() => Prefs.TotalScoreOfAllLanguages;

    public static int GetDailyChallengeHighScore() => Prefs.DailyChallengeScore;

    public static void SetLastPlayedDailyChallengeMaxScore(int mainWordLength, int bonusWordLength, int fullTime) =>
        Prefs.LastPlayedDailyChallengeMaxScore = DailyChallengeScoreService.CalculateMaxScore(mainWordLength, bonusWordLength, fullTime);

    /// <summary>
    /// Returns the points unchanged, so that callers can add them to one part in the same
    /// statement.
    /// </summary>
    private static int Add(int points)
    {
        ScoreOfCurrentLevel += points;
        return points;
    }

    private sealed class State
    {
        public int Score { get; set; }
        public LevelScoreDetails Details { get; set; } = new();
    }
}
