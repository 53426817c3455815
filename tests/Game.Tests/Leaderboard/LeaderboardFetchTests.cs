/*
 * Checks what a leaderboard request yields when the service is slow, silent, senseless or out of
 * date: a live board, a stored one or a failure message. Begin from the rig signs a player in and
 * fills the service; tests then script the network, move the clocks and either open the page or
 * call Fetch, which sums up the outcome in a short string. Several tests need a successful fetch
 * first, because that is what puts a board into the store. The last test calls LeaderboardCache
 * directly, without a game.
 */
using System.Net;
using System.Text.Json.Nodes;
using Quorvanta.Game.Account;
using Quorvanta.Game.Leaderboard;
using Quorvanta.Game.Tests.Account;
using Quorvanta.Headless;
using Quorvanta.Services;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.Leaderboard;

public sealed class LeaderboardFetchTests : LeaderboardRig
{
    [Fact]
    public void Rows_whose_own_place_never_comes_appear_after_twelve_seconds_without_an_own_card()
    {
        Begin(rivals: 101, place: 102);
        // The rows arrive after 3 seconds but are held back for the player's own place, which
        // never comes. At 11.8 seconds the page is still loading; one second later the limit of
        // twelve has passed and the rows appear alone, without an error.
        Game.Machine.Network.Delay("GetLeaderboard", seconds: 3);
        Game.Machine.Network.StaySilent("GetLeaderboardAroundPlayer");
        Open(seconds: 11.8);
        Assert.Equal((true, 0), (IsLoading, RowCount));
        Game.Advance(1);
        Assert.Equal((false, 15, false, false), (IsLoading, RowCount, Game.Shows("Pinned"), Game.Shows("ErrorToast")));
    }

    [Fact]
    public void Silence_brings_the_stored_board_on_green_or_the_time_out_on_red()
    {
        Begin(rivals: 5);
        // This visit stores the weekly board that the silent one falls back on. The AllTime tab
        // has not been opened before, so it has nothing stored and can only report the time-out.
        Open();
        Close();
        Game.Machine.Network.StaySilent("GetLeaderboard");

        Open(seconds: 12.6);
        Assert.Equal((2, Say(Alert.LeaderboardCachedAlert)), (RowCount, Game.TextIn("ErrorToast")));
        Assert.True(ToastHas(Tokens.Color.ToastGood));
        SwitchTo("AllTime", seconds: 12.6);
        Assert.Equal((0, Say(Alert.ServerTimeOutAlert)), (RowCount, Game.TextIn("ErrorToast")));
        Assert.True(ToastHas(Tokens.Color.ToastBad));

        bool ToastHas(SkiaSharp.SKColor colour) =>
            ((Face)Game.Find("ErrorToast/Face").Get<Painted>().Painting!).Glaze == Glaze.From(colour);
    }

    [Fact]
    public void A_player_without_a_login_gets_one_first_within_the_twelve_seconds()
    {
        Begin(rivals: 5);
        // Only the service's clock moves, by more than a day, so the login obtained in Begin no
        // longer serves and the fetch has to get a new one.
        Service.Clock.Advance(TimeSpan.FromDays(1.1));
        // Returning null leaves a call to the service's normal answer; only the login fails.
        Service.Script = (call, _) => call.Name == "LoginWithPlayFab" ? AccountService.Error(1000) : null;
        Assert.Equal(Say(Alert.GeneralProblemAlert), Fetch());
        Assert.Equal((Say(Alert.GeneralProblemAlert), false), (Fetch(), PlayFabController.IsLogin));

        Service.Script = null;
        Game.Machine.Network.StaySilent("LoginWithPlayFab");
        Assert.Equal(Say(Alert.ServerTimeOutAlert), Fetch());
        Game.Advance(20);
        Game.Machine.Network.ClearScripts();
        // Eight seconds for the login still leave time for the board within the twelve, so this
        // fetch succeeds where the silent login timed out.
        Game.Machine.Network.Delay("LoginWithPlayFab", seconds: 8);
        Assert.Equal("5 live", Fetch());
    }

    [Fact]
    public void A_stored_week_ends_with_the_week_and_all_time_serves_for_months()
    {
        Begin(rivals: 2);
        // One minute before the week ends, both boards are fetched live and thereby stored. Two
        // minutes later the weekly one is refused, while the other is still served after 200 days.
        SetClocks(WeekEnd.AddMinutes(-1));
        Assert.Equal(("2 live", "2 live"), (Fetch(), Fetch(LeaderboardPageType.TopPlayers)));
        Game.Machine.IsNetworkReachable = false;
        Assert.Equal("2 stored", Fetch());

        SetClocks(WeekEnd.AddMinutes(1));
        Assert.Equal(Say(Alert.WeeklyLeaderboardUnavailableAlert), Fetch());
        SetClocks(WeekEnd.AddDays(200));
        Assert.Equal("2 stored", Fetch(LeaderboardPageType.TopPlayers));
    }

    [Fact]
    public void An_answer_that_a_new_week_or_another_account_has_overtaken_is_refused()
    {
        Begin(rivals: 2, place: 1);
        SetClocks(WeekEnd.AddSeconds(-5));
        Assert.Equal("3 live, own 1", Fetch());
        // The request leaves five seconds before the week ends and its answer comes five seconds
        // after, so a well-formed board is refused because it belongs to the old week.
        Game.Machine.Network.Delay("GetLeaderboard", seconds: 10);
        Assert.Equal(Say(Alert.GeneralProblemAlert), Fetch());

        Assert.Equal("3 live, own 1", Fetch(LeaderboardPageType.TopPlayers));
        // The account changes one second into the request, so the answer no longer belongs to the
        // current player.
        Tween.After(1, () => Prefs.FullPlayFabId = "ANOTHER");
        Assert.Equal(Say(Alert.GeneralProblemAlert), Fetch(LeaderboardPageType.TopPlayers));
    }

    [Fact]
    public void A_board_that_was_read_before_the_player_took_another_name_does_not_bring_the_old_one_back()
    {
        Begin(rivals: 2, place: 1);
        Service.Change(Id, account => (account.DisplayName, account.AvatarUrl) = ("Shirim", "Cat"));
        Fetch();
        Assert.Equal(("Shirim", "Cat"), (Prefs.UserDisplayName, Prefs.UserAvatar));
        Game.Machine.Network.AnswerSeconds = 5;
        // The name changes locally one second into a request that takes five. The answer still
        // carries "Shirim" and "Cat"; the board is accepted, but those must not overwrite the
        // newer choice.
        Tween.After(1, () =>
        {
            Prefs.UserDisplayName = "Shirin";
            Prefs.SetUserAvatar("Owl");
        });

        Assert.Equal("3 live, own 1", Fetch());

        Assert.Equal(("Shirin", "Owl"), (Prefs.UserDisplayName, Prefs.UserAvatar));
    }

    [Fact]
    public void A_place_far_down_reads_1K_unless_it_is_another_weeks()
    {
        Begin(rivals: 5);
        AnswerOwnPlace(version: 0);
        Open();
        // Position counts from zero, so 1499 is rank 1500, which is shortened to 1K.
        Assert.Equal("1K Roya 40", Game.TextIn("Pinned"));
        // A version that differs from the board's marks the place as another week's. The rows stay
        // live and only the own card is left out.
        AnswerOwnPlace(version: 1);
        Assert.Equal("5 live", Fetch());

        void AnswerOwnPlace(int version) => Game.Machine.Network.Answer("AroundPlayer", body: $$$"""
            {"data":{"Leaderboard":[{"PlayFabId":"{{{Id}}}","DisplayName":"Roya","Position":1499,"StatValue":40}],"Version":{{{version}}}}}
            """);
    }

    [Fact]
    public void Over_a_real_socket_a_slow_cut_or_senseless_answer_leaves_the_stored_board()
    {
        var machine = new TestMachine();
        // The address must be in place before Begin, which already logs in through it.
        UseAddress(machine, Serve().Address);
        Begin(rivals: 4, machine: machine);
        Assert.Equal("4 live", Fetch(realTime: true));

        // Broken markup, a missing list, a list of the wrong type, wrong elements, and a position
        // of int.MaxValue, for which adding one to get the rank would overflow.
        string[] nonsense =
        [
            "<html>", """{"data":{}}""", """{"data":{"Leaderboard":7}}""", """{"data":{"Leaderboard":[1,"x",{}]}}""",
            """{"data":{"Leaderboard":[{"PlayFabId":"A","Position":2147483647,"StatValue":1}]}}""",
        ];
        foreach (string body in nonsense)
        {
            Service.Script = (_, _) => ServiceResponse.Json(body);
            Assert.Equal("4 stored", Fetch(realTime: true));
        }

        // A header that cannot be sent makes the server drop the connection.
        Service.Script = (_, answer) => answer() with { Headers = new Dictionary<string, string> { ["\n"] = "" } };
        Assert.Equal("4 stored", Fetch(realTime: true));

        var release = new TaskCompletionSource();
        // Holds the server's answer until release is set, for two minutes at most. Fetch runs on
        // game time here, so its time-out passes without a real wait. Once released, the same
        // script returns null and the normal answer comes through.
        Service.Script = (_, _) => release.Task.Wait(TimeSpan.FromMinutes(2)) ? null : ServiceResponse.Empty(HttpStatusCode.GatewayTimeout);
        Assert.Equal("4 stored", Fetch());
        release.SetResult();
        Assert.Equal("4 live", Fetch(realTime: true));
    }

    /// <summary>
    /// The first case changes nothing and proves that the sample itself is usable. Turning 63 into
    /// 64 moves the saving time about 1,157 days on, past the WeekEnd given as the present. The
    /// others break the owner, the size, a row or the syntax, and each one spoils the whole board.
    /// </summary>
    [Theory]
    [InlineData("\"IsFromCache\":false", "\"IsFromCache\":false", true)]
    [InlineData("\"PlayerId\":\"ME\"", "\"PlayerId\":\"YOU\"", false)]
    [InlineData("\"Count\":100", "\"Count\":50", false)]
    [InlineData("Ticks\":63", "Ticks\":64", false)]
    [InlineData("Ticks\":63", "Ticks\":-63", false)]
    [InlineData("\"Rank\":1", "\"Rank\":0", false)]
    [InlineData("\"PlayFabID\":\"A\"", "\"PlayFabID\":\"\"", false)]
    [InlineData("\"AllPlayers\":[", "\"AllPlayers\":[null,", false)]
    [InlineData("\"PageType\":1", "\"PageType\":", false)]
    public void A_stored_board_is_used_whole_or_not_at_all(string part, string replacement, bool isUsable)
    {
        const string Stored = """
            {"PlayerId":"ME","StatisticName":"Player Total Score","Count":100,"SavedAtUtcTicks":639000000000000000,"Content":{"AllPlayers":[
            {"PlayerData":{"Rank":1,"Name":"","Score":5,"Avatar":"Owl","IsCurrentPlayer":false,"PlayFabID":"A"},
            "Position":0,"StatValue":5}],
            "CurrentPlayer":null,"PageType":1,"IsFromCache":false}}
            """;
        var page = new LeaderBoardPageModel(LeaderboardPageType.TopPlayers);

        string json = Stored.Replace(part, replacement);
        Assert.Equal(isUsable, LeaderboardCache.TryDecode(json, page, "ME", WeekEnd.UtcDateTime, out var board));
        if (board is not null)
        {
            // Encoding what was decoded must give the same text. IsFromCache is set back to match
            // the sample, and parsing the sample removes its line breaks before the comparison.
            string written = LeaderboardCache.Encode(page, "ME", board with { IsFromCache = false }, new DateTime(639000000000000000));
            Assert.Equal(JsonNode.Parse(Stored)!.ToJsonString(), written);
        }
    }

    /// <summary>What the page would get, in a few words.</summary>
    private string Fetch(LeaderboardPageType type = LeaderboardPageType.WeekTopPlayers, bool realTime = false)
    {
        var request = new LeaderBoardPageModel(type);
        LeaderBoardContentModel? board = Ask<LeaderBoardContentModel?>(Game, realTime: realTime, call: answer =>
        {
            // The callback has to be set before the request starts, since it is the way the answer
            // comes back.
            request.OnFetchComplete = answer;
            LeaderboardFetch.GetLeaderBoard(request);
        });
        // A null board must come with a failure key, otherwise Value throws. A board reads, for
        // example, "3 live, own 1": three rows, not from the cache, with the player at rank 1.
        return board is null
            ? Say(request.FailureMessageKey!.Value)
            : $"{board.AllPlayers.Count} {(board.IsFromCache ? "stored" : "live")}"
                + (board.CurrentPlayer is { } own ? $", own {own.PlayerData.Rank}" : "");
    }
}
