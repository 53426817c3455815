/*
 * Describes retry prices as a list of costs and the settings of a formula; nothing is calculated
 * here.
 */
namespace Quorvanta.Core.Configuration;

public sealed record MonthlyChallengeRetryPricingConfig
{
    /// <summary>
    /// The defaults start free, then double from 100.
    /// </summary>
    public List<int> AttemptCosts { get; set; } = [0, 100, 200, 400];
    public string FallbackMode { get; set; } = "UseLastConfiguredCost";
    public string Formula { get; set; } = "Multiplier";
    public int BaseCost { get; set; } = 100;
    public double Multiplier { get; set; } = 2;
    public string RoundingMode { get; set; } = "Round";
}
