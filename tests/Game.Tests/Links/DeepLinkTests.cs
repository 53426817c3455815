/*
 * Checks how a URL becomes a deep link with a target and a campaign, and how such links are
 * reported, remembered and handed to handlers. The parser is tested alone; the other tests start a
 * headless game and pass it links as start arguments or through ReceiveArguments, as a second
 * start would. Results are read from the analytics events, from LastOpened and from what a handler
 * heard.
 */
using Quorvanta.Core.DeepLinks;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Links;

public sealed class DeepLinkTests
{
    /// <summary>
    /// The target comes from a query value such as target, route or screen, else from the host of
    /// the game's own scheme or the first path segment of a web link. It is lowercased, and a run
    /// of other characters becomes one underscore. A query after the # counts too, and the last
    /// value wins, so screen gives c. Empty values are passed over. A nested link replaces the
    /// outer one but inherits its campaign if it has none. deep_link goes before url, and a value
    /// there that is no full link ends the search.
    /// </summary>
    [Theory]
    [InlineData(" quorvanta://shop/offer?campaign=Spring%20Sale ", "shop", "spring_sale")]
    [InlineData("https://q.example/Levels/12/", "levels", null)]
    [InlineData("https://Q.example", "q.example", null)]
    [InlineData("quorvanta:", "root", null)]
    [InlineData("quorvanta://shop?Target=Daily+Challenge&campaign_id=&utm_campaign=!!!", "daily_challenge", "unknown")]
    [InlineData("quorvanta://x?route=%20%20Hello,%20World!!%20&campaign=__%D8%A8%D9%87%D8%A7%D8%B1", "hello_world_", "__بهار")]
    [InlineData("quorvanta://x?screen=a&campaign=%zz#/path?screen=b&screen=c", "c", "zz")]
    [InlineData("https://s.example/go?campaign=out&url=a://no&deep_link=quorvanta%3A%2F%2Fshop", "shop", "out")]
    [InlineData("https://s.example/go?campaign=out&deep_link=&link=quorvanta%3A%2F%2Fshop%3Fcampaign%3Din", "shop", "in")]
    [InlineData("https://s.example/go?deep_link=/levels/12&url=quorvanta://shop", "go", null)]
    [InlineData("/levels/12", null, null)]
    [InlineData(@"C:\levels\12", null, null)]
    [InlineData("levels", null, null)]
    [InlineData("//\u200E", null, null)]
    [InlineData("https://s.example/go?link=file://%E2%80%8E", "go", null)]
    [InlineData(" ", null, null)]
    public void A_link_gives_a_target_and_a_campaign_or_is_refused(string url, string? target, string? campaign)
    {
        bool isLink = DeepLinkParser.TryParse(new RawDeepLink(url, "app_link", "desktop"), out DeepLinkData? link);

        // Comparing the three together also makes sure that a refused link leaves no data behind.
        Assert.Equal((target is not null, target, campaign), (isLink, link?.Target, link?.CampaignId));
    }

    [Fact]
    public void A_link_of_the_first_or_a_second_start_is_reported_once_until_64_others_have_come()
    {
        const string Link = "quorvanta://shop/offer?campaign=Spring%20Sale";
        // The link arrives with the first start, next to an argument that is no link and must not
        // be reported as one.
        using var machine = new TestMachine { Adjust = options => options with { Arguments = [Link, "--notification=a:Coin:0"] } };
        using var game = HeadlessGame.Start(machine);
        // The second start brings the same link bare and wrapped in a web link, and neither adds
        // an event.
        game.App.ReceiveArguments([Link, "https://s.example/?link=" + Uri.EscapeDataString(Link)]);

        IReadOnlyDictionary<string, object> sent = Assert.Single(Opened()).Properties;
        Assert.Equal(
            ["shop", "app_link", "spring_sale", false],
            [sent["deeplink_target"], sent["deeplink_source"], sent["campaign_id"], sent["is_deferred"]]);
        Assert.Equal(Link, game.Get<DeepLinks>().LastOpened?.RawUrl);
        Assert.Equal("Home", game.Get<IUiManager>().CurrentMain);
        Assert.DoesNotContain(game.App.Console.Lines, line => line.Text.Contains("DeepLinking"));

        // The link and 63 others make 64 remembered, so its return is still recognised and the
        // count stays at 64.
        game.App.ReceiveArguments([.. Enumerable.Range(0, 63).Select(number => $"quorvanta://{number}a"), Link]);
        Assert.Equal(64, Opened().Count());
        // The 64th other link pushes out the oldest. Seeing the link again did not renew its
        // place, so it is forgotten and reported anew: 64 and 2 make 66.
        game.App.ReceiveArguments(["quorvanta://last", Link]);
        Assert.Equal(66, Opened().Count());

        IEnumerable<AnalyticsEvent> Opened() => game.Events.Where(reported => reported.Name == AnalyticsEventNames.DeepLinkOpened);
    }

    [Fact]
    public void A_handler_hears_its_target_until_it_is_disposed_whatever_the_others_do()
    {
        using var game = HeadlessGame.Start();
        DeepLinks links = game.Get<DeepLinks>();
        List<string> heard = [];
        game.App.ReceiveArguments(["quorvanta://shop_offers/1"]);
        // Registered first, so its exception would keep the link from the next handler if it were
        // not contained.
        links.RegisterHandler("shop_offers", _ => throw new InvalidOperationException("Broken."));
        // The name is normalised like a target, so "Shop Offers" hears shop_offers. With
        // replayLast it is given /1, which came before anyone listened.
        IDisposable registration = links.RegisterHandler("Shop Offers", link => heard.Add(link.Uri.AbsolutePath), replayLast: true);

        game.App.ReceiveArguments(["quorvanta://shop_offers/2", "quorvanta://map/3"]);
        registration.Dispose();
        game.App.ReceiveArguments(["quorvanta://shop_offers/4"]);

        // /3 had another target and /4 came after the handler was disposed.
        Assert.Equal(["/1", "/2"], heard);
    }

    [Theory]
    [InlineData("key", "Activate RequestDeferredDeepLink ReportAppOpen")]
    [InlineData(" ", "")]
    public void Attribution_is_asked_once_invents_no_link_and_is_not_needed_for_other_links(string key, string calls)
    {
        using var machine = new TestMachine();
        // The key has to be set before the start, since attribution is set up from it. A blank key
        // leads to no call at all.
        machine.RecordSdkCalls().Settings.With("Analytics.AppMetricaApiKey", key);
        using var game = HeadlessGame.Start(machine);
        game.Advance(1);
        Assert.Null(game.Get<DeepLinks>().LastOpened);

        game.App.ReceiveArguments(["quorvanta://shop"]);
        Assert.Equal("shop", game.Get<DeepLinks>().LastOpened?.Target);
        game.Quit();

        string[] ofInterest = ["Activate", "RequestDeferredDeepLink", "ReportAppOpen"];
        // The filter keeps the order of the calls, so one string checks the order and that none is
        // repeated.
        Assert.Equal(calls, string.Join(' ', machine.CallsTo("AppMetrica").Select(call => call.Call).Where(ofInterest.Contains)));
    }
}
