/*
 * Runs a seeded game for 80 steps in which Disturb upsets the network, the account service, the
 * clock or the window, while PlayLevel and the tour's Mash act as the player. Begin must come
 * first, since it installs the game and the ledger that the rest relies on. After MakeSound,
 * ComeTo walks the player from view to view, and the checks compare the game with the ledger, the
 * service and the points counted in each frame. Most findings gather in one list, which is
 * asserted empty at the end.
 */
using System.Text.Json.Nodes;
using Quorvanta.Game.Account;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Account;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Backend;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>
/// From a seed, everything around a game goes wrong, while its player wins levels and clicks on whatever there is. Then the world is sound
/// again, and the game must get well without a restart.
/// </summary>
public sealed class WildWorldTests(ITestOutputHelper output) : AccountRig
{
    /// <summary>Parts of addresses. The first is in all of them.</summary>
    private static readonly string[] Hosts = ["", "/Client/", "/Client/Login", "ads.", "backend.", "store.", "remoteconfig", "probe."];

    /// <summary>
    /// Given to the clock's Ahead, so negative days put the game in the past; -9690 is about 26 and
    /// a half years.
    /// </summary>
    private static readonly double[] DaysOfWrongClocks = [-9690, -14, -1, -0.1, 0.1, 1, 14, 365];

    /// <summary>What the player says to whatever opens by itself. Everything else is closed.</summary>
    internal static readonly string[] Answers =
    [
        "PrivacyConsent/Yes", "NotificationPermission/Yes", "GiftPopup/Claim", "Spinner/Spin", "DoubleReward/Claim", "Prize/Open",
        "Prize/Claim", "Message/Action", "Message/Accept", "LoadLevel/Yes", "Chapter/Back", "DailyChallengeExit/Exit",
    ];

    private readonly TestMachine _machine = new TestMachine().WithEveryPrompt();
    /// <summary>
    /// Keyed by the start of the week in UTC, and filled only while the clock is right.
    /// </summary>
    private readonly Dictionary<DateTime, int> _pointsByWeek = [];
    private readonly HashSet<string> _answered = [];
    private readonly List<string> _amiss = [];
    private Random _dice = null!;
    private HeadlessGame _game = null!;
    private Ledger _ledger = null!;
    /// <summary>
    /// The total at the last count, from which CountPoints takes the difference.
    /// </summary>
    private int _score;

    private enum Trouble
    {
        None, NoNetwork, Silence, Errors, LateRequests, LateAnswers, OneLostAnswer, LostCalls, WrongClock, OtherZone, Minimised, Asleep,
    }

    private static CoinItemModel? FreePack => ShopRig.Config.ShopConfig!.CoinItems!.Find(pack => pack.Id == ShopRig.FreePack);

    /// <summary>
    /// Worked out anew at each use, so it moves on with the game's clock.
    /// </summary>
    private static DateTime Week => LeaderboardCache.GetWeekStartUtc(TimeController.GetCurrentTime(DateTimeKind.Utc));

    private IUiManager Ui => _game.Get<IUiManager>();

    [Theory]
    [MemberData(nameof(WildSeeds.Usual), MemberType = typeof(WildSeeds))]
    public void However_wrong_the_world_was_the_game_gets_well_without_a_restart(int seed)
    {
        _dice = new Random(seed);
        _machine.Chance = new Random(seed);
        Begin();
        for (int step = 0; step < 80; step++)
        {
            // Troubles pile up: about 20 are drawn in a run, and only None, one in twelve, clears
            // earlier ones on the way.
            if (_dice.Next(4) == 0)
                Disturb();
            if (_game.App.IsQuitting || _dice.Next(80) == 0)
                _ledger.Restart();
            if (_dice.Next(4) == 0)
                PlayLevel();
            else
                WildTourTests.Mash(_game, _dice);
            _game.Frame(_dice.Next(4) == 0 ? _dice.Next(600) : _dice.Next(30));
        }

        // No restart from here on, so whatever failed before must be taken up again by the running
        // game.
        MakeSound();
        ComeTo(ViewNames.Home);
        _game.Advance(60);
        ComeTo(ViewNames.Main);
        _game.FinishLevel();
        ComeTo(ViewNames.Home);
        CheckAccount();
        CheckServices();

        // The new day finds the game minimised but alive, so daily things must renew themselves
        // without a start.
        _game.Minimise();
        _machine.Clock.Advance(TimeSpan.FromDays(1));
        _game.Restore();
        CheckNextDay();
        Assert.True(_amiss.Count == 0, string.Join("; ", _amiss));
    }

    /// <summary>
    /// A new player, or one whose next start is disturbed. The account service is as wrong about the time as the game is, or always right.
    /// </summary>
    private void Begin()
    {
        (int level, bool isNew, bool isServiceRight) = (_dice.Next(7, 60), _dice.Next(2) == 0, _dice.Next(2) == 0);
        _machine.Settings.With("Backend.Enabled", "true");
        // The very first start is already in trouble here. There is no game yet, which is why
        // Disturb guards its Minimised case.
        if (isNew)
            Disturb();
        _game = Install(machine: _machine, prepare: () =>
        {
            PlayScreen.GivePast(level, _dice.Next(2) == 0 ? "English" : "Persian");
            Prefs.SetFirstVisitGame();
        });
        _ledger = new Ledger(_game);
        _game.FrameRan += _ =>
        {
            // Repeated in every frame because Ahead can change at any step. With the machine a day
            // ahead, a right service has that day taken off again, while the other shares the
            // mistake.
            Service.Clock.AdjustTime(_machine.Clock.GetUtcNow() - (isServiceRight ? _machine.Clock.Ahead : TimeSpan.Zero));
            CountPoints();
        };
        if (isNew)
            return;

        // Half of the older players sign in first, while the world is still sound.
        if (_dice.Next(2) == 0)
        {
            ComeTo(ViewNames.Home);

            // "Stay in touch?" comes a while after the wheel has closed.
            _game.Advance(5);
            ComeTo(ViewNames.Home);
            _game.SignInWithGoogle();
        }

        Disturb();
        _ledger.Restart();
    }

    /// <summary>Those that a wrong clock has put into another week may be lost.</summary>
    private void CountPoints()
    {
        int won = ScoreHandler.GetTotalScoreOfAllLanguages() - _score;
        // Moved on even when the clock is wrong, or those points would be booked later. If the
        // total goes from 100 to 130 under a wrong clock and then to 150 under a right one, only
        // 20 are booked.
        _score += won;
        if (won != 0 && _machine.Clock.Ahead == TimeSpan.Zero)
            _pointsByWeek[Week] = _pointsByWeek.GetValueOrDefault(Week) + won;
    }

    private void Disturb()
    {
        Trouble trouble = _dice.GetItems(Enum.GetValues<Trouble>(), 1)[0];
        string host = _dice.GetItems(Hosts, 1)[0];
        // The log of a failed seed shows which troubles came, and in what order.
        output.WriteLine($"{trouble} {host}");
        switch (trouble)
        {
            case Trouble.None:
                MakeSound();
                break;
            case Trouble.NoNetwork:
                _machine.IsNetworkReachable = false;
                _machine.Network.Refuse();
                break;
            case Trouble.Silence:
                _machine.Network.StaySilent(host);
                break;
            case Trouble.Errors:
                // The first is a hotel's, which answers everything with its own page.
                _machine.Network.Answer(host, _dice.GetItems([200, 401, 404, 429, 500, 503], 1)[0], "<html></html>");
                break;
            case Trouble.LateRequests:
                _machine.Network.Delay(host, _dice.Next(1, 40));
                break;
            case Trouble.LateAnswers:
                _machine.Network.AnswerSeconds = _dice.NextDouble() * 5;
                break;
            case Trouble.OneLostAnswer:
                int left = _dice.Next(1, 12);
                // Only one answer is lost: with left at 3, two pass, the third throws, and the
                // count then runs below zero and never meets it again.
                _machine.Network.Distort = body => --left == 0 ? throw new HttpRequestException("The answer is lost.") : body;
                break;
            case Trouble.LostCalls:
                Service.Script = (_, answer) => _dice.Next(3) == 0 ? Mishap(answer, _dice) : null;
                break;
            case Trouble.WrongClock:
                _machine.Clock.Ahead = TimeSpan.FromDays(_dice.GetItems(DaysOfWrongClocks, 1)[0]);
                break;
            case Trouble.OtherZone:
                // Whole hours from -11 to 13. MakeSound does not set the zone back, so the final
                // checks may run in this one.
                var offset = TimeSpan.FromHours(_dice.Next(-11, 14));
                _machine.Clock.SetLocalTimeZone(TimeZoneInfo.CreateCustomTimeZone("There", offset, "There", "There"));
                break;
            case Trouble.Minimised when _game is not null:
                _game.Minimise();
                _machine.Clock.Advance(TimeSpan.FromDays(_dice.NextDouble() * 9));
                // Frames run while the window is still minimised, so the game meets the later time
                // before it is restored.
                _game.Frame(_dice.Next(60));
                _game.Restore();
                break;
            case Trouble.Asleep:
                // The time jumps by 0 to 39 hours between two frames, with no minimising to
                // announce it.
                _machine.Clock.Advance(TimeSpan.FromHours(_dice.Next(40)));
                break;
        }
    }

    private void MakeSound()
    {
        // Removed before Arrive, so that nothing it sets off meets the script.
        Service.Script = null;
        Arrive();
        _machine.IsNetworkReachable = true;
        _machine.Network.ClearScripts();
        _machine.Network.Distort = null;
        _machine.Clock.Ahead = TimeSpan.Zero;
    }

    private void PlayLevel()
    {
        if (_game.CanTap("Home/Play"))
        {
            _game.Tap("Home/Play");
            _game.Advance(2.5);
        }

        // A popup or an ad may be in front of the level; then this step does nothing more.
        if (Ui is not { CurrentMain: ViewNames.Main, IsPanelShowing: false, IsCovered: false })
            return;
        // The query is lazy: each row is asked whether it is shown only when its turn comes, so
        // one uncovered by an earlier swipe is skipped.
        foreach (string word in _game.Get<GameplaySession>().WordRegion!.Lines.Where(row => !row.IsShown).Select(row => row.Answer))
            _game.Swipe(word);
        _game.Advance(3);
        if (_game.CanTap("Win/Next"))
            _game.Tap("Win/Next");
    }

    private void CheckAccount()
    {
        // Asserted at once, because the comparisons below need the account of a logged-in player.
        Assert.True(PlayFabController.IsLogin, "The player is not logged in.");
        Check("levels and score", Progress == ProgressOf(Id));
        // Three counts must agree: the ledger's on top of the 290 at the start, the game's and the
        // service's.
        Check("coins", 290 + _ledger.Sum == Coins && Coins == Service.Currency(Id));
        int onService = Service.Book.Find(Id)!.Statistics.GetValueOrDefault("WeeklyTotalScore");
        // The smaller of the two must reach the booked points. More is allowed, since points won
        // under a wrong clock are not booked: with 120 booked, 150 and 130 pass, but 150 and 110
        // do not.
        Check("points of the week", Math.Min(ScoreHandler.GetWeeklyTotalScoreOfAllLanguages(), onService) >= _pointsByWeek.GetValueOrDefault(Week));
        Check("invitation code", Prefs.PlayFabInviteCodeOwnerId == Id);
    }

    private void CheckServices()
    {
        var ads = _game.Get<AdManager>();
        // An equality, so a banner that shows when it should not is found as well as a missing
        // one.
        Check("banner", _game.Shows("AdBanner") == (GameState.MaxUnlockedLevel >= 20 && !ads.IsRemovedAds));
        // Stays empty if neither callback comes, so an ad that ends in silence fails the check
        // too.
        string ending = "";
        ads.ShowRewardedAd("Test", onRewarded: () => ending = "rewarded", onFailure: () => ending = "failed");
        _game.WatchAd();
        Check("rewarded ad", ending == "rewarded");

        ComeTo(ViewNames.Home);
        _game.Tap("OpenLeaderboard");
        ComeTo(ViewNames.Leaderboard);
        Check("rankings", _game.Shows(Id[..6]) && !_game.Shows("ErrorToast"));

        ComeTo(ViewNames.Home);
        // Read only now, as the ad and the answers given on the way may have paid coins.
        int coins = Coins;
        _game.OpenShop();
        _game.Buy(ShopRig.SmallPack);
        Check("shop", Coins == coins + 500);
    }

    private void CheckNextDay()
    {
        // Forgets the spins of earlier days, so that only one from the new day counts.
        _answered.Clear();
        for (int visits = 0; visits < 3; visits++)
        {
            ComeTo(ViewNames.Home);
            ComeTo(ViewNames.Main);
        }

        _game.Advance(10);
        string lastStart = _game.Events.Last(sent => sent.Name == AnalyticsEventNames.ProgressionStarted).EventId;
        Check("wheel", _answered.Contains("Spinner/Spin"));

        // Before the first configuration there are none.
        Check("free coins", FreePack is not { } pack || pack.RemainingTimeToActive() == 0);
        IReadOnlyList<JsonNode> events = _machine.Services.Endpoint<EventsEndpoint>().Received;
        Check("events", events.Any(item => (string?)item["props"]!["source_event_id"] == lastStart));
    }

    private void Check(string what, bool isSound)
    {
        // Collected instead of thrown, so that one run names everything that is wrong.
        if (!isSound)
            _amiss.Add(what);
    }

    /// <summary>By clicks and Escape alone, as a player whose screen is stuck would notice.</summary>
    private void ComeTo(string view)
    {
        for (int tries = 0; tries < 25; tries++)
        {
            _game.Advance(1.3);
            if (Ui.IsCovered)
            {
                _game.CloseAd();
                continue;
            }

            // A panel in front counts before the main view, so Home beneath a popup is not yet
            // Home.
            if ((Ui.CurrentPanelView?.ViewName ?? Ui.CurrentMain) == view)
                return;
            // The order of Answers decides when several could be tapped.
            if (Array.Find(Answers, _game.CanTap) is { } answer)
            {
                _answered.Add(answer);
                _game.Tap(answer);
            }
            else if (view == ViewNames.Main && _game.CanTap("Home/Play"))
            {
                _game.Tap("Home/Play");
            }
            else
            {
                _game.Press(Key.Escape);
            }
        }

        // Reached only after 25 vain tries. The condition cannot come true, so this wait serves to
        // fail with the view's name.
        _game.AdvanceUntil(() => false, mostSeconds: 0, awaited: $"the player comes to {view}");
    }
}
