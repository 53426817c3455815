/*
 * Plays the game against its own ad networks and the service that answers them, mostly through
 * taps and key presses as a player would make them. Settings, configuration and network answers
 * are prepared before the start, since networks begin to load as soon as the game runs. The tests
 * then follow an ad from its load to its reward, its closing and the state the game is left in.
 * One test swaps the in-process answers for a real socket to cut a download short.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Ads;

/// <summary>The game's own networks and their service. Pictures go to <c>artifacts/pictures/ads</c>.</summary>
public sealed class RealAdsTests : AdRig
{
    /// <summary>
    /// The level's button and its copy in the lesson share this name, so a path such as "Main/" or
    /// "TutorialPanel/" in front tells them apart.
    /// </summary>
    private const string CoinVideo = "Button-SpecialReward";

    [Theory]
    [InlineData("Persian")]
    [InlineData("English")]
    public void A_player_past_level_thirty_meets_every_kind_of_ad_and_buys_them_away(string language)
    {
        // One long journey, in which later steps need what earlier ones left: the loaded ads, the
        // coin balance and finally the purchase.
        Start(level: 31, language);
        Skip(90);
        Game.EnterLevel();
        Game.FinishLevel();
        Game.Advance(0.5);
        Look("ending");
        Game.Tap("Win/Next");
        // The limit of one second proves that no ad came between the level and Home.
        Game.WaitFor("Home", mostSeconds: 1);

        // The first chance has passed without one, and has had it loaded.
        Game.EnterLevel();
        Game.FinishLevel();
        Game.Tap("Win/Next");
        Game.WaitFor("Home");
        Game.Advance(2.5);
        // At 2.5 seconds the ad has no close button yet, and Escape must not get round that. At
        // 3.1 seconds the same key closes it, or the level could not be entered below.
        Game.Press(Key.Escape);
        Assert.Equal((true, false, false), (Game.Shows(Say("COMMON/AD/TEST")), Game.Shows("Ad/Close"), Game.CanTap("Home/Play")));
        Assert.True(Game.App.Audio.Paused);
        Look("interstitial");
        Game.Advance(0.6);
        Game.Press(Key.Escape);
        Game.EnterLevel();
        Assert.True(IsGameRunning && Music.Instance.IsPlaying);
        Look("level");

        int coins = CurrencyController.GetBalance();
        Game.Tap(CoinVideo);
        // The reward is booked while the ad is still open, but the balance on display waits. It
        // still has the old value 0.2 seconds after closing and then catches up, so the player
        // sees the coins arrive.
        Game.Advance(14);
        Assert.Equal((coins + 25, coins), (CurrencyController.GetBalance(), CurrencyController.GetDisplayBalance()));
        Look("earned");
        Game.Tap("Ad/Close");
        Game.Advance(0.2);
        Assert.Equal(coins, CurrencyController.GetDisplayBalance());
        Game.AdvanceUntil(() => CurrencyController.GetDisplayBalance() == coins + 25, mostSeconds: 3);

        Game.Tap(CoinVideo);
        // Six seconds are too few for the reward, so closing brings a toast and leaves the balance
        // alone.
        Game.Advance(6);
        Look("rewarded");
        Game.CloseAd();
        AwaitToast("ALERT/VIDEO/NOT_COMPLETE");
        Assert.Equal(coins + 25, CurrencyController.GetBalance());

        // What is loaded can still be seen without a network; then there is nothing.
        Machine.IsNetworkReachable = false;
        // The loss of the network is noticed only after a while, so the test waits until the game
        // knows of it.
        Game.AdvanceUntil(() => !Ads.HasInternetConnection);
        // Each pass uses up one loaded ad. It is closed early, so no coins are added and the sums
        // further down still hold.
        while (Ads.RewardAdIsReady())
        {
            Game.Tap(CoinVideo);
            Game.CloseAd();
            AwaitToast("ALERT/VIDEO/NOT_COMPLETE");
        }

        Game.Tap(CoinVideo);
        AwaitToast("ALERT/NETWORK/UNAVAILABLE");
        // The badge goes when there is neither an ad nor a network, and comes back by itself once
        // the network does.
        Assert.False(Game.Shows(CoinVideo + "/Badge"));
        Machine.IsNetworkReachable = true;
        Game.WaitFor(CoinVideo + "/Badge");

        Game.Await(Game.Get<IUiManager>().ShowMain(ViewNames.Home));
        Game.Advance(1);
        Game.Tap("remove_ads/Open");
        Game.Advance(1);
        Game.Tap("Price");
        // Opening the purchase changes nothing yet; the banner goes only when it is confirmed.
        Assert.True(Game.Shows("AdBanner"));
        Game.ConfirmPurchase();
        // The banner disappears at once, while the stage still keeps 160 at its bottom. After the
        // restart, in a level, that inset is 0.
        Assert.Equal((true, false, 160), (Ads.IsRemovedAds, Game.Shows("AdBanner"), Game.App.Stage.BottomInset));

        // The last interstitial is made long ago, in time and in levels, so that only the purchase keeps the next one away.
        Game.Restart(kill: true);
        Skip(90);
        Game.EnterLevel();
        Prefs.InterstitialAdShownAtLevel = 0;
        Assert.Equal((false, 0, false), (Game.Shows("AdBanner"), Game.App.Stage.BottomInset, Ads.CanShowInterstitialAd));
        // Buying the ads away leaves the voluntary video in place, and it still pays: 25 from the
        // first video and 25 from this one make 50.
        Game.Tap(CoinVideo);
        Game.WatchAd();
        Assert.Equal(coins + 50, CurrencyController.GetBalance());
        Assert.DoesNotContain(Game.Events, sent => sent.Name == "ad_revenue_paid");

        // Takes the same moment in a wide and a tall window, with three frames after each resize
        // before the picture. The window stays at 450 by 1000 afterwards, so the steps that follow
        // run in the tall layout.
        void Look(string name)
        {
            foreach ((string window, int width, int height) in ((string, int, int)[])[("wide", 1138, 640), ("tall", 450, 1000)])
            {
                Game.Resize(width, height);
                Game.Frame(3);
                Game.SavePicture($"ads/{language}/{name}-{window}");
            }
        }
    }

    [Fact]
    public void The_lesson_of_level_22_points_at_a_button_that_pays()
    {
        EnterLevelOfLesson(22);
        Game.SavePicture("ads/lesson");
        Assert.Equal((true, true), (Game.Shows("TutorialPanel"), Game.Shows(CoinVideo + "/Badge")));
        int coins = CurrencyController.GetBalance();

        // Taps go to the point on the screen and not to a named button, which proves that the spot
        // the lesson shows really works.
        Vector2 pointedAt = Game.Find("TutorialPanel/" + CoinVideo).WorldCentre;
        Game.TapAt(pointedAt);
        Game.Advance(0.5);
        // A second tap on the same spot, when the ad may already be there, must neither spoil the
        // reward nor double it: the balance ends exactly 25 higher.
        Game.TapAt(pointedAt);
        Game.WatchAd();
        Game.Advance(3);

        Assert.Equal((coins + 25, false), (CurrencyController.GetDisplayBalance(), Game.Shows("TutorialPanel")));
    }

    /// <summary>
    /// The level limit is inclusive: 10 shows the button at level 10, while 23 hides it at level
    /// 22. A daily cap of 0, or a reward of 0 or less, hides the button too, and without a button
    /// there is no lesson.
    /// </summary>
    [Theory]
    [InlineData(22, "LevelToShowRewardedVideo", 23, false, false)]
    [InlineData(10, "LevelToShowRewardedVideo", 10, true, true)]
    [InlineData(1, "LevelToShowRewardedVideo", 1, true, false)] // There a hand teaches how to swipe.
    [InlineData(22, "DailyInGameRvCap", 0, false, false)]
    [InlineData(22, "InGameRvCoin", 0, false, false)]
    [InlineData(22, "InGameRvCoin", -25, false, false)]
    public void The_lesson_comes_with_its_button_when_the_configuration_says_so(
        int level, string entry, int value, bool hasButton, bool isTaught)
    {
        // The configuration has to be changed before the next call, which starts the game.
        Configure(document => document["AdsSystemConfig"]![entry] = value);
        EnterLevelOfLesson(level);
        Assert.Equal((hasButton, isTaught), (Game.Shows("Main/" + CoinVideo), Game.Shows("TutorialPanel")));
    }

    [Fact]
    public void Before_it_is_known_whether_there_is_a_network_a_video_button_does_not_blame_it()
    {
        // The probe's answer is held back so that the tap falls while the state of the network is
        // still unknown. The toast must then speak of the video and not of the network.
        Machine.Network.Delay(".probe.", seconds: 2.9);
        Start();
        Game.Await(Game.Get<IUiManager>().ShowPanel(ViewNames.FreeCoin, ShowOrder.OVERRIDE_CURRENT));
        Game.Advance(0.6);
        Game.Tap("FreeCoin/Video");
        Game.WaitFor(Say("ALERT/VIDEO/UNAVAILABLE"), mostSeconds: 0.5);
    }

    /// <summary>
    /// Selling out one network forces the other to serve. TapsellPlus gives the reward at ten
    /// seconds, Adivery only when the ad is closed, so "heard" is what the caller knows before
    /// closing. Both end with the same order of callbacks.
    /// </summary>
    [Theory]
    [InlineData("Adivery", "opened rewarded", "shown tapsellplus, rewarded tapsellplus", 0)]
    [InlineData("TapsellPlus", "opened", "shown adivery, rewarded adivery", 1)]
    public void An_ad_pays_after_ten_seconds_in_sight_and_gives_the_game_back(string soldOut, string heard, string events, int clicks)
    {
        Machine.Settings.With($"Ads.{soldOut}.SoldOut", "true");
        Start();
        Ads.ShowRewardedAd("Test", Hear("opened"), () => Heard.Add($"closed, running: {IsGameRunning}"), Hear("rewarded"));
        Game.AdvanceUntil(() => Heard.Count > 0);
        Game.Tap("Ad/Creative");
        // A tap in the first moment opens no page, so a finger still tapping at the game does not
        // leave it.
        Assert.Empty(Machine.Platform.OpenedUrls);

        Game.Advance(5);
        Game.Tap("Ad/Creative");
        // Time in the background does not count: 5 seconds before it and 4.8 after make 9.8, not
        // yet enough, and 0.3 more make 10.1. The six seconds away would otherwise have paid long
        // before.
        Game.Minimise();
        Game.Advance(6);
        Game.Restore();
        Game.Advance(4.8);
        Assert.Equal(("opened", false), (Heard[^1], Game.Shows("Ad/Earned")));
        Game.Advance(0.3);
        Assert.Equal(heard, string.Join(' ', Heard));

        // Twice: in that corner the game has a button of its own.
        Vector2 close = Game.Find("Ad/Close").WorldCentre;
        Game.TapAt(close);
        // The second tap must not reach that button, which the check for an open panel below would
        // reveal.
        Game.TapAt(close);
        // The game already runs again when the closed callback is called, so a caller may go on
        // with play from there.
        Assert.Equal(["opened", "rewarded", "closed, running: True"], Heard);
        Assert.False(Game.Get<IUiManager>().IsPanelShowing);
        Assert.EndsWith(events, NewEvents("Test"), StringComparison.Ordinal);
        Assert.Equal((1, clicks), (Machine.Platform.OpenedUrls.Count, Game.Events.Count(sent => sent.Name == "ad_clicked")));
    }

    [Theory]
    [InlineData("Yes", "consent=1")]
    [InlineData("No", "consent=0")]
    public void TapsellPlus_knows_the_privacy_answer_from_its_first_request_on(string answer, string told)
    {
        Machine.Settings.With("Privacy.Region", "DE");
        Start();
        Game.WaitFor("PrivacyConsent");
        Game.Advance(1);
        Game.Tap($"PrivacyConsent/{answer}");
        Game.WaitFor("AdBanner");

        // Uri.Segments keeps the trailing slash of a segment, hence "tapsellplus/". Consent is the
        // last part of the query, and a single distinct value means that no earlier request went
        // out without the answer.
        Uri[] requests = [.. Machine.Network.Requests.Where(request => request.Segments is [.., "tapsellplus/", "next"])];
        Assert.Equal([told], requests.Select(request => request.Query.Split('&')[^1]).Distinct());
    }

    [Fact]
    public void No_prompt_opens_under_an_ad_and_none_is_lost()
    {
        Start();
        AskForReward();
        Game.Advance(1);
        // This reward would open a message on reaching Home. It has to wait while the ad covers
        // the screen and then appear within a second of its closing.
        Prefs.GameUpdateReward = 50;
        Game.Await(Game.Get<IUiManager>().ShowMain(ViewNames.Home));
        Game.Advance(2);
        Assert.False(Game.Get<IUiManager>().IsPanelShowing);

        Game.CloseAd();
        Game.WaitFor(ViewNames.Message, mostSeconds: 1);
    }

    [Fact]
    public void An_escape_too_many_closes_the_ad_and_not_the_panel_behind_it()
    {
        Start();
        Game.Await(Game.Get<IUiManager>().ShowPanel(ViewNames.FreeCoin, ShowOrder.OVERRIDE_CURRENT));
        // The toast is not awaited, so it is still on its way when the ad opens over the panel.
        Game.Get<IUiManager>().ShowAlertToast("+25").Forget();
        AskForReward();
        Game.Advance(1);
        Game.Press(Key.Escape);
        Game.Advance(0.3);
        // The ad must swallow this press if it comes too late for it; otherwise it would close
        // FreeCoin as well.
        Game.Press(Key.Escape);
        Assert.Equal((false, true), (Game.Get<IUiManager>().IsCovered, Game.Get<IUiManager>().IsPanelOpen(ViewNames.FreeCoin)));
    }

    [Fact]
    public void When_both_networks_are_sold_out_the_three_clips_pay()
    {
        Machine.Settings.With("Ads.TapsellPlus.SoldOut", "true").With("Ads.Adivery.SoldOut", "true");
        Start();
        for (int clip = 1; clip <= 3; clip++)
        {
            AskForReward();
            // After the first clip the last callback is "closed", so waiting for "opened" waits
            // for the new clip and not the one before.
            Game.AdvanceUntil(() => Heard.LastOrDefault() == "opened");
            Game.Advance(6);
            Game.SavePicture($"ads/clip-{clip}");
            // The clips pay at about 12 seconds: at 11.9 the count is still the old one, at 12.1
            // it has risen by one.
            Game.Advance(5.9);
            Assert.Equal(clip - 1, Prefs.RewardedAdWatched);
            Game.Advance(0.2);
            Assert.Equal((clip, true), (Prefs.RewardedAdWatched, IsGameRunning));
        }

        Assert.Empty(Game.Errors);
    }

    /// <summary>
    /// A null answer stands for the real picture without its last 5000 bytes. The other cases give
    /// no ad, an ad of zero seconds, or text where a picture belongs.
    /// </summary>
    [Theory]
    [InlineData("/next", "{}")]
    [InlineData("/next", """{ "picture": "https://ads.x.example/pictures/ads/ad-banner.webp", "seconds": 0, "link": "" }""")]
    [InlineData("/pictures/ads/", "no picture")]
    [InlineData("/pictures/ads/", null)]
    public void Nothing_counts_as_loaded_without_a_length_and_a_whole_picture(string address, string? answer)
    {
        byte[] picture = File.ReadAllBytes(Path.Combine(AppOptions.ShippedContent, "pictures/ads/ad-tea-house.webp"));
        Machine.Network.Answer(address, 200, answer is null ? picture[..^5000] : Encoding.UTF8.GetBytes(answer));
        // Without clips, only a loaded network ad could make a rewarded ad ready, so the last
        // check speaks for the networks alone.
        Machine.AdClips = [];
        Start();

        Assert.Equal("load_failed adivery, load_failed tapsellplus", Outcomes());
        Assert.False(Ads.RewardAdIsReady());
    }

    /// <summary>
    /// The first two calls differ only in format: a banner's placement is refused for a rewarded
    /// ad. An unknown network gets 401 for its key, and an escaped path out of the picture folder
    /// gets 404.
    /// </summary>
    [Theory]
    [InlineData("ads/adivery/next?key=local-development-app&format=Banner&placement=local-banner", 200)]
    [InlineData("ads/adivery/next?key=local-development-app&format=Rewarded&placement=local-banner", 404)]
    [InlineData("ads/tapsellplus/start?key=local-development-app", 401)]
    [InlineData("ads/other/start?key=", 401)]
    [InlineData("pictures/ads%2F..%2Fcoin.webp", 404)]
    public void The_service_refuses_what_it_does_not_know(string call, int status) =>
        Assert.Equal(status, (int)Ask("https://ads.quorvanta.example/" + call).Status);

    [Fact]
    public void A_picture_cut_on_a_real_socket_fails_its_load_and_the_next_load_is_shown()
    {
        // Port 0 lets the system choose a free port, so LocalEndpoint is usable only after Start,
        // and the addresses below are built from it.
        using var wire = new TcpListener(IPAddress.Loopback, 0);
        wire.Start();
        bool cutsPictures = true;
        new Thread(Serve) { IsBackground = true }.Start();
        Machine.Settings.With("Ads.Adivery.Address", $"http://{wire.LocalEndpoint}/ads/adivery/").With("Ads.TapsellPlus.Address", "");
        // The socket handler takes the calls to this listener, with the proxy off so that they go
        // straight to the loopback address.
        Machine.Adjust = options =>
            options with { HttpHandler = new InProcessHandler(Machine.Services, () => new SocketsHttpHandler { UseProxy = false }) };
        Machine.AdClips = [];
        Start();

        // A socket answers in real time, which the game's own clock would outrun, hence realTime.
        Game.AdvanceUntil(() => Outcomes() != "", mostSeconds: 60, realTime: true);
        Assert.Equal(("load_failed adivery", false), (Outcomes(), Ads.RewardAdIsReady()));

        // The serving thread reads this flag, so both sides use Volatile to see the change.
        Volatile.Write(ref cutsPictures, false);
        // Lets the pause after a failed load pass, so that a new one is tried.
        Skip(10);
        Game.AdvanceUntil(Ads.RewardAdIsReady, mostSeconds: 60, realTime: true);
        AskForReward();
        Game.WatchAd();
        Assert.Equal(["opened", "rewarded", "closed"], Heard);

        // By hand, since a well-behaved server cannot hang up in the middle of an answer.
        void Serve()
        {
            try
            {
                // The loop has no end of its own: when the test disposes the listener,
                // AcceptTcpClient throws and the catch lets the thread finish.
                while (true)
                {
                    using TcpClient client = wire.AcceptTcpClient();
                    using var reader = new StreamReader(client.GetStream());
                    string path = reader.ReadLine()?.Split(' ')[1] ?? "/";
                    // The headers are read up to the empty line before answering, because closing
                    // a socket with unread input can reset the connection and lose the answer.
                    while (reader.ReadLine() is { Length: > 0 })
                        continue;
                    byte[] body = Ask($"http://{wire.LocalEndpoint}{path}").Body;
                    // Only pictures are cut. The calls before them succeed, so the failure can
                    // come only from the download.
                    bool isCut = Volatile.Read(ref cutsPictures) && path.EndsWith(".webp", StringComparison.Ordinal);
                    // The header promises the whole length even when half is sent. For 1000 bytes
                    // the client gets 500 and then the end of the connection, which it must take
                    // as a failure.
                    string head = $"HTTP/1.1 200 OK\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n";
                    client.Client.Send(Encoding.ASCII.GetBytes(head));
                    client.Client.Send(body.AsSpan(0, isCut ? body.Length / 2 : body.Length));
                }
            }
            catch (Exception e) when (e is SocketException or IOException or InvalidOperationException)
            {
                // The test is over.
            }
        }
    }

    private void EnterLevelOfLesson(int level)
    {
        // Runs before the game is up: the lesson's mark is removed so that it counts as new, and
        // the three other lessons get a past day so that they do not come in its place.
        Start(level, prepare: () =>
        {
            App.Current.Store.Encrypted.DeleteKey("SeenTutorial_SpecialReward");
            foreach (string earlier in (string[])["shuffle_tutorial", "extra_word_tutorial", "hint_tutorial"])
                PlayerPrefsUtility.SetDate(earlier, new DateTime(2026, 7, 1));
        });
        Game.EnterLevel();
    }

    /// <summary>
    /// Turns the preload events into text such as "load_failed adivery". An event without a failure
    /// reason reads as "loaded", repeats are dropped and the rest is sorted, so neither retries nor
    /// the order of answers matter. It is empty until a network has answered.
    /// </summary>
    private string Outcomes() => string.Join(", ", EventsOf("background_preload").Where(sent => sent.Name != "ad_requested")
        .Select(sent => $"{sent.Properties.GetValueOrDefault("failure_reason") ?? "loaded"} {sent.Properties["ad_provider"]}")
        .Distinct().Order(StringComparer.Ordinal)).ToLowerInvariant();

    /// <summary>
    /// Asks the service directly, past the game's network, so delays and prepared answers do not
    /// apply here.
    /// </summary>
    private ServiceResponse Ask(string address) =>
        Machine.Services.Answer(new ServiceRequest(HttpMethod.Get, new Uri(address), new Dictionary<string, string>(), []));

    private void AwaitToast(LocalizeKey key)
    {
        Game.WaitFor(LocalizationUtils.GetLocalizedString(key), mostSeconds: 1);
        // Waits until the toast has gone, so that the next wait for the same text cannot be met by
        // this one.
        Game.AdvanceUntil(() => !Game.Get<IUiManager>().IsPanelShowing);
    }
}
