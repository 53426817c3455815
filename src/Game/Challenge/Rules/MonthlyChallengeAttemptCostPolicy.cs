/*
 * Prices the next attempt in three steps: free attempts cost nothing, then the configured list
 * applies, and beyond it either the last listed cost or a formula.
 */
namespace Quorvanta.Game.Challenge.Rules;

/// <summary>What a track's pricing asks for one more attempt. Nothing charges it: a day is entered free or for an ad.</summary>
public static class MonthlyChallengeAttemptCostPolicy
{
    public static bool FallsBackOnFormula(MonthlyChallengeRetryPricingConfig pricing) =>
        pricing.FallbackMode.Equals("Formula", StringComparison.OrdinalIgnoreCase);

    public static int GetAttemptCost(MonthlyChallengeTrackConfig track, int currentAttemptCount)
    {
        // Attempts count from 1, and those beyond the daily maximum are priced like the last
        // allowed one.
        int attempt = Math.Clamp(unchecked(currentAttemptCount + 1), 1, Math.Max(1, track.MaxAttemptsPerDay));
        if (attempt <= track.FreeAttemptCount)
            return 0;

        MonthlyChallengeRetryPricingConfig pricing = track.RetryPricing;
        List<int> costs = pricing.AttemptCosts;
        // With costs [10, 20], attempt 4 costs 20 unless the fallback is the formula. An empty
        // list leaves only the formula.
        bool isListed = costs.Count >= attempt || (costs.Count > 0 && !FallsBackOnFormula(pricing));
        return Math.Max(0, isListed ? costs[Math.Min(attempt, costs.Count) - 1] : CalculateFormulaCost(pricing, attempt));
    }

    private static int CalculateFormulaCost(MonthlyChallengeRetryPricingConfig pricing, int attempt)
    {
        // Attempt 2 pays the base cost: base 50 with multiplier 2 gives 50, 100 and 200 for
        // attempts 2, 3 and 4.
        double raw = pricing.BaseCost * Math.Pow(Math.Max(0, pricing.Multiplier), Math.Max(0, attempt - 2));
        // Any other mode rounds to the nearest whole number, with halves going to the even one:
        // 12.5 becomes 12.
        return (int)(pricing.RoundingMode switch
        {
            "Floor" => Math.Floor(raw),
            "Ceil" or "Ceiling" => Math.Ceiling(raw),
            _ => Math.Round(raw),
        });
    }
}
