/*
 * Restarts the game with wrong clocks or without a network and checks that points and prizes still
 * end up in the right week. Play applies one Start by setting the clocks, the network and the
 * points. The test plays a case, returns to today, and then goes one and two weeks ahead so that
 * the prizes fall due.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Leaderboard;

public sealed class WrongWeekTests : LeaderboardRig
{
    private const int Year2000 = -9690;

    private static readonly DateTimeOffset Now = WeekEnd.AddDays(-2);

    /// <summary>
    /// This week's points come to 50 in each case, below the rival's 60, so second place pays 700.
    /// The last case also wins 20 points in the next week, where the rival has none, which adds
    /// 1000.
    /// </summary>
    public static TheoryData<string, Start[], int> Cases => new()
    {
        { "one start in the year 2000", [new(Points: 50), new(GameDay: Year2000, ServiceDay: Year2000)], 700 },
        { "two weeks ahead and back, twice", [new(Points: 40), new(0, 14, 14), new(Points: 10), new(0, 14, 14)], 700 },
        { "won offline, then a wrong clock", [new(Points: 50, IsOffline: true), new(GameDay: Year2000)], 700 },
        { "offline, with another wrong date every other day", [.. Enumerable.Range(0, 10).Select(WonOffline)], 700 },
        { "won in a week that had not begun", [new(Points: 50), new(20, 7, 7)], 700 + 1000 },
    };

    /// <summary>A rival has more points this week, and none in the next.</summary>
    [Theory]
    [MemberData(nameof(Cases))]
    public void Whatever_the_clock_said_meanwhile_each_week_is_paid_once_by_its_own_points(string story, Start[] starts, int prizes)
    {
        Begin(rivals: 0);
        new Rival().Upload(60, new() { ["weeklyScore"] = 60 });
        foreach (Start start in starts)
            Play(start);
        // With right clocks and a network, points won offline can reach the service before they
        // are read there.
        Play(new Start());
        int points = Service.Book.Find(Id)!.Statistics.GetValueOrDefault("WeeklyTotalScore");
        Play(new Start(0, 7, 7));
        Play(new Start(0, 14, 14));

        // A prize may still lie at the service or already be in the preferences, so both are added
        // up.
        Assert.Equal((story, 50, prizes), (story, points, Prefs.WeeklyChallengeReward + Service.Currency(Id, "WG")));
    }

    /// <summary>
    /// Evenings 0, 2, 4, 6 and 8 fall on today and give 5 * 10 = 50 points. The odd ones lie 14,
    /// 42, 70, 98 and 126 days ahead, and their points must not count for this week.
    /// </summary>
    private static Start WonOffline(int evening) => new(Points: 10, GameDay: evening % 2 * evening * 14, IsOffline: true);

    private void Play(Start start)
    {
        // Ahead is an offset, so it is moved by the gap between the wanted time and what the clock
        // says now.
        Game.Machine.Clock.Ahead += Now.AddDays(start.GameDay) - Game.Machine.Clock.GetUtcNow();
        Service.Clock.AdjustTime(Now.AddDays(start.ServiceDay));
        Game.Machine.Network.ClearScripts();
        if (start.IsOffline)
            Game.Machine.Network.Refuse();
        Restart(Game);
        if (start.Points > 0)
            ScoreHandler.SetTotalWeekScore(start.Points);
        GoHome(Game);
        GoHome(Game);
    }

    /// <param name="GameDay">What the game's clock says, counted from today.</param>
    /// <param name="ServiceDay">The same for the account service's clock.</param>
    public sealed record Start(int Points = 0, int GameDay = 0, int ServiceDay = 0, bool IsOffline = false);
}
