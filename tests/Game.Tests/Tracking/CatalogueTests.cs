/*
 * Checks how the typed tracking methods turn raw arguments into event names and properties, and
 * which arguments they refuse. The tests call the static trackers inside an empty headless game
 * and compare the events which that game has recorded. Text passes through NormalizeToken, whose
 * rules the first test pins down.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class CatalogueTests
{
    /// <summary>
    /// Leading signs and spaces vanish, a run of spaces becomes one underscore, and letters outside
    /// Latin stay. Text with nothing usable gives "unknown". The 13 characters of the last row are
    /// cut to 12.
    /// </summary>
    [Theory]
    [InlineData("  Home ", "home")]
    [InlineData("Main Menu!", "main_menu_")]
    [InlineData("#a  b__c", "a_b__c")]
    [InlineData("باران 2", "باران_2")]
    [InlineData("!!!", "unknown")]
    [InlineData("0123456789abc", "0123456789ab")]
    public void Any_text_becomes_a_token(string text, string token) => Assert.Equal(token, AnalyticsText.NormalizeToken(text, maxLength: 12));

    [Fact]
    public void Events_carry_their_properties_in_order()
    {
        using var game = HeadlessGame.StartEmpty();
        var day = ProgressionLevel.MonthlyChallenge("t1", "Persian", 1404, 2, 5, new DateTime(2025, 4, 25));

        ProductAnalytics.TrackPopupResponded(null, "RateUs", "later", coinCost: 0);
        // Out-of-range numbers are clamped: -1 hints become 0 and 130 percent becomes 100. The
        // attempt id keeps its capitals.
        ProductAnalytics.TrackProgressionAbandoned(day, "Hard", "AbC-1", "quit", -1, 2.5, 130);
        // At a step of 500, level 1000 is milestone 1000 / 500 = 2 and closes the range 501 to
        // 1000.
        ProductAnalytics.TrackProgressionMilestoneReached(ProgressionLevel.Main(" FA ", 1000), 500);
        RevenueAnalytics.TrackAdRevenue("Imp", "banner", " ", "home", 0, "usd ", "exact");
        RevenueAnalytics.TrackExperimentAssigned("Test", "");

        Assert.Equal(
            [
                "popup_responded screen_name=unknown popup_name=rateus response=later",
                "progression_abandoned difficulty=hard level_type=monthly_challenge level_id=persian_1404-02-05 track_id=t1"
                + " calendar_id=persian calendar_year=1404 calendar_month=2 challenge_day=5 challenge_date=2025-04-25 attempt_id=AbC-1"
                + " abandon_reason=quit hint_used=0 duration_sec=2.5 progress_percent=100",
                "progression_milestone_reached milestone_level=1000 milestone_index=2 range_start=501 range_end=1000 next_range_start=1001"
                + " level_type=main level_id=fa_1000 level_number=1000 content_language=fa",
                "ad_revenue_paid request_id=Imp ad_format=banner ad_provider=unknown provider=mediation placement=home impression_id=Imp"
                + " mediation_provider=unknown revenue=0 currency=USD revenue_precision=exact",
                "experiment_assigned experiment_id=test experiment_variant=default",
            ],
            game.Events.Select(sent => sent.Name + string.Concat(sent.Properties.Select(p => FormattableString.Invariant($" {p.Key}={p.Value}")))));
    }

    [Fact]
    public void A_meaningless_event_is_not_sent()
    {
        using var game = HeadlessGame.StartEmpty();

        // The array is built first, so all five calls run before the check. Level 750 is no
        // multiple of 500. An economy amount of 0 is refused, whereas ad revenue is refused below
        // 0 and accepted at 0.
        Assert.DoesNotContain(true, new[]
        {
            ProductAnalytics.TrackSpinnerClaimed("normal", "coin", 5, " "),
            ProductAnalytics.TrackProgressionStarted(ProgressionLevel.Main("fa", 1), "easy", null),
            ProductAnalytics.TrackProgressionMilestoneReached(ProgressionLevel.Main("fa", 750), 500),
            RevenueAnalytics.TrackEconomySink("coin", 0, "hint", "letter", "t", 10, "hint_used"),
            RevenueAnalytics.TrackAdRevenue("i", "banner", "a", "home", -0.01, "usd", "exact"),
        });
        Assert.Empty(game.Events);
    }
}
