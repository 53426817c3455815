using Quorvanta.Game.Economy;

namespace Quorvanta.Game.Account;

/// <summary>
/// Writes an account's progress into the player's data, within one frame. What follows from it, such as the open chapters,
/// is left to <see cref="VersionDataSyncer"/>, which catches up at the next start if the game dies first.
/// </summary>
internal static class ProgressRestore
{
    private const int LevelOfProfileTutorial = 9;

    /// <summary>
    /// The player's own account: the higher level in each language, and the larger score. The wallet is the caller's part.
    /// </summary>
    public static void Merge(LevelToRetrieveModel offer) =>
        Write(ProgressSnapshot.CaptureLocal().MergeWith(new(offer.Levels, offer.TotalScore, offer.Coins)).ToRecoveryModel());

    /// <summary>Another account: no level, score or coin of the previous one stays.</summary>
    public static void Replace(LevelToRetrieveModel offer)
    {
        foreach (string language in LanguageHandler.SupportedLanguages)
            Prefs.SetTotalScore(language, 0);
        Write(offer);
        CurrencyController.RestoreBalanceFromServer(offer.Coins);
    }

    private static void Write(LevelToRetrieveModel progress)
    {
        int highest = progress.Levels.DefaultIfEmpty().Max();
        Prefs.SetLevelsBaseOnLanguage(progress.Levels);
        Prefs.SeenHomeDailyChallengeTutorial = highest >= RemoteConfigController.Instance.LevelsInfoConfig.MinLevelToUnlockDailyChallenge;
        Prefs.SeenHomeProfileButtonTutorial = highest >= LevelOfProfileTutorial;

        // The account stores only the total score of all languages. The current language gets that total less the others' scores.
        int others = ScoreHandler.GetTotalScoreOfAllLanguages() - ScoreHandler.GetTotalScoreOfCurrentLanguage();
        ScoreHandler.SetTotalScore(progress.TotalScore - others);
        Prefs.IsExtraWordRestoreDue = true;
        VersionDataSyncer.MarkMigrationPending();
    }
}
