/*
 * Follows three kinds of banner through a running game: the network banner at the foot of the
 * screen, the full house banner that greets a returning player, and the mini card at the end of a
 * level. Whatever the start itself depends on, such as networks, configuration or a refused
 * connection, is set before Start, which launches the game on the prepared machine. Results are
 * then read from the ad events, the picture requests, the impression endpoint and the screen. The
 * house banner tests share ComeBack, which plays the player's return.
 */
using Quorvanta.Game.Ads;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Services.Ads;

namespace Quorvanta.Game.Tests.Ads;

public sealed class BannerTests : AdRig
{
    private const string Placement = "banner_default";
    /// <summary>
    /// The events of one complete success, as NewEvents words them. "requested" names no network
    /// because the rig cuts the provider "mediation" out of the text.
    /// </summary>
    private const string Shown = "requested, loaded tapsellplus, shown tapsellplus";

    private ImpressionEndpoint Impressions => Machine.Services.Endpoint<ImpressionEndpoint>();

    /// <summary>
    /// Counts from the beginning and never falls, so the tests compare it with an earlier reading.
    /// </summary>
    private int PicturesAsked => Machine.Network.Requests.Count(address => address.AbsolutePath.Contains("/pictures/avatar-"));

    /// <summary>
    /// A hold goes by its name: one "-shop" undoes two "+shop", but leaves "+offer" in force. A
    /// banner that returns after a hold is requested afresh, hence the events twice. In the third
    /// story 5.1 seconds exhaust the first network's time, so its late "1.loaded" changes nothing
    /// and the second network serves the banner.
    /// </summary>
    [Theory]
    [InlineData(20, "1.has show", "requested, not_eligible", false)]
    [InlineData(21, "1.has show show", $"{Shown}, requested, already_visible", true)]
    [InlineData(21, "show 5.1 1.loaded 2.loaded", "requested, load_timeout tapsellplus, loaded adivery, shown adivery", true)]
    [InlineData(21, "1.has +shop show 1", "", false)]
    [InlineData(21, "1.has show +shop +shop -shop 0.1", $"{Shown}, {Shown}", true)]
    [InlineData(21, "1.has show +shop +offer -shop 6", Shown, false)]
    [InlineData(21, "show +shop 1.loaded 6", "requested", false)]
    [InlineData(21, "1.has show +shop hide -shop 6", Shown, false)]
    [InlineData(21, "1.has show buy 6", Shown, false)]
    public void The_banner_shows_while_it_is_wanted_allowed_and_not_held_back(int level, string story, string events, bool shows)
    {
        Script();
        Start(level);
        // The home screen may have asked for a banner already. Hiding it and reading off its
        // events gives each story a clean beginning.
        Ads.HideBannerAd();
        NewEvents(Placement);
        First.IsSilent = Second.IsSilent = true;

        // The first letter picks the call, and the rest of a "+" or "-" word names the hold. "buy"
        // reaches the last arm, as any unknown word would.
        Play(story, AdTypeEnum.Banner, step => (step[0] switch
        {
            '+' => () => Ads.SuppressBannerAd(step[1..]),
            '-' => () => Ads.ResumeBannerAd(step[1..]),
            's' => () => Ads.ShowBannerAd(),
            'h' => () => Ads.HideBannerAd(),
            _ => (Action)Ads.HandleRemoveAds,
        })());

        Assert.Equal((events, shows), (NewEvents(Placement), First.ShowsBanner || Second.ShowsBanner));
    }

    [Fact]
    public void Failed_requests_are_repeated_ever_later()
    {
        Script();
        Start();
        int before = Game.Events.Count;
        Ads.ShowBannerAd();
        // Each round lasts a second, 59/60 from the clock and 1/60 from the frame. The sixth
        // request is due after 5 + 15 + 30 + 60 + 60 = 170 seconds, so 172 rounds take it in and
        // end well before a seventh.
        for (int second = 0; second < 172; second++)
        {
            Machine.Clock.Advance(TimeSpan.FromSeconds(59 / 60.0));
            Game.Frame();
        }

        DateTime[] asked = [.. EventsOf(Placement, before).Where(sent => sent.Name == "ad_requested").Select(sent => sent.TimestampUtc)];
        Assert.Equal([5, 15, 30, 60, 60], asked.Zip(asked[1..], (earlier, later) => Math.Round((later - earlier).TotalSeconds)));
    }

    [Fact]
    public void The_banner_covers_nothing_and_nothing_jumps_when_it_gives_way()
    {
        Start();
        Game.WaitFor("AdBanner");
        // Measured in pixels with the banner on screen and again when the shop has driven it away.
        // The stage must keep the banner's room meanwhile, or the button would move.
        Vector2 play = Game.App.Stage.ToPixels(Game.Find("Home/Play").WorldCentre);
        Assert.True(Game.Find("AdBanner").WorldRect.Top >= Game.App.Stage.Root.WorldRect.Bottom);
        Game.Tap("AdBanner");
        Assert.Equal(["https://kite-maker.example/"], Machine.Platform.OpenedUrls);

        Game.Await(Game.Get<IUiManager>().ShowPanel(ViewNames.Shop, ShowOrder.OVERRIDE_CURRENT));
        Game.Advance(2);
        Assert.False(Game.Shows("AdBanner"));
        Assert.Equal(play, Game.App.Stage.ToPixels(Game.Find("Home/Play").WorldCentre));

        Game.Press(Key.Escape);
        Game.EnterLevel();
        Assert.True(Game.Shows("Main") && Game.Shows("AdBanner"));
    }

    [Fact]
    public void Banner_and_strip_go_together_when_the_progress_falls_below_their_level_and_come_back_together()
    {
        Start();
        Game.WaitFor("AdBanner");
        // The game starts at level 30; 5 lies below the banner's level and 29 does not. Expecting
        // the same value twice rules out a strip without its banner and a banner without its
        // strip.
        foreach ((int unlocked, bool shows) in ((int, bool)[])[(5, false), (29, true)])
        {
            Prefs.MaxUnlockedLevel = Prefs.UnlockedLevel = unlocked;
            Game.Await(Game.Get<IUiManager>().ShowMain(ViewNames.Home));
            Game.Advance(3);
            Assert.Equal((shows, shows), (Game.Shows("AdBanner"), Game.App.Stage.BottomInset > 0));
        }
    }

    [Fact]
    public void A_house_banner_greets_a_return_once_a_day_and_never_under_an_ad()
    {
        Start();
        AskForReward();
        Game.Advance(2);
        Game.Tap("Ad/Creative");
        ComeBack();
        // The ad is still open, so this return neither shows nor counts a house banner. The one
        // opened address comes from the tap on the ad.
        Assert.Equal((1, false, 0), (Machine.Platform.OpenedUrls.Count, Game.Shows("FullBannerAd"), Impressions.CountOf("full")));
        Game.CloseAd();

        // The return under the ad has not used up the day's banner, so it comes now.
        ComeBack();
        Game.Tap("FullBannerAd/Download");
        Assert.Equal("https://library.quorvanta.example/", Machine.Platform.OpenedUrls[^1]);
        Game.Tap("FullBannerAd/Close");
        ComeBack();
        Assert.Equal((false, 1), (Game.Shows("FullBannerAd"), Impressions.CountOf("full")));

        Machine.Clock.Advance(TimeSpan.FromHours(24));
        ComeBack();
        Assert.Equal((true, 2), (Game.Shows("FullBannerAd"), Impressions.CountOf("full")));
    }

    [Fact]
    public void A_house_banner_that_is_given_no_gap_keeps_its_usual_one_and_without_a_link_it_has_no_button()
    {
        Configure(document =>
            Array.ForEach(["GapBetweenAds", "Url"], entry => document["Banners"]!["FullBanner"]!.AsObject().Remove(entry)));
        Start();
        ComeBack();
        Assert.False(Game.Shows("FullBannerAd/Download"));
        Game.Tap("FullBannerAd/Close");
        // Six hours are too few and one more is enough, so the usual gap lies between six and
        // seven hours.
        Machine.Clock.Advance(TimeSpan.FromHours(6));
        ComeBack();
        Assert.False(Game.Shows("FullBannerAd"));
        Machine.Clock.Advance(TimeSpan.FromHours(1));
        ComeBack();
        Assert.True(Game.Shows("FullBannerAd"));
    }

    // No answer, a server in trouble, and one that does not have them.
    [Theory]
    [InlineData(0, true)]
    [InlineData(503, true)]
    [InlineData(404, false)]
    public void Pictures_of_the_house_banners_that_may_come_yet_are_asked_for_again_but_not_with_every_screen(int status, bool mayCome)
    {
        if (status == 0)
            Machine.Network.Refuse("/pictures/");
        else
            Machine.Network.Answer("/pictures/", status);
        // Holds back the news of the connection, so that the count is read before it. Neither that
        // news, nor three screens, nor a return may then start another round of requests.
        Machine.Network.Delay(".probe.", seconds: 2);
        Start();
        int asked = PicturesAsked;
        Game.AdvanceUntil(() => Ads.HasInternetConnection);
        for (int screens = 0; screens < 3; screens++)
            Game.Await(Game.Get<IUiManager>().ShowMain(ViewNames.Home));
        ComeBack();
        Assert.Equal((asked, false), (PicturesAsked, Game.Shows("FullBannerAd")));

        Machine.Network.ClearScripts();
        Machine.Clock.Advance(TimeSpan.FromMinutes(5));
        // The first return may only fetch the pictures, which the second can then show. After a
        // 404 the count stands still, although the server would answer by now.
        ComeBack();
        ComeBack();
        Assert.Equal((mayCome, mayCome), (PicturesAsked > asked, Game.Shows("FullBannerAd")));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void After_a_start_without_a_network_a_house_banner_comes_with_it_and_a_server_that_is_down_is_then_left_alone(bool isServerUp)
    {
        Machine.Network.Refuse("/pictures/");
        Machine.IsNetworkReachable = false;
        Start();
        int asked = PicturesAsked;
        if (isServerUp)
            Machine.Network.ClearScripts();
        // The network comes back twice, but only the first time brings a second round of requests,
        // hence twice the count. By the second time the pictures are there, or the server has
        // already failed with the network up.
        foreach (bool isReachable in (bool[])[false, true, false, true])
        {
            Machine.IsNetworkReachable = isReachable;
            Game.Advance(10);
        }

        ComeBack();
        Assert.Equal((2 * asked, isServerUp), (PicturesAsked, Game.Shows("FullBannerAd")));
    }

    [Fact]
    public void A_house_banner_waits_for_the_end_of_the_word_with_which_the_player_comes_back()
    {
        Start();
        Game.EnterLevel();
        string word = Game.Level.AnswerWords[0];
        Vector2[] way = Game.WayOf(word);
        // ComeBack would let a second pass, and the banner could come before the finger is down.
        Game.SetFocus(false);
        Game.SetFocus(true);
        Game.PressAt(way[0]);
        Game.MoveThrough(way[1..]);
        // The finger rests on the last letter for a second. A banner that came now would cost the
        // player the word.
        Game.Advance(1);
        Game.Release();
        Game.Advance(1);
        Assert.Equal((word, true), (Game.Grid.Split(' ')[0], Game.Shows("FullBannerAd")));
    }

    /// <summary>
    /// A title is a text key or plain text. "Open 24/7" is no key despite its slash and is shown as
    /// it stands, while a key that the game does not know keeps the whole card away.
    /// </summary>
    [Theory]
    [InlineData(14, false, "HOUSE/RIDDLES/TITLE", null)]
    [InlineData(16, false, "HOUSE/RIDDLES/TITLE", "HOUSE/RIDDLES/TITLE")]
    [InlineData(16, false, "Open 24/7", "Open 24/7")]
    [InlineData(16, false, "HOUSE/AUTUMN/TITLE", null)]
    [InlineData(16, true, "HOUSE/RIDDLES/TITLE", null)]
    [InlineData(16, false, "HOUSE/RIDDLES/TITLE", "HOUSE/RIDDLES/TITLE", "")]
    public void The_mini_card_joins_the_ending_from_its_level_on_unless_ads_are_removed_or_its_text_is_newer_than_the_game(
        int level, bool isRemoved, string title, string? shown, string link = "https://riddles.quorvanta.example/")
    {
        Configure(document => (document["Banners"]!["Mini"]!["Title"], document["Banners"]!["Mini"]!["Url"]) = (title, link));
        // Set in the preparation, so the game already starts with the ads removed.
        Start(level, prepare: () => AdsPlayerPrefs.IsAdsRemoved = isRemoved);
        Game.EnterLevel();
        Game.FinishLevel();
        Game.Advance(0.5);

        Assert.Equal((shown is null ? 0 : 1, shown is not null), (Impressions.CountOf("mini"), Game.Shows("MiniBannerAd")));
        Assert.True(shown is null || Game.Shows(LocalizationUtils.FindLocalizedString(shown) ?? shown));
        Assert.Equal(shown is not null && link != "", Game.Shows("MiniBannerAd/Download"));
    }

    /// <summary>
    /// The second at the end gives a banner time to appear, so a test can look at the screen right
    /// after.
    /// </summary>
    private void ComeBack()
    {
        Game.SetFocus(false);
        Game.SetFocus(true);
        Game.Advance(1);
    }
}
