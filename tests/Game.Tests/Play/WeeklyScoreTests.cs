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
        Assert.Equal((5, 135), (ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(), ScoreHandler.GetWeeklyTotalScoreForActiveBackend()));

        ScoreHandler.SynchronizeLegacyWeeklyScore(200);
        Prefs.WeeklyTotalScoreOfAllLanguages = "not json";
        ScoreHandler.SetTotalWeekScore(7);
        Assert.Equal((7, 207), (ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(), ScoreHandler.GetWeeklyTotalScoreForActiveBackend()));
    }
}
