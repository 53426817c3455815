/*
 * Holds the conditions for rewarded hints. The feature starts switched on, while its numeric
 * conditions start at 0.
 */
namespace Quorvanta.Core.Configuration;

public sealed record RewardedHintConfig
{
    public bool IsRewardedHintEnabled { get; set; } = true;
    public int LevelToShow { get; set; }
    public int MinRequiredCoins { get; set; }
    public int TimeBetweenHints { get; set; }
    public int NumberOfHintsPerDay { get; set; }
    public int MinLevelsInterval { get; set; }
}
