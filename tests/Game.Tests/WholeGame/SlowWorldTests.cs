/*
 * Plays forty random errands against services whose answers are delayed, and then compares what
 * the game holds with what the service's book holds. Begin sets up account and game while answers
 * are quick; only then does the test slow the network. RunErrand picks what the player does,
 * mostly through Reach and Ask, while Watch runs in the frames between and notes false messages
 * and changes of account. After a restart CheckAccount compares coins, levels, purchases and
 * profile. Faults gather in _amiss, so that one run reports them together.
 */
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Account;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Accounts;
using Quorvanta.Services.Store;
using static Quorvanta.Core.Localization.LocalizeStringKey;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>
/// All services answer, but each answer takes 1 to 8 seconds and may overtake others, while an impatient player asks for all that needs
/// one.
/// </summary>
public sealed class SlowWorldTests(ITestOutputHelper output) : AccountRig
{
    private const double SlowestAnswer = 8;

    /// <summary>What nobody may read while the services answer.</summary>
    private static readonly LocalizeKey[] Untruths =
    [
        Alert.UnavailableNetworkAlert, Alert.ServerUnAvailableAlert, Alert.ServerTimeOutAlert, Alert.DataSaveFailedAlert,
        Alert.AccountSignInFailedAlert, Alert.GeneralProblemAlert, Alert.WeeklyLeaderboardUnavailableAlert,
        Alert.DailyChallengeNotAvailableAlert, "LEADERBOARD/NO_ANSWER/HEADING", "MESSAGE/LEVEL/ERROR_GAMEPLAY/DESC",
        "MESSAGE/LEVEL/ERROR_DAILYCHALLENGE/DESC",
    ];

    private readonly TestMachine _machine = new TestMachine().WithEveryPrompt();
    private readonly HashSet<string> _amiss = [];
    /// <summary>
    /// Owners whose progress this installation has held. CheckAccount reads their coins from the
    /// local data, and those of other accounts from the service.
    /// </summary>
    private readonly HashSet<string> _accountsSeen = [];
    private Random _dice = null!;
    private HeadlessGame _game = null!;
    private Ledger _ledger = null!;
    /// <summary>
    /// The last account that Watch has seen. An empty Id is passed over, so a moment without an
    /// account does not count as a change.
    /// </summary>
    private string _account = "";
    private bool _isProfileNew;
    /// <summary>
    /// Name and avatar last sent off by EditProfile. They move to _saved only when the game reports
    /// success, and only _saved is demanded at the end.
    /// </summary>
    private (string Name, string Avatar)? _entered;
    private (string Name, string Avatar)? _saved;
    /// <summary>
    /// Set once a linked account has been met; until then SignInOrOut chooses the other identity.
    /// </summary>
    private bool _hasGoogleKey;
    private int _frames;

    /// <summary>Unless others are named, those that have found something.</summary>
    public static TheoryData<int> Seeds => Environment.GetEnvironmentVariable("WILD_SEEDS") is null ? [6, 49, 64] : WildSeeds.Usual;

    private double Seconds => _frames / 60.0;

    private IUiManager Ui => _game.Get<IUiManager>();

    [Theory]
    [MemberData(nameof(Seeds))]
    public void However_late_the_answers_come_the_player_reads_only_what_is_true_and_has_everything_once(int seed)
    {
        _dice = new Random(seed);
        _machine.Chance = new Random(seed);
        // Of the usual seeds only 64 is divisible by 4 and gets the device with little memory; 6
        // and 49 keep the machine's own.
        if (seed % 4 == 0)
            _machine.Adjust = options => options with { Device = new DeviceFacts { MemoryMegabytes = 256 } };
        Begin();
        // The coins that the ledger does not explain, taken after Begin because that may replace
        // the ledger. With 700 in the book and 200 in the ledger this is 500; if the ledger later
        // stands at 350, CheckAccount expects 850.
        int coins = Service.Book.All.Sum(account => Service.Currency(account.Id)) - _ledger.Sum;
        // A source of its own keeps the number of requests from shifting the draws of _dice.
        // Random does not bear concurrent use, hence the lock. An ordinary answer takes 1 + 0..7
        // seconds, a probe 1 + 0..1.9, which stays below its limit.
        var way = new Random(seed);
        _machine.Network.SecondsOnTheWay = address =>
        {
            // The clock stands still while the browser is open, and a probe gives up after three seconds.
            lock (way)
            {
                return address.AbsolutePath.Contains("/signin/") ? 0
                    : 1 + way.NextDouble() * (address.Host.Contains("probe.") ? 1.9 : SlowestAnswer - 1);
            }
        };

        for (int step = 0; step < 40; step++)
        {
            RunErrand();
            // Two times in three the next errand follows within a second, before even the quickest
            // delayed answer. Otherwise up to 599 frames pass, about ten seconds, which is enough
            // for the slowest.
            _game.Frame(_dice.Next(3) == 0 ? _dice.Next(600) : _dice.Next(60));
        }

        // Only a start compares the levels of all languages with those won on other computers.
        _game.Advance(4 * SlowestAnswer);
        _game.Quit();
        _ledger.Restart();
        // Each round leaves 40 seconds, room for five of the slowest answers one after the other,
        // before the two sides are compared.
        for (int visits = 0; visits < 3; visits++)
        {
            ComeTo(ViewNames.Main);
            ComeTo(ViewNames.Home);
            _game.Advance(40);
        }

        CheckAccount(coins);
        Assert.True(_amiss.Count == 0, string.Join("; ", _amiss));
    }

    /// <summary>Quick answers bring up whatever the player has. Then perhaps all data is lost, but for the device's id.</summary>
    private void Begin()
    {
        // A first installation signs in and gives the account a name and avatar at the service.
        // The second, on _machine, is the one that the test plays.
        Install(() => Prefs.Username = "AB4567").SignInWithGoogle("Nightingale");
        Service.Change(Id, account => (account.DisplayName, account.AvatarUrl) = ("Parvin", "Hoopoe"));
        int level = _dice.Next(7, 60);
        _game = Install(machine: _machine, prepare: () =>
        {
            PlayScreen.GivePast(level, _dice.Next(2) == 0 ? "English" : "Persian");
            Prefs.SetFirstVisitGame();
        });
        _ledger = new Ledger(_game);
        _game.FrameRan += _ => Watch();
        ComeTo(ViewNames.Home);
        _game.Advance(5);
        // One run in three goes on to lose its data. The game quits before the medium is
        // exchanged, so the next start finds the empty one.
        if (_dice.Next(3) != 0)
            return;

        _game.Quit();
        _machine.Medium = new MemoryMedium();
        _ledger.Restart();
        _ledger = new Ledger(_game);
        _game.Advance(1);
    }

    private void RunErrand()
    {
        int errand = _dice.Next(15);
        if (errand < 11)
            ComeTo(ViewNames.Home);
        // Must come before the errand, which might change the profile itself and so spoil the
        // comparison with the stored one.
        if (_isProfileNew && Ui.CurrentMain == ViewNames.Home)
            SaveUnchangedProfile();
        Log($"errand {errand}");
        // A guard that fails lets its errand fall through to the default. If errand 2 cannot reach
        // the code field, for example, six random clicks follow from wherever Reach has stopped.
        // Errand 12 does the same when the book has no account for Id.
        switch (errand)
        {
            case < 2:
                EditProfile();
                break;
            case 2 when Reach("OpenProfile", "EnterCode", "ReferralCode/Code"):
                _game.Type(_dice.GetItems(["AB4567", "NOBODY", Prefs.Username], 1)[0]);
                Ask("Redeem");
                break;
            case 3 or 4 when Reach("OpenShop", $"{ShopRig.SmallPack}/Price"):
                Ask("TestPurchase/Buy");
                break;
            case 5:
                Ask("OpenLeaderboard");
                break;
            case 6 or 7:
                SignInOrOut();
                break;
            case 8 when Reach("OpenSettings", "Feedback", "Criticism/Comment"):
                _game.Type("More lanterns");
                Ask("Send");
                break;
            case 9:
                PlayLevel();
                break;
            case 10:
                Ask("Home/Challenge");
                break;
            case 11:
                LeaveForAWhile();
                break;
            case 12 when Service.Book.Find(Id) is { } account:
                // A friend has redeemed the player's code, who has also won a level on another computer.
                account.Grant("RG", 300);
                // The changes are made in the service's book alone, so the game can learn of them
                // only from an answer. A missing statistic counts as 0 and becomes 1.
                if (PlayFabController.IsGoogleOidcAccountLinked)
                    account.Statistics["Player Level_Persian"] = account.Statistics.GetValueOrDefault("Player Level_Persian") + 1;
                Service.Book.Save(account);
                break;
            // Random clicks may alter the profile without EditProfile knowing, so no particular
            // name is expected afterwards.
            default:
                (_entered, _saved) = (null, null);
                for (int clicks = 0; clicks < 6; clicks++)
                {
                    WildTourTests.ClickAnything(_game, _dice);
                    _game.Frame(_dice.Next(60));
                }

                break;
        }

        if (_game.App.IsQuitting)
            _ledger.Restart();
    }

    /// <summary>Clicks one thing after the other, unless something comes between.</summary>
    private bool Reach(params string[] way)
    {
        foreach (string thing in way)
        {
            // Waits at most 20 times 0.3 seconds, 6 in all, for the thing to become clickable. It
            // is asked again after another 0.6 seconds, because a prompt may have come over it. On
            // failure the clicks already made stand.
            for (int tries = 0; tries < 20 && !_game.CanTap(thing); tries++)
                _game.Advance(0.3);
            _game.Advance(0.6);
            if (!_game.CanTap(thing))
                return false;
            _game.Tap(thing);
        }

        return true;
    }

    /// <summary>Perhaps clicks again, and perhaps goes away before the answer.</summary>
    private void Ask(params string[] way)
    {
        if (!Reach(way))
            return;
        // At most 79 frames, some 1.3 seconds, so the second click and Escape often fall before
        // the answer. The way must name at least one thing, since its last is clicked again.
        _game.Frame(_dice.Next(80));
        if (_dice.Next(3) == 0 && _game.CanTap(way[^1]))
            _game.Tap(way[^1]);
        if (_dice.Next(4) == 0)
            _game.Press(Key.Escape);
    }

    private void EditProfile()
    {
        if (!Reach("OpenProfile", "Name/Edit"))
            return;
        (string name, string avatar) = ($"Shirin {_dice.Next(100)}", _dice.GetItems(["Owl", "Fox", "Cat"], 1)[0]);
        // Selected first, so that typing replaces the old name instead of adding to it.
        _game.Find("Name/Input").Get<TextInput>().SelectAll();
        _game.Type(name);
        if (_dice.Next(3) == 0)
            _game.Press(Key.Enter);
        if (!Reach($"Profile/{avatar}") || !_game.CanTap("Profile/Save"))
            return;
        Log($"saves {name} {avatar}");
        (_entered, _saved) = ((name, avatar), null);
        // What was entered is noted before this click, because Watch runs in the frames of Ask and
        // copies it when the success message appears.
        Ask("Profile/Save");
    }

    /// <summary>Right after a change of account, its name and avatar are still on their way.</summary>
    private void SaveUnchangedProfile()
    {
        // Cleared first, so that Watch can set it again if the account changes during the waits
        // below. The final check then excuses a difference, as the profile may belong to the new
        // account.
        _isProfileNew = false;
        // Remembered because Id may change before the comparison, which has to look at the same
        // account twice.
        string account = Id;
        (string?, string?) before = Stored();
        if (!Reach("OpenProfile"))
            return;
        // Between 0 and 11 seconds: the save may come before or after the profile's answer, which
        // takes 8 at most.
        _game.Advance(_dice.Next(12));
        Ask("Profile/Save");
        _game.Advance(2 * SlowestAnswer);
        Check($"an unchanged profile: {before} became {Stored()}", before == Stored() || _isProfileNew);

        (string?, string?) Stored() =>
            Service.Book.Find(account) is { } stored ? (stored.DisplayName, stored.AvatarUrl) : default;
    }

    /// <summary>The first identity becomes a key to the player's own account, the other has one of its own.</summary>
    private void SignInOrOut()
    {
        (_entered, _saved) = (null, null);
        if (PlayFabController.IsGoogleOidcAccountLinked)
        {
            // Beside a login that is under way, signing out waits for that too.
            _hasGoogleKey = true;
            if (!PlayFabController.Account.Login.IsRunning)
                Ask("OpenSettings", "SaveGame", "LoginPanel/Google", "SignOut");
            return;
        }

        if (!Reach("OpenSettings", "SaveGame", "LoginPanel/Google"))
            return;
        _game.Advance(0.5);
        // No browser is awaited unless a sign-in has really begun, as the click may have been
        // answered otherwise.
        if (!_game.Get<AuthenticateController>().IsSigningIn)
            return;
        _game.ChooseInBrowser(_game.WaitForBrowser(), _hasGoogleKey && _dice.Next(2) == 0 ? "Nightingale" : "Rose");
        if (_dice.Next(2) == 0)
            _game.Press(Key.Escape);
    }

    private void PlayLevel()
    {
        if (!Reach("Home/Play"))
            return;
        _game.Advance(2.5);
        // Words are swiped only on the bare level screen; a panel or an ad over it ends the
        // errand.
        if (Ui is not { CurrentMain: ViewNames.Main, IsPanelShowing: false, IsCovered: false }
            || _game.Get<GameplaySession>().WordRegion is not { } words)
            return;
        // The query is evaluated as the loop goes on, so a line that an earlier swipe has brought
        // to light is skipped.
        foreach (string word in words.Lines.Where(row => !row.IsShown).Select(row => row.Answer))
            _game.Swipe(word);
        _game.Advance(3);
    }

    private void LeaveForAWhile()
    {
        if (_dice.Next(2) == 0)
        {
            // The success message of a save under way can no longer be relied on after quitting.
            // What is in _saved was confirmed before and must still hold.
            _entered = null;
            _game.Quit();
            _ledger.Restart();
            return;
        }

        _game.SetFocus(false);
        _game.Minimise();
        _game.Frame(_dice.Next(600));
        _game.Restore();
        _game.SetFocus(true);
    }

    private void Watch()
    {
        // Counted before the early return, so Seconds also runs on while the game has no services.
        _frames++;
        if (_game.App.Services is null || _game.App.ExitCode is not null)
            return;

        // The service follows the machine's clock, frame by frame, so both agree on the time.
        Service.Clock.AdjustTime(_machine.Clock.GetUtcNow());
        _accountsSeen.Add(Prefs.ProgressOwner);
        if (Id.Length > 0 && Id != _account)
            (_account, _isProfileNew, _entered, _saved) = (Id, true, null, null);
        // Reading all texts is limited to six times a second. A message shown for less than ten
        // frames can be missed.
        if (_frames % 10 != 0)
            return;
        IReadOnlyList<string> texts = _game.ShownTexts;
        // A shown text must equal the whole message in the language of the moment; a message
        // inside a longer text is not found.
        _amiss.UnionWith(texts.Intersect(Untruths.Select(LocalizationUtils.GetLocalizedString)).Select(text => $"says \"{text}\""));
        if (texts.Contains(LocalizationUtils.GetLocalizedString(Alert.DataSaveSuccessfulAlert)))
            _saved = _entered;
    }

    private void CheckAccount(int coins)
    {
        // Signed out, the local data need not match the service, so only the sums and the profile
        // below are compared.
        if (!PlayFabController.IsSignedOut)
        {
            Check($"levels and score: {Progress} here, {ProgressOf(Id)} there", Progress == ProgressOf(Id));
            Check($"coins: {Coins} here, {Service.Currency(Id)} there", Coins == Service.Currency(Id));
        }

        // What was won in an account waits here until the player is in it again.
        int held = Service.Book.All.Sum(account => _accountsSeen.Contains(account.Id)
            ? Prefs.ReadProgressOf(account.Id, CurrencyController.GetBalance)
            : Service.Currency(account.Id));
        // Coins may move between here and the service, but their total has to be the starting sum
        // plus the ledger's entries.
        Check($"all coins: {coins} + {_ledger.Sum} became {held}", coins + _ledger.Sum == held);
        int bought = _machine.Services.Endpoint<StoreEndpoint>().Purchases.Count(item => (string?)item["item_id"] == ShopRig.SmallPack);
        // A small pack shows in the ledger as one entry of 500. Fewer entries than purchases mean
        // a lost pack, more mean one paid out twice.
        int arrived = _ledger.Entries.Count(entry => entry == ("purchase purchase_coinpack", 500));
        Check($"{arrived} of {bought} packs", arrived == bought);

        StoredAccount stored = Service.Book.Find(Id)!;
        (string, string) here = (Prefs.UserDisplayName, Prefs.UserAvatar);
        (string, string) there = (stored.DisplayName ?? "", string.IsNullOrEmpty(stored.AvatarUrl) ? "Default" : stored.AvatarUrl);
        // Missing values at the service are first turned into the game's own, an empty name and
        // \"Default\". Both sides must then agree, and match the last confirmed save if there is
        // one.
        Check($"profile: {here} here, {there} there, {_saved} saved", here == there && (_saved is null || _saved == here));
    }

    private void Check(string what, bool isSound)
    {
        if (!isSound)
            _amiss.Add(what);
    }

    private void Log(string line) => output.WriteLine($"{Seconds:0.0} s, {Ui.CurrentPanelView?.ViewName ?? Ui.CurrentMain}: {line}");

    /// <summary>By clicks and Escape alone. What holds the player for longer than three answers is amiss.</summary>
    private void ComeTo(string view)
    {
        (string place, double since) = ("", 0);
        while (true)
        {
            // Time passes at the top of the loop, so that each click or Escape has 0.7 seconds to
            // work before the screen is looked at again.
            _game.Advance(0.7);
            if (_game.App.IsQuitting)
                _ledger.Restart();
            if (Ui.IsCovered)
            {
                _game.CloseAd();
                continue;
            }

            string now = Ui.CurrentPanelView?.ViewName ?? Ui.CurrentMain;
            if (now == view)
                return;
            // The time is measured per view and starts again when another one comes up.
            if (now != place)
                (place, since) = (now, Seconds);

            // A restore without a choice uploads the levels of each language first.
            int answers = now == ViewNames.LoadLevel && !_game.Shows("LoadLevel/No") ? 6 : 3;
            Check($"kept by {now}", Seconds - since < answers * SlowestAnswer + 1);
            Assert.True(Seconds - since < 120, $"{now} never ends.");
            // An answer to an open prompt goes before the way into a level, and Escape is the last
            // resort. The limit noted above is 3 * 8 + 1 = 25 seconds, or 49 for a restore without
            // a choice; only 120 seconds end the test at once.
            if (Array.Find(WildWorldTests.Answers, _game.CanTap) is { } answer)
                _game.Tap(answer);
            else if (view == ViewNames.Main && _game.CanTap("Home/Play"))
                _game.Tap("Home/Play");
            else
                _game.Press(Key.Escape);
        }
    }
}
