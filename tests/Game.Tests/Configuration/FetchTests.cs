using System.Buffers.Text;
using System.Text;
using System.Text.Json.Nodes;
using Quorvanta.Engine.Storage;

namespace Quorvanta.Game.Tests.Configuration;

public sealed class FetchTests : ConfigurationRig
{
    private const string Failed = "remote_config_sync_failed";

    [Fact]
    public void A_fetch_tells_the_server_about_the_player_and_applies_its_answer()
    {
        JsonObject document = Document(version: 0, hintPrice: 33);
        (document["version"], document["country"], document["exchange_rates"]) = ("12", "IR", new JsonObject { ["USD"] = 1.5 });
        Serve(document);

        Assert.True(Fetch());

        JsonNode claims = JsonNode.Parse(Base64Url.DecodeFromChars(Fetches.Single().Query.Split('.')[1]))!;
        Assert.Equal("False", (string?)claims["data"]!["IsPersian"]);
        JsonNode player = JsonNode.Parse((string)claims["data"]!["properties"]!)!;
        Assert.Equal("290 0 0", $"{player["coins"]} {player["level_turkish"]} {player["dailystrike_turkish"]}");
        Assert.Equal((33, 12), (Config.InGameCurrencies.HintPrice, Prefs.CustomRemoteConfigVersion));
        Assert.Equal(1.5, (double)Prefs.ExchangeRates["USD"]!);

        // Neither the version nor the country is taken back by a document that says nothing, or something else.
        Serve("""{"country": "DE"}""");
        Assert.True(Fetch());
        Assert.Equal((12, true), (Prefs.CustomRemoteConfigVersion, Prefs.IsIranian));
        Assert.Equal([true, false], Events("remote_config_activated").Select(activated => (bool)activated["config_changed"]));
        Assert.Equal(["payment.quorvanta.example", "payment.domestic.quorvanta.example"], Fetches.Select(request => request.Host));
    }

    [Fact]
    public void A_host_that_was_written_as_an_address_and_the_web_api_of_the_settings_are_asked()
    {
        Assert.Empty(Machine.Settings.FindSlips(Machine.Settings));
        Machine.Settings.With("Hosts.International", "https://game.test/ ").With("Hosts.WebApi", "https://words.test/v3");

        Fetch();

        Assert.Equal("https://payment.game.test/remoteconfig/fetch", Fetches.Single().GetLeftPart(UriPartial.Path));
        Assert.Equal("https://words.test/v3/", StoreAssets.ForooshgahPeyvand);
    }

    [Fact]
    public void What_a_document_misspells_is_named()
    {
        Serve("""
            {"InGameCurrencies": {"HintPrise": 1}, "Own": 1,
             "StaticBundles": {"Items": [{"Popup": {"cover": ""}}, {"Popup": {"cover": ""}}]},
             "ZestrumAbTestingData": {"Challengers": [{"KeyToChallenge": "ThemeConfg"}, {"KeyToChallenge": "ThemeConfig"}]}}
            """);

        Fetch();

        Assert.Equal(
            [
                "RemoteConfig:InGameCurrencies: HintPrise is unknown", "RemoteConfig:StaticBundles: Items.Popup.cover is unknown",
                "RemoteConfig:ZestrumAbTestingData: the section ThemeConfg is unknown",
            ],
            Game.App.Console.Lines.Where(line => line.Text.Contains("is unknown"))
                .Select(line => line.Text[line.Text.IndexOf("RemoteConfig:", StringComparison.Ordinal)..]));
    }

    [Fact]
    public void Of_an_entry_that_stands_twice_the_last_counts()
    {
        Serve("""{"AdsSystemConfig": {"InGameRvCoin": 11, "InGameRvCoin": 22}}""");

        Assert.True(Fetch());

        Assert.Equal(22, Config.AdsConfig.InGameRvCoin);
        Assert.Contains(Game.App.Console.Lines, line => line.Text.Contains("RemoteConfig:AdsSystemConfig: An item with the same key"));
    }

    [Theory]
    [InlineData("silent", "network", "timeout", 20)]
    [InlineData("refused", "network", "connection_error", 0)]
    [InlineData("busy", "network", "http_error", 0)]
    [InlineData("array", "parse", "invalid_json", 0)]
    [InlineData("broken experiment", "apply", "apply_exception", 0)]
    [InlineData("Signing.Key", "request", "request_start_failed", 0)]
    [InlineData("Hosts.International", "request", "request_start_failed", 0)]
    public void A_failed_fetch_says_why_and_still_reports_its_end(string trouble, string stage, string reason, int seconds)
    {
        Action arrange = trouble switch
        {
            "silent" => () => Machine.Network.StaySilent(),
            "refused" => () => Machine.Network.Refuse(),
            "busy" => () => Machine.Network.Answer(FetchPath, status: 503),
            "array" => () => Serve("[]"),
            "broken experiment" => () => Serve("""{"ZestrumAbTestingData": {"Challengers": 3}}"""),
            _ => () => Machine.Settings.With(trouble, ""),
        };
        arrange();
        Game.App.Time.Scale = 0;
        List<bool> ends = [];
        RemoteConfigController.OnDataSyncTryCompleted += ends.Add;

        Fetch();

        Assert.Equal([false], ends);
        Assert.InRange(Game.App.Time.RealNow, seconds, seconds + 0.2);
        IReadOnlyDictionary<string, object> report = Assert.Single(Events(Failed));
        Assert.Equal((stage, reason, "default"), (report["failure_stage"], report["failure_reason"], report["fallback_source"]));
        Assert.True(Config.IsStartupConfigReady);
    }

    [Fact]
    public void Of_two_quick_fetches_only_the_second_counts()
    {
        List<bool> ends = [];
        RemoteConfigController.OnDataSyncTryCompleted += ends.Add;
        Machine.Network.Answer(FetchPath, body: Document(version: 1, hintPrice: 11).ToJsonString(), afterSeconds: 2);
        Config.SyncWithRemote(CancellationToken.None);
        Machine.Network.Answer(FetchPath, body: Document(version: 2, hintPrice: 22).ToJsonString(), afterSeconds: 1);
        Config.SyncWithRemote(CancellationToken.None);

        Game.Advance(3);

        Assert.Equal([true], ends);
        Assert.Equal(22, Config.InGameCurrencies.HintPrice);
        Assert.Empty(Events(Failed));
    }

    [Fact]
    public void The_retry_from_home_waits_for_a_steady_network_and_keeps_its_answer_for_the_next_launch()
    {
        Machine.IsNetworkReachable = false;
        Machine.Network.Refuse();
        Fetch();
        Machine.Network.ClearScripts();
        Serve(Document(version: 7, hintPrice: 33));

        Assert.True(Config.RequestHomeRemoteConfigRetry());
        Assert.False(Config.RequestHomeRemoteConfigRetry());
        foreach ((bool isReachable, double seconds) in new[] { (false, 5), (true, 1), (false, 0.1), (true, 1.4) })
        {
            Machine.IsNetworkReachable = isReachable;
            Game.Advance(seconds);
        }

        Assert.Single(Fetches);
        Game.Advance(0.5);
        Assert.Equal(2, Fetches.Count());
        Assert.Equal(BuiltInHintPrice, Config.InGameCurrencies.HintPrice);
        Assert.False(Config.RequestHomeRemoteConfigRetry());

        Machine.Network.Refuse();
        Game.Restart();
        Assert.Equal((33, 7), (Config.InGameCurrencies.HintPrice, Prefs.CustomRemoteConfigVersion));
    }

    [Fact]
    public void The_retry_from_home_gives_way_to_a_newer_start()
    {
        Machine.IsNetworkReachable = false;
        Machine.Network.Refuse();
        Fetch();
        Config.RequestHomeRemoteConfigRetry();
        Machine.Network.ClearScripts();
        Machine.Network.Answer(FetchPath, body: Document(version: 7, hintPrice: 33).ToJsonString(), afterSeconds: 5);
        Machine.IsNetworkReachable = true;

        Assert.True(Fetch());

        Assert.Equal((2, 33), (Fetches.Count(), Config.InGameCurrencies.HintPrice));
    }

    [Fact]
    public void The_retry_from_home_keeps_no_document_that_lacks_a_start_up_section()
    {
        Serve("[]");
        Fetch();
        JsonObject document = Document(version: 7, hintPrice: 33);
        document.Remove("ShopConfig");
        Serve(document);

        Config.RequestHomeRemoteConfigRetry();
        Game.Advance(1);

        Assert.Equal(2, Fetches.Count());
        Assert.False(Prefs.HasPendingRemoteConfig());
    }

    [Fact]
    public void The_generated_host_is_given_up_after_its_failures_until_the_next_month()
    {
        Config.Start().ForcedRemoteConfigSetting.GeneratedURLFailureCountLimit = 2;
        Machine.Network.Refuse();
        string july = WebsiteFinder.GetUrlForMonth(2026, 7);
        string august = WebsiteFinder.GetUrlForMonth(2026, 8);

        // A fetch that the game itself cancels is no failure of the host.
        Config.SyncWithRemote(new CancellationToken(canceled: true));
        for (int i = 0; i < 3; i++)
            Fetch();
        Machine.Clock.Advance(TimeSpan.FromDays(18));
        Fetch();

        Assert.NotEqual(july, august);
        Assert.Equal([july, july, "payment.quorvanta.example", august], Fetches.Select(request => request.Host));
    }

    [Theory]
    [InlineData(5, 1)]
    [InlineData(6, 0)] // the 21st
    public void Every_seventh_day_forgives_the_generated_host_its_failures(int daysLater, int failuresLeft)
    {
        Config.Start().ForcedRemoteConfigSetting.GeneratedURLFailureCountLimit = 2;
        Machine.Network.Refuse();
        Fetch();

        Machine.Clock.Advance(TimeSpan.FromDays(daysLater));
        WebsiteFinder.FindBareServerUrl();
        Assert.Equal(failuresLeft, Prefs.GeneratedURLFailureCount);

        // Once that day, not at every request.
        Fetch();
        WebsiteFinder.FindBareServerUrl();
        Assert.Equal(failuresLeft + 1, Prefs.GeneratedURLFailureCount);
    }

    [Fact]
    public void A_damaged_failure_count_does_not_stop_the_fetch()
    {
        Assert.True(Fetch());
        Dictionary<RowKey, object> rows = ((MemoryMedium)Machine.Medium).Rows;
        Dictionary<RowKey, object> before = new(rows);
        Prefs.GeneratedURLFailureCount = 1;
        Game.Frame();
        rows[rows.Single(row => !Equals(before.GetValueOrDefault(row.Key), row.Value)).Key] = new byte[40];

        Game.Restart();

        Assert.True(RemoteConfigController.ServerAnswer);
        Assert.Equal(0, Prefs.GeneratedURLFailureCount);
    }

    [Fact]
    public void Hosts_are_generated_by_the_operators_rule()
    {
        Assert.Equal(0xB410FF61F20015AD, WebsiteFinder.Fingerprint("abc"));
        Assert.Equal("000000000001.com", WebsiteFinder.GenerateWebsite(36));
        Assert.Equal("sgs46211e5w3.com", WebsiteFinder.GenerateWebsite(ulong.MaxValue));
    }

    [Fact]
    public void A_token_is_signed_as_the_server_expects()
    {
        byte[] salt = [.. Enumerable.Range(0, 64).Select(value => (byte)value)];

        string[] segments = Signer.Sign([], salt, "test-master-key", "com.example.quorvanta").Split('.');

        Assert.EndsWith("""PD0+Pw==","iss":"com.example.quorvanta"}""", Encoding.UTF8.GetString(Base64Url.DecodeFromChars(segments[1])));
        Assert.Equal("fsE-2I7x2CTBT6b5RKGWzEUiCnBfYnTE3XoWSQ4YDe1TASwlm1WJOH5esaEEvQzM8mWctNwPHCqb1SEymCop_Q", segments[2]);
        Assert.NotEqual(Signer.GetJWT([]), Signer.GetJWT([]));
    }
}
