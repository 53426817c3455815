/*
 * Pins the challenge's pure rules with worked values: star thresholds, time zone offsets, the
 * choice of content and the price of attempts. The calls need no running game.
 */
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Challenge.Rules;
using Quorvanta.Game.Challenge.Rules.Dates;

namespace Quorvanta.Game.Tests.Challenge;

public sealed class ChallengeArithmeticTests
{
    /// <summary>
    /// At the threshold of 1, 0.9999 earns the third star and 0.9998 does not, so the tolerance
    /// lies between about 0.0001 and 0.0002.
    /// </summary>
    [Theory]
    [InlineData(0.329f, 0)]
    [InlineData(0.33f, 1)]
    [InlineData(0.9998f, 2)]
    [InlineData(0.9999f, 3)]
    public void Stars_forgive_a_rounding_error_and_no_more(float progress, int stars) =>
        Assert.Equal(stars, MonthlyChallengeStars.Count(progress, [0.33, 0.66, 1]));

    /// <summary>
    /// An offset out of range, such as 900, fails even beside a valid zone name. int.MinValue means
    /// none was given; then "iran" gives 210 minutes, and an unsupported name fails.
    /// </summary>
    [Theory]
    [InlineData(900, "UTC", null)]
    [InlineData(-840, "Mars", -840)]
    [InlineData(int.MinValue, "iran", 210)]
    [InlineData(int.MinValue, "Europe/Paris", null)]
    public void A_zone_name_counts_only_where_no_offset_is_given(int offset, string zone, int? minutes) => Assert.Equal(
        minutes,
        MonthlyChallengeUtcOffsetResolver.TryResolveMinutes(new() { UtcOffsetMinutes = offset, Timezone = zone }, out int found)
            ? found
            : null);

    [Fact]
    public void A_pool_gives_every_device_the_same_content() => Assert.Equal("c", MonthlyChallengeContentResolver.ResolveContentId(
        new() { TrackId = "monthly_challenge_fa", ChallengeContentPool = ["a", "b", "c"] }, new("persian", 1404, 7, 3)));

    /// <summary>
    /// The third price is 10 × 1.5² = 22.5, which Round takes to 22 and Ceiling to 23. Ten attempts
    /// cost no more than three.
    /// </summary>
    [Theory]
    [InlineData(null, new[] { 0, 100, 200, 400, 400 })]
    [InlineData("Round", new[] { 0, 10, 15, 22, 22 })]
    [InlineData("Ceiling", new[] { 0, 10, 15, 23, 23 })]
    public void Attempts_are_priced_by_list_or_by_formula(string? rounding, int[] prices)
    {
        var track = new MonthlyChallengeTrackConfig();
        if (rounding is not null)
        {
            track.RetryPricing =
                new() { AttemptCosts = [], FallbackMode = "formula", BaseCost = 10, Multiplier = 1.5, RoundingMode = rounding };
        }

        Assert.Equal(prices, ((int[])[0, 1, 2, 3, 10]).Select(count => MonthlyChallengeAttemptCostPolicy.GetAttemptCost(track, count)));
    }
}
