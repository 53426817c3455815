/*
 * Checks the two weekly scores that ScoreHandler keeps and the moment at which a leaderboard week
 * begins. The dated list is cut to the current week by the clock, while the running total also
 * takes in what the server reports.
 */
using System.Globalization;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Play;

public sealed class WeeklyScoreTests
{
    [Fact]
    public void The_dated_list_forgets_last_week_while_the_running_total_waits_for_the_server()
    {
        using var machine = new TestMachine();
        machine.Network.Refuse("/Client/");
        using var game = HeadlessGame.Start(machine);
        Prefs.WeeklyTotalScoreOfAllLanguages = """[{"claimDateTime":"07/14/2026 10:00:00","score":30}]""";
        ScoreHandler.SetTotalWeekScore(100);
        Assert.Equal(130, ScoreHandler.GetWeeklyTotalScoreOfAllLanguages());

        game.Machine.Clock.Advance(TimeSpan.FromDays(3));
        ScoreHandler.SetTotalWeekScore(5);
        ScoreHandler.SynchronizeLegacyWeeklyScore(134);
        // The list has dropped 130 and holds only the new 5. The running total is 130 + 5 = 135,
        // and the server's lower 134 does not pull it down.
        Assert.Equal((5, 135), (ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(), ScoreHandler.GetWeeklyTotalScoreForActiveBackend()));

        ScoreHandler.SynchronizeLegacyWeeklyScore(200);
        Prefs.WeeklyTotalScoreOfAllLanguages = "not json";
        ScoreHandler.SetTotalWeekScore(7);
        // A list that cannot be read starts again from the new 7. The total had risen to the
        // server's 200, so it becomes 207.
        Assert.Equal((7, 207), (ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(), ScoreHandler.GetWeeklyTotalScoreForActiveBackend()));
    }

    [Theory]
    [InlineData("2026-07-17 20:29:59", "2026-07-10 20:30")]
    [InlineData("2026-07-17 20:30:00", "2026-07-17 20:30")]
    [InlineData("2026-07-19 01:00:00", "2026-07-17 20:30")]
    [InlineData("2026-01-01 23:00:00", "2025-12-26 20:30")]
    public void The_leaderboard_week_begins_on_Friday_at_half_past_eight(string now, string start) => Assert.Equal(
        DateTime.Parse(start, CultureInfo.InvariantCulture),
        LeaderboardCache.GetWeekStartUtc(DateTime.Parse(now, CultureInfo.InvariantCulture)));
}
