/*
 * Checks a challenge configuration and gathers the complaints as warnings instead of stopping at
 * the first. TryValidate walks the tracks and passes one shared list to CheckTrack for the
 * settings and to CheckMilestones for the rewards. Nothing is corrected or removed here, so the
 * caller decides what a warning leads to.
 */
using Quorvanta.Game.Challenge.Rules.Dates;

namespace Quorvanta.Game.Challenge.Rules;

public static class MonthlyChallengeConfigValidator
{
    /// <summary>True when there is nothing to warn of.</summary>
    public static bool TryValidate(MonthlyChallengeConfigModel config, out List<string> warnings)
    {
        warnings = config.Tracks.Count == 0 ? ["No tracks are configured."] : [];
        // Ids are compared with their case, so "Main" and "main" are two tracks.
        HashSet<string> seen = [];
        foreach (MonthlyChallengeTrackConfig track in config.Tracks)
        {
            // Blank ids are reported as empty and stay out of the set, so two of them are not
            // called duplicates as well.
            if (string.IsNullOrWhiteSpace(track.TrackId))
                warnings.Add("TrackId is empty.");
            else if (!seen.Add(track.TrackId))
                warnings.Add($"Duplicate TrackId: {track.TrackId}");
            // Runs even after a bad id, so that one pass lists the track's other problems too.
            CheckTrack(track, warnings);
            CheckMilestones(track, warnings);
        }

        return warnings.Count == 0;
    }

    private static void CheckTrack(MonthlyChallengeTrackConfig track, List<string> warnings)
    {
        Require(CalendarProviderRegistry.TryGetProvider(track.CalendarId, out _), "Calendar provider does not exist", track.CalendarId);
        Require(track.MaxAttemptsPerDay >= 1, "MaxAttemptsPerDay must be greater than 0");
        // Equality is allowed: every attempt of a day may be free.
        Require(track.FreeAttemptCount >= 0 && track.FreeAttemptCount <= track.MaxAttemptsPerDay, "FreeAttemptCount is invalid");
        Require(track.DailyResetHour is >= 0 and <= 23, "DailyResetHour is invalid");
        Require(track.BaseGameplayDurationSeconds > 0, "BaseGameplayDurationSeconds is invalid");
        Require(track.ExtraTimeDurationSeconds >= 0, "ExtraTimeDurationSeconds is invalid");
        Require(track.MaxContinuesPerAttempt >= 0, "MaxContinuesPerAttempt is invalid");
        Require(track.ExtraTimeCoinCost >= 0, "ExtraTimeCoinCost is invalid");
        Require(track.MaxCalendarRewardedAdEntriesPerDay >= 0, "MaxCalendarRewardedAdEntriesPerDay is invalid");
        Require(track.FailedRetryCoinCost >= 0, "FailedRetryCoinCost is invalid");
        Require(track.CompletionCoinReward >= 0, "CompletionCoinReward is invalid");
        // The pattern demands exactly three values. The middle one needs no range check, because
        // it must lie between the other two: [0.3, 0.6, 1] passes, [0.5, 0.5, 1] does not.
        Require(
            track.StarProgressThresholds is [> 0 and var first, var second, <= 1 and var third] && first < second && second < third,
            "StarProgressThresholds must be three rising values in (0, 1]");
        Require(track.StarCoinRewards is [>= 0, >= 0, >= 0], "StarCoinRewards must be three non-negative values");
        // The limit holds for each star's coins, not for their sum.
        Require(
            track.StarCoinRewards.TrueForAll(coins => coins <= GameplayDataValidator.MaximumCurrencyAmount),
            "StarCoinRewards must not be above a million");
        // The complaint quotes both settings, since either may have supplied the offset.
        if (!MonthlyChallengeUtcOffsetResolver.TryResolveMinutes(track, out _))
            Require(false, "UTC offset is invalid", $"{track.UtcOffsetMinutes} (legacy timezone: {track.Timezone})");

        MonthlyChallengeRetryPricingConfig pricing = track.RetryPricing;
        bool hasFormula = MonthlyChallengeAttemptCostPolicy.FallsBackOnFormula(pricing);
        Require(pricing.AttemptCosts.TrueForAll(cost => cost >= 0), "Attempt costs contain negative values");
        // Without a list, only the formula can give a price.
        Require(pricing.AttemptCosts.Count > 0 || hasFormula, "Attempt cost list is empty");
        // A blank mode is accepted and works like UseLastConfiguredCost, because the cost policy
        // tests for nothing but the formula.
        Require(
            hasFormula || string.IsNullOrWhiteSpace(pricing.FallbackMode)
            || pricing.FallbackMode.Equals("UseLastConfiguredCost", StringComparison.OrdinalIgnoreCase),
            "FallbackMode is invalid", pricing.FallbackMode);
        Require(!track.ChallengeContentPool.Exists(string.IsNullOrWhiteSpace), "ChallengeContentPool contains an empty entry");

        // Adds the track's id to each complaint, and the offending value if there is one:
        // "FallbackMode is invalid for track main: Double". Only null leaves the value out; an
        // empty text still gets its colon.
        void Require(bool holds, string complaint, string? value = null)
        {
            if (!holds)
                warnings.Add($"{complaint} for track {track.TrackId}{(value is null ? "." : $": {value}")}");
        }
    }

    private static void CheckMilestones(MonthlyChallengeTrackConfig track, List<string> warnings)
    {
        // A new set for each track, so two tracks may use the same milestone id.
        HashSet<string> seen = [];
        foreach (MonthlyChallengeRewardMilestoneConfig milestone in track.RewardMilestones)
        {
            string id = milestone.MilestoneId;
            if (string.IsNullOrWhiteSpace(id))
                warnings.Add($"A milestone id is empty for track {track.TrackId}.");
            else if (!seen.Add(id))
                warnings.Add($"Duplicate milestone id {id} for track {track.TrackId}.");
            if (milestone.RequiredCompletedDays < 1)
                warnings.Add($"Milestone {id} has invalid RequiredCompletedDays.");
            // Only a blank type is reported here. Whether a type can be paid is decided by
            // GrantReward when the milestone is paid.
            if (string.IsNullOrWhiteSpace(milestone.RewardType))
                warnings.Add($"Milestone {id} has empty RewardType.");
            // Zero is accepted, and GrantReward treats such a milestone as paid without moving
            // coins.
            if (milestone.RewardAmount < 0)
                warnings.Add($"Milestone {id} has negative RewardAmount.");
        }
    }
}
