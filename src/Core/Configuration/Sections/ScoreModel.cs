/*
 * Holds the scoring values that the daily challenge and main game sections each carry. Unset
 * numbers are 0, the multiplier included.
 */
namespace Quorvanta.Core.Configuration;

public sealed record ScoreModel
{
    public int ScoreMultiplier { get; set; }
    public int MainWordCharScore { get; set; }
    public int BonusWordCharScore { get; set; }
    public int ScorePerCombo { get; set; }
    public int ComboMaxScore { get; set; }
    public bool ExtraWordCombo { get; set; }
    public int PenaltyScorePerHint { get; set; }
}
