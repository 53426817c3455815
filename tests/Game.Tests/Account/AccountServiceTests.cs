/*
 * Sends hand-made requests straight to the account service, with no game or socket between, and
 * checks what it refuses and what it stores. Register opens an account and keeps its ticket in a
 * field, and Send puts that ticket into the header of each later request, so the last registration
 * decides who is calling. Post parses the reply, and Code and Works reduce it to an error code or
 * a yes or no. Time passes only when a test moves the service's fake clock.
 */
using System.Buffers.Text;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using System.Web;
using Quorvanta.Services;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Game.Tests.Account;

/// <summary>What the service does with callers that the game would never be.</summary>
public sealed class AccountServiceTests : IDisposable
{
    private const string Client = "client_id=quorvanta-desktop";

    private readonly AccountService _service = new();
    /// <summary>
    /// Whoever this ticket belongs to is the caller. It is empty until the first Register, and
    /// tests swap it to pose as somebody else.
    /// </summary>
    private string _ticket = "";

    public void Dispose() => _service.Dispose();

    [Fact]
    public void Only_the_right_password_or_a_living_ticket_opens_an_account()
    {
        string id = Register("ROSE");
        // The name is taken even in other letter case. Code does not store a ticket, so the calls
        // below still run as the registered player.
        Assert.Equal(1009, Code("RegisterPlayFabUser", """{"Username":"rose","Password":"another","TitleId":"QUORVANTA"}"""));
        Assert.Equal(1003, Code("LoginWithPlayFab", """{"Username":"ROSE","Password":"guessed","TitleId":"QUORVANTA"}"""));
        // Taking away a negative amount would add coins.
        Assert.Equal(1000, Code("SubtractUserVirtualCurrency", """{"VirtualCurrency":"GC","Amount":-5}"""));
        Assert.Equal(1059, Code("SubtractUserVirtualCurrency", """{"VirtualCurrency":"RG","Amount":5}"""));
        // One value is a number and not a text, so the whole call is refused. The check on "first"
        // below shows that its valid half was not saved either.
        Assert.Equal(1000, Code("UpdateUserData", """{"Data":{"first":"kept?","second":7}}"""));
        Assert.Equal(1000, Code("UpdateUserData", $$$"""{"Data":{"{{{new string('k', 257)}}}":""}}"""));
        Assert.Equal(1000, Code("GetUserInventory", $$$"""{"CustomTags":{"CoinShares":"{{{new string(' ', 40_000)}}}"}}"""));
        Assert.Equal(1000, Code("WritePlayerEvent", $$"""{"EventName":"Large","Body":"{{new string('x', 300_000)}}"}"""));
        Assert.Null(_service.Book.GetData(id, "first"));
        // The stored record must not contain the ticket from its 18th character on, so reading the
        // store does not yield a usable ticket.
        Assert.DoesNotContain(_ticket[17..], Assert.Single(_service.Store.Values("accounts")));

        (string ticket, _ticket) = (_ticket, $"{id}-forged");
        // The forged ticket names the right account, so the id alone opens nothing.
        Assert.Equal(1074, Code("GetTime", "{}"));
        _ticket = ticket;
        // The real ticket is back in place, so only its age can be the reason for the refusal.
        _service.Clock.Advance(TimeSpan.FromHours(25));
        Assert.Equal(1074, Code("GetTime", "{}"));
    }

    [Fact]
    public void Nobody_is_paid_twice_or_for_themselves_and_nobody_is_befriended_unasked()
    {
        (string friend, string me) = (Register("ROSE"), Register("LILY"));

        // The caller is LILY, who registered last. Her own code fails, ROSE's works once, and its
        // repetition fails, so ROSE is paid 300 a single time.
        Assert.Equal([false, true, false], new[] { me, friend, friend }.Select(id => Works("RedeemReferral", "referralCode", id)));
        Assert.Equal((300, 0), (_service.Currency(friend, "RG"), _service.Currency(me, "RG")));

        // Puts ROSE's id into LILY's own data only. That entry alone must not be enough to accept
        // a request that ROSE never made.
        _service.Book.SetData(me, "PendingFriendRequests", friend);
        Assert.False(Works("AcceptFriendRequest", "FriendId", friend));
    }

    [Fact]
    public void The_book_of_coins_takes_any_number_of_entries_counts_each_once_and_tells_whoever_names_some_only_those_and_the_latest()
    {
        string id = Register("ROSE");
        // The uploads cover run0 to run119 twice, then run100 to run219 and run50 to run169. That
        // is 220 different names at 10 coins each, hence 2200 below.
        foreach (int first in (int[])[0, 0, 100, 50])
            Upload(Enumerable.Range(first, 120).Select(i => KeyValuePair.Create($"run{i}", 10)));

        // No game has that much to tell at once.
        Upload(Enumerable.Range(0, 40_001).Select(i => KeyValuePair.Create($"run{i}", 10)));
        Assert.Equal(2200, _service.Currency(id));

        Assert.Equal(220, Told(null).Count);
        // run3 is an old entry and comes because it is named, run999 does not exist and adds
        // nothing, and the 50 latest make up the 51.
        JsonObject told = Told("run3 run999");
        Assert.Equal((51, "run3", 10), (told.Count, told.First().Key, (int)told["run3"]!["won"]!));

        // Each name maps to what was won and spent under it. The name is what lets the service
        // recognise an entry that it already has.
        void Upload(IEnumerable<KeyValuePair<string, int>> won) => Post("/Client/ExecuteCloudScript", new JsonObject
        {
            ["FunctionName"] = "UpdateVirtualCurrency",
            ["FunctionParameter"] = new JsonObject
            {
                ["coinShares"] = new JsonObject(won.Select(entry =>
                    KeyValuePair.Create(entry.Key, (JsonNode?)new JsonObject { ["won"] = entry.Value, ["spent"] = 0 }))),
            },
        }.ToJsonString());

        // The names are separated by spaces. Null sends no tag at all, which asks for the whole
        // book.
        JsonObject Told(string? names) => (JsonObject)Post("/Client/GetUserInventory",
            names is null ? "{}" : $$$"""{"CustomTags":{"CoinShares":"{{{names}}}"}}""")["data"]!["CoinShares"]!;
    }

    /// <summary>
    /// Bytes allocated stand in for the amount read. Ten times the players may cost at most twice
    /// as much.
    /// </summary>
    [Fact]
    public void A_look_at_the_rankings_reads_no_more_for_a_thousand_players_than_for_a_hundred()
    {
        string id = Register("ROSE");
        _service.Change(id, account => account.Statistics["WeeklyTotalScore"] = 1);
        long[] read = [.. ((int[])[100, 1000]).Select(players =>
        {
            for (int i = 0; i < players; i++)
            {
                // Scores fall from players + 1 to 2, so all of them beat ROSE's 1 and her
                // position, counted from zero, equals their number. The second round saves over
                // the ids of the first, which leaves 1000 rivals and not 1100.
                _service.Book.Save(new StoredAccount
                {
                    Id = $"{i}", Username = $"{i}", PasswordHash = "", Statistics = new() { ["WeeklyTotalScore"] = players - i + 1 },
                });
            }

            // Taken after the saving, so that only the two looks are counted.
            long before = GC.GetAllocatedBytesForCurrentThread();
            Assert.Equal(players, PositionAfterALook());
            return GC.GetAllocatedBytesForCurrentThread() - before;
        })];
        Assert.InRange(read[1], 1, 2 * read[0]);

        int PositionAfterALook()
        {
            JsonArray top = Board("GetLeaderboard", """{"StatisticName":"WeeklyTotalScore","StartPosition":0,"MaxResultsCount":100}""");
            Assert.Equal("0", (string?)top[0]!["PlayFabId"]);
            JsonArray around = Board("GetLeaderboardAroundPlayer", """{"StatisticName":"WeeklyTotalScore","MaxResultsCount":1}""");
            return (int)around[0]!["Position"]!;
        }

        JsonArray Board(string call, string body) => (JsonArray)Post("/Client/" + call, body)["data"]!["Leaderboard"]!;
    }

    [Fact]
    public void A_sign_in_code_needs_its_verifier_works_once_and_its_token_expires()
    {
        Register("ROSE");
        // The second address hides its real host behind a user part, and the third only begins
        // like the loopback address.
        Assert.All(["http://elsewhere.test/", "http://127.0.0.1@elsewhere.test/", "http://127.0.0.1.elsewhere.test/", "file:///secret"],
            back => Assert.Equal(HttpStatusCode.BadRequest, Authorize(back).Status));
        Assert.Null(Exchange(NewCode(), "guessed"));

        string code = NewCode();
        // The first exchange uses the code up, so the same code with the right verifier gives
        // nothing afterwards.
        string token = Exchange(code, "verifier")!;
        Assert.Null(Exchange(code, "verifier"));
        Assert.Equal(1264, Link(token + "A"));
        Assert.Null(Link(token));
        // The token linked a moment ago, so the refusal after an hour comes from its age.
        _service.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(1264, Link(token));

        // A page that asks for codes without end gets no more than a hundred to live.
        string first = NewCode(), last = first;
        for (int codes = 0; codes < 100; codes++)
            last = NewCode();
        // With the first one, 101 codes were made. The oldest had to go, while the newest still
        // works.
        Assert.Equal((true, false), (Exchange(first, "verifier") is null, Exchange(last, "verifier") is null));

        int? Link(string idToken) => Code("LinkOpenIdConnect", $$"""{"ConnectionId":"google","IdToken":"{{idToken}}"}""");

        // Only the hash of the verifier travels here. Exchange later sends the verifier itself,
        // which the service can compare with it.
        ServiceResponse Authorize(string back) => Send(HttpMethod.Get, $"/signin/authorize?{Client}&redirect_uri={back}&choice=test-rose"
            + $"&code_challenge_method=S256&code_challenge={Base64Url.EncodeToString(SHA256.HashData("verifier"u8))}", "");

        string NewCode() => HttpUtility.ParseQueryString(new Uri(Authorize("http://127.0.0.1:9/").Headers["Location"]).Query)["code"]!;

        string? Exchange(string code, string verifier) => (string?)Post("/signin/token",
            $"{Client}&client_secret=development-secret-of-the-test-sign-in&code={code}&code_verifier={verifier}"
            + "&redirect_uri=http://127.0.0.1:9/")["id_token"];
    }

    private string Register(string name)
    {
        JsonNode data = Post(
            "/Client/RegisterPlayFabUser", $$"""{"Username":"{{name}}","Password":"secret","TitleId":"QUORVANTA"}""")["data"]!;
        _ticket = (string)data["SessionTicket"]!;
        return (string)data["PlayFabId"]!;
    }

    /// <summary>
    /// A server function refuses inside a good answer, so the error has to be looked for in the
    /// data and not in errorCode.
    /// </summary>
    private bool Works(string function, string key, string value) =>
        Post("/Client/ExecuteCloudScript", $$$"""{"FunctionName":"{{{function}}}","FunctionParameter":{"{{{key}}}":"{{{value}}}"}}""")
            ["data"]!["Error"] is null;

    /// <summary>
    /// Null when the call succeeded, since the reply then has no errorCode.
    /// </summary>
    private int? Code(string call, string body) => (int?)Post("/Client/" + call, body)["errorCode"];

    private JsonNode Post(string path, string body) => JsonNode.Parse(Send(HttpMethod.Post, path, body).Body)!;

    private ServiceResponse Send(HttpMethod method, string path, string body) => _service.Answer(new ServiceRequest(
        method, new Uri("https://accounts.quorvanta.example" + path),
        new Dictionary<string, string> { ["X-Authorization"] = _ticket }, Encoding.UTF8.GetBytes(body)));
}
