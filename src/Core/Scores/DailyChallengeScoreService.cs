namespace Quorvanta.Core.Scores;

public static class DailyChallengeScoreService
{
    /// <summary>The most that a daily challenge with this many letters and seconds can score.</summary>
    public static int CalculateMaxScore(int mainWordLength, int bonusWordLength, int fullTime)
    {
        ScoreModel rules = RemoteConfigController.Instance.DailyChallengeConfig.ScoreConfig ?? new ScoreModel();
        return rules.ScoreMultiplier * (mainWordLength * rules.MainWordCharScore + bonusWordLength * rules.BonusWordCharScore
            + rules.ComboMaxScore + CalculateTimeBonus(fullTime));
    }

    public static int CalculateTimeBonus(float remainTime) => (int)(MathF.Max(0, remainTime) / 2) * 10;
}
