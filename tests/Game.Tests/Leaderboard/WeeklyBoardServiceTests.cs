/*
 * Checks the account service's weekly board through the requests of rivals, without opening the
 * game's panel. Upload sends a rival's points, Board asks for the leaderboard, and Scores reduces
 * that answer to ids and points. A request can itself close the old week and pay its prizes, so
 * the order of clock changes and requests matters.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Leaderboard;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Leaderboard;

public sealed class WeeklyBoardServiceTests : LeaderboardRig
{
    [Fact]
    public void The_first_request_of_a_new_week_pays_what_the_screen_promised_once()
    {
        Rival[] crowd = Begin(rivals: 12);
        int[] promised = [1000, 700, 500, 200, 200, 200, 200, 200, 200, 200, 0, 0];
        Assert.Equal(promised, Enumerable.Range(1, 12).Select(LeaderboardPrizes.GetPrizeBaseOnRank));
        Assert.Equal([1, 1, 2, 3, 4, 5], ((int[])[1700, 1000, 999, 500, 200, 199]).Select(LeaderboardPrizes.BoxRankOf));
        SetClocks(WeekEnd.AddSeconds(-1));
        var late = new Rival();
        Assert.Equal((12, 0), (Scores(late).Length, (int)Board(late)["Version"]!));

        SetClocks(WeekEnd);
        // Scores is evaluated first, so it is the request that turns the week; Board then reads
        // the version that resulted.
        Assert.Equal((0, 1), (Scores(late).Length, (int)Board(late)["Version"]!));
        Assert.Equal(promised, crowd.Select(rival => Service.Currency(rival.Id, "WG")));

        // The clock is corrected by a little, and passes the week's start again.
        late.Upload(10, new() { ["weeklyScore"] = 10 });
        // If crossing the boundary again began another week, the ten points would be gone or the
        // prizes paid twice.
        Service.Clock.AdjustTime(WeekEnd.AddSeconds(-2));
        Board(late);
        Service.Clock.AdjustTime(WeekEnd);
        Assert.Equal([(late.Id, 10)], Scores(late));
        Assert.Equal(promised, crowd.Select(rival => Service.Currency(rival.Id, "WG")));
    }

    [Fact]
    public void A_weeks_score_never_falls_counts_only_in_its_week_and_the_earlier_of_equals_leads()
    {
        Begin(rivals: 0);
        (Rival first, Rival second, Rival idle) = (new(), new(), new());
        // The V2 score counts only together with protocol version 2, so second starts with 40, and
        // first, which sends no version, with 70.
        second.Upload(1, new() { ["weeklyScore"] = 900, ["weeklyScoreV2"] = 40, ["weeklyProtocolVersion"] = 2 });
        first.Upload(1, new() { ["weeklyScore"] = 70, ["weeklyScoreV2"] = 900 });
        second.Upload(1, new() { ["weeklyScore"] = 70 });
        // Sending 70 again must not make first the later of the two, and 20 must not lower its
        // score.
        first.Upload(2, new() { ["weeklyScore"] = 70 });
        first.Upload(3, new() { ["weeklyScore"] = 20 });
        idle.Upload(1, new() { ["weeklyScore"] = 0 });
        // Points for a different week's start are ignored and zero earns no row, so idle is
        // missing from the list.
        idle.Upload(1, new() { ["weeklyScore"] = 900, ["weeklyPeriodStartUtc"] = "2026-07-03T20:30:00.0000000Z" });

        Assert.Equal([(first.Id, 70), (second.Id, 70)], Scores(idle));
    }

    private static JsonNode Board(Rival asker) =>
        asker.Call("GetLeaderboard", new() { ["StatisticName"] = "WeeklyTotalScore", ["StartPosition"] = 0, ["MaxResultsCount"] = 100 });

    private static (string, int)[] Scores(Rival asker) =>
        [.. Board(asker)["Leaderboard"]!.AsArray().Select(row => ((string)row!["PlayFabId"]!, (int)row["StatValue"]!))];
}
