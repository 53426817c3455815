/*
 * Wins one level in Persian and checks the landmark event: levels 40 and 100 unlock a depth, level
 * 500 reaches a milestone.
 */
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Tracking;

public sealed class DepthEventTests
{
    [Theory]
    [InlineData(40, "progression_unlocked milestone_name=mid_depth")]
    [InlineData(100, "progression_unlocked milestone_name=core_depth")]
    [InlineData(500, "progression_milestone_reached milestone_level=500")]
    public void Winning_a_landmark_level_is_reported_with_that_level(int levelNumber, string expected)
    {
        using HeadlessGame game = PlayScreen.Open(levelNumber, language: "Persian");
        game.FinishLevel();

        // Both names are searched together, so a level that sent one event of each kind would
        // fail.
        AnalyticsEvent sent = Assert.Single(game.Events, sent => sent.Name is "progression_unlocked" or "progression_milestone_reached");
        Assert.Equal(expected, $"{sent.Name} {AnalyticsRig.Describe(sent.Properties.Take(1))}");
        Assert.Equal($"fa_{levelNumber}", sent.Properties["level_id"]);
    }
}
