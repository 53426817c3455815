/*
 * Checks a game without a login: a refused network fails the login and the waiting request for the
 * time together, and the leaderboard week is computed from a given time alone.
 */
using System.Globalization;
using Quorvanta.Game.Account;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Account;

public sealed class LoggedOutAccountTests
{
    [Fact]
    public void A_login_fails_once_in_a_later_frame_and_takes_the_request_for_the_time_with_it()
    {
        using var game = HeadlessGame.StartEmpty();
        game.Machine.Network.Refuse();
        List<object> answers = [];
        PlayFabController.OnLoginResultRecieved += isLoggedIn => answers.Add(isLoggedIn);

        PlayFabController.InitialPlayFab();
        PlayFabController.GetPlayFabTime(time => answers.Add(time), error => answers.Add(error));
        // Callers may still be setting themselves up, so no answer may come inside the call.
        Assert.Empty(answers);
        game.Frame(5);

        Assert.Equal([false, PlayFabErrorCode.Unknown], answers);
    }

    /// <summary>
    /// One second before the boundary still belongs to the week of 10 July; Sunday 19 July goes
    /// back to Friday the 17th.
    /// </summary>
    [Theory]
    [InlineData("2026-07-17 20:29:59", "2026-07-10 20:30")]
    [InlineData("2026-07-17 20:30:00", "2026-07-17 20:30")]
    [InlineData("2026-07-19 01:00:00", "2026-07-17 20:30")]
    [InlineData("2026-01-01 23:00:00", "2025-12-26 20:30")]
    public void The_leaderboard_week_begins_on_Friday_at_half_past_eight(string now, string start) => Assert.Equal(
        DateTime.Parse(start, CultureInfo.InvariantCulture),
        LeaderboardCache.GetWeekStartUtc(DateTime.Parse(now, CultureInfo.InvariantCulture)));
}
