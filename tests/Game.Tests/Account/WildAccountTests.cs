/*
 * Runs two seeded random tests of accounts against a tally of what should be there. In the first,
 * Play picks an action for a random player, carries it out in that player's game and enters its
 * effect in the Holding of the account concerned; Calm, Answer, SignIn and SignOutCalmly bring a
 * game to a known state before its account or data changes. At the end the accounts are visited
 * and compared with their Holdings. The second test moves one game between two services and keeps
 * its tally in local variables. Choices are drawn from _luck, so adding or reordering a draw
 * changes what a seed plays.
 */
using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Tests.WholeGame;
using Quorvanta.Headless;
using Quorvanta.Services.Accounts;
using Quorvanta.Services.Store;

namespace Quorvanta.Game.Tests.Account;

/// <summary>
/// Two computers, a copy of one's data folder, three Google identities: from a seed, players sign in and out, win, buy and spend, while
/// answers are lost or late, games are killed, data is lost or put back, and the service is set back. A small model says what each account
/// holds.
/// </summary>
public sealed class WildAccountTests : AccountRig
{
    private const int PackCoins = 500;
    private const int FriendCoins = 300;

    private static readonly string[] Identities = ["Rose", "Nightingale", "Tulip"];

    /// <summary>
    /// What each account should hold, by account id; coins granted but not yet collected are
    /// included.
    /// </summary>
    private readonly Dictionary<string, Holding> _holdings = [];
    /// <summary>
    /// Account id by Google identity. A device account found among the values has become that
    /// identity's own, and the model then adds nothing to it at a sign-out.
    /// </summary>
    private readonly Dictionary<string, string> _accounts = [];
    private readonly Dictionary<string, (StoredAccount Account, Dictionary<string, string> Coins)> _backups = [];
    private readonly List<Player> _players = [];
    private Random _luck = null!;

    [Theory]
    [MemberData(nameof(WildSeeds.Usual), MemberType = typeof(WildSeeds))]
    public void Whatever_befalls_the_players_every_account_keeps_what_is_its_own(int seed)
    {
        _luck = new Random(seed);
        // Each identity gets its account from an installation of its own. Only Rose's stays in
        // play; the others serve to create their accounts.
        foreach (string identity in Identities)
        {
            HeadlessGame game = Install();
            game.SignInWithGoogle(identity);
            GoHome(game);
            _accounts[identity] = Id;
            _holdings[Id] = new Holding();
            if (identity == "Rose")
                _players.Add(new Player(game, Id));
        }

        // This one has not signed in, so its device account is a fourth one beside the three
        // Google accounts.
        HeadlessGame second = Install();
        _holdings[Id] = new Holding();
        _players.Add(new Player(second, Id));
        BackUpService();

        for (int step = 0; step < 40; step++)
        {
            Player player = _players[_luck.Next(_players.Count)];
            player.Game.Restore();
            Play(player);
            player.Game.Frame(_luck.Next(2) == 0 ? _luck.Next(1, 5) : 40);
            player.Game.Minimise();
        }

        // At the end everybody visits every account, which brings up whatever waits there.
        foreach (Player player in _players)
        {
            player.Game.Restore();
            Calm(player);
            // A computer that shares its unlinked device account with a copy is not signed in
            // anywhere, as the model could not tell what each would bring home.
            foreach (string identity in player.StaysAtHome ? [] : Identities)
            {
                SignOutCalmly(player);
                SignIn(player, identity);
                Calm(player);
                Assert.Equal(_accounts[identity], Prefs.ProgressOwner);
            }

            SignOutCalmly(player);
            SignInToReadOnlyDeviceAccount(player);
            Calm(player);
        }

        foreach ((string id, Holding expected) in _holdings)
        {
            Dictionary<string, int> statistics = Service.Book.Find(id)!.Statistics;
            // With no match, FirstOrDefault gives a pair whose key is null, and the message says
            // device account.
            string name = _accounts.FirstOrDefault(entry => entry.Value == id).Key ?? "device account";
            Assert.Equal(
                (name, expected.Coins, expected.Levels[0], expected.Levels[1], expected.Score, expected.Week),
                (name, Service.Currency(id), statistics.GetValueOrDefault("Player Level_Persian"),
                    statistics.GetValueOrDefault("Player Level_English"), statistics.GetValueOrDefault("Player Total Score"),
                    statistics.GetValueOrDefault("WeeklyTotalScore")));
        }

        foreach (Player player in _players)
        {
            GoHome(player.Game);
            Assert.Equal(_holdings[Prefs.ProgressOwner].Coins, Coins);
        }
    }

    /// <summary>Nothing is spent, so all that was won is there in the end. Where a copy of the data was put back, it may be less.</summary>
    [Theory]
    [MemberData(nameof(WildSeeds.Usual), MemberType = typeof(WildSeeds))]
    public void Whoever_moves_between_two_services_keeps_every_coin_and_is_paid_each_prize_once(int seed)
    {
        _luck = new Random(seed);
        using var other = new AccountService();
        AccountService[] services = [Service, other];
        HeadlessGame game = Install();
        (int won, MemoryMedium? copy, bool wasPutBack) = (290, null, false);

        for (int step = 0; step < 40; step++)
        {
            switch (_luck.Next(12))
            {
                case < 2:
                    int coins = _luck.Next(1, 30);
                    game.Get<ICoinGrantFlow>().Grant(coins, null, "Reward", "Test", animate: false, showToast: false);
                    won += coins;
                    break;
                // A service that the game has not reached yet may not know the account, and then
                // there is no one to grant to.
                case 2 or 3 when services[0].Book.Find(Id) is not null:
                    services[0].Change(Id, account => account.Grant("RG", FriendCoins));
                    won += FriendCoins;
                    break;
                case 4:
                    Answer(game);
                    break;
                case 5:
                    Restart(game, kill: true);
                    break;
                case 6:
                    int badLuck = _luck.Next(3) * 2;
                    services[0].Script = (_, answer) => _luck.Next(10) < badLuck ? Mishap(answer, _luck) : null;
                    break;
                case 7:
                    copy = CopyData(game);
                    break;
                // Only even seeds put a copy back, so odd ones keep the exact check at the end. A
                // copy is used once.
                case 8 when copy is not null && seed % 2 == 0:
                    RestartWith(game, copy);
                    (copy, wasPutBack) = (null, true);
                    break;
                case > 8:
                    Move();
                    break;
            }

            game.Frame(_luck.Next(2) == 0 ? _luck.Next(1, 5) : 40);
        }

        Arrive();
        for (int visits = 0; visits < 4; visits++)
        {
            // Move changes which service comes first, so clearing the script before and after it
            // frees both.
            services[0].Script = null;
            Move();
            services[0].Script = null;
            for (int i = 0; i < 3; i++)
            {
                GoHome(game);
                Answer(game);
            }

            // In the first two visits a prize may still wait on the other service, so just the
            // upper limit holds. From the third on both have been visited and the total must be
            // exact; with data put back, it lies between 290 and what was won.
            Assert.InRange(Coins, wasPutBack ? 290 : visits < 2 ? 0 : won, won);
            Assert.Equal(Coins, services[0].Currency(Id));
        }

        void Move()
        {
            Array.Reverse(services);
            game.Machine.Services.Override(services[0]);
            Restart(game, kill: _luck.Next(2) == 0);
        }
    }

    private void Play(Player player)
    {
        HeadlessGame game = player.Game;
        Holding shown = _holdings[Prefs.ProgressOwner];
        switch (_luck.Next(22))
        {
            case < 3:
                int coins = _luck.Next(1, 30);
                game.Get<ICoinGrantFlow>().Grant(coins, null, "Reward", "Test", animate: false, showToast: false);
                shown.Coins += coins;
                break;

            // No more than the starting coins in all: what two spend at once is forgiven, and would not add up.
            case 3 when shown.Spent <= 250 && CurrencyController.TrySpendCoin(20, "Hint", "Test"):
                // The spending happens in the case's condition, so a refusal leaves the tally
                // alone. In steps of 20 the limit lets an account spend 260 at most, below the
                // starting 290.
                shown.Coins -= 20;
                shown.Spent += 20;
                break;
            case 4 when game.CanTap("OpenShop"):
                BuyPackPerhaps(game, _luck);
                CountPacks(player);
                break;
            case 5 or 6:
                string[] languages = ["Persian", "English"];
                int language = _luck.Next(2), level = Prefs.GetMainLevel(languages[language]) + 1;
                Prefs.SetLevelsBaseOnLanguage(language == 0 ? [level, Prefs.GetMainLevel("English")] : [Prefs.GetMainLevel("Persian"), level]);
                ScoreHandler.SetTotalScore(ScoreHandler.GetTotalScoreOfCurrentLanguage() + 10);
                int points = _luck.Next(1, 50);
                ScoreHandler.SetTotalWeekScore(points);
                // An account keeps the best that was reached on it: level 3 won here leaves an
                // account at level 5 as it is. Week points add up instead, since each gain counts.
                shown.Levels[language] = Math.Max(shown.Levels[language], level);
                shown.Score = Math.Max(shown.Score, ScoreHandler.GetTotalScoreOfAllLanguages());
                shown.Week += points;
                PlayFabController.UpdatePlayerLevel();
                break;
            case 7:
                string befriended = _holdings.Keys.ElementAt(_luck.Next(_holdings.Count));
                Service.Change(befriended, account => account.Grant("RG", FriendCoins));
                // Entered at once, though the gift may be collected much later; the visits at the
                // end bring it in.
                _holdings[befriended].Coins += FriendCoins;
                break;
            case 8 or 9:
                game.Restart(kill: _luck.Next(2) == 0);
                break;
            case 10 or 11:
                Answer(game);
                break;
            case 12:
                game.Machine.Network.Delay("/Client/", _luck.Next(3) * 0.3);
                game.Machine.Network.AnswerSeconds = _luck.Next(3) * 0.2;
                break;
            case 13:
                int badLuck = _luck.Next(3) * 2;
                Service.Script = (_, answer) => _luck.Next(10) < badLuck ? Mishap(answer, _luck) : null;
                break;
            case 14:
                Arrive();
                break;
            case 15:
                SetServiceBack();
                break;
            case 16 or 17 when !PlayFabController.IsGoogleOidcAccountLinked && !player.StaysAtHome:
                player.HasLeftHome = true;
                // CountPacks credits the account shown, so purchases must be settled before
                // another account takes its place.
                Calm(player);
                // In about one sign-in out of three, two calls in ten go wrong, but authorize and
                // token are spared so that the login itself can finish.
                if (_luck.Next(3) == 0)
                    Service.Script = (call, answer) => call.Name is not ("authorize" or "token") && _luck.Next(10) < 2 ? Mishap(answer, _luck) : null;
                SignIn(player, Identities[_luck.Next(3)], accept: _luck.Next(4) > 0);
                break;
            case 18 when PlayFabController.IsGoogleOidcAccountLinked:
                SignOutCalmly(player);
                break;
            case 19:
                player.Copy = CopyData(game);
                break;
            case 20 when player.Copy is not null || _luck.Next(3) == 0:
                ReplaceData(player);
                break;
            // Happens at most once, as it makes the players three. A device account that is no
            // Google account qualifies only while its player has not left home, since both copies
            // then stay there.
            case 21 when _players.Count == 2 && (_accounts.ContainsValue(player.Device) || !player.HasLeftHome):
                CopyToThirdComputer(player);
                break;
        }
    }

    /// <summary>Lets the service and the network work, and the game catch up with the account that it shows.</summary>
    private void Calm(Player player)
    {
        Service.Script = null;
        Arrive();
        player.Game.Machine.Network.ClearScripts();
        for (int visits = 0; visits < 3; visits++)
        {
            Answer(player.Game);
            GoHome(player.Game);
            player.Game.Advance(0.6);
        }

        Answer(player.Game);
        CountPacks(player);
    }

    /// <summary>Says yes to everything that is asked, and closes the rest.</summary>
    private static void Answer(HeadlessGame game)
    {
        // The order of the names is the order of preference. It ends when none can be tapped and
        // the settings button can, which is the home screen free of dialogs; after twelve tries it
        // gives up without failing.
        for (int tries = 0; tries < 12; tries++)
        {
            game.Advance(0.6);
            string? wanted = Array.Find(
                ["LoadLevel/Yes", "Message/Action", "AccountSignOutPanel/Close", "LoginPanel/Close", "Settings/Close", "Shop/Close"], game.CanTap);
            if (wanted is null && game.CanTap("OpenSettings"))
                return;
            if (wanted is not null)
                game.Tap(wanted);
            else
                GoHome(game);
        }
    }

    private void CountPacks(Player player)
    {
        // Credits only the purchases since the last count, so calling it twice adds nothing: with
        // 1 counted and 3 made, 2 * 500 go to the account now shown.
        int packs = player.Game.Machine.Services.Endpoint<StoreEndpoint>().Purchases.Count;
        _holdings[Prefs.ProgressOwner].Coins += (packs - player.Packs) * PackCoins;
        player.Packs = packs;
    }

    private static void SignIn(Player player, string identity, bool accept = true)
    {
        HeadlessGame game = player.Game;
        game.Advance(2);
        Answer(game);
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google");
        List<string> opened = game.Machine.Platform.OpenedUrls;
        game.AdvanceUntil(() => opened.Count > 0 || game.Shows("LoadLevel"), realTime: true);

        // An account that was found before, and could not be reached then, is offered at once.
        if (opened.Count > 0)
            game.ChooseInBrowser(game.WaitForBrowser(), identity);
        game.AdvanceUntil(() => !game.Shows("Section-Waiting"), mostSeconds: 60, realTime: true);
        game.Advance(1);
        // Some offers cannot be refused; where No is missing, the answer is Yes even for a player
        // who would decline.
        if (game.CanTap("LoadLevel/Yes") && !accept)
            game.Tap(game.CanTap("LoadLevel/No") ? "LoadLevel/No" : "LoadLevel/Yes");
        game.Advance(1);
        Answer(game);
    }

    /// <summary>
    /// What comes along to a device account is what the player sees at that moment, so everything has arrived before.
    /// </summary>
    private void SignOutCalmly(Player player)
    {
        if (!PlayFabController.IsGoogleOidcAccountLinked)
            return;

        // Everybody settles first, as another computer may hold coins of this account. The player
        // comes a second time, last, so that the values read below are from its game and up to
        // date.
        foreach (Player other in _players.Append(player))
        {
            other.Game.Restore();
            Calm(other);
        }

        Holding own = _holdings[player.Device];
        (int coins, int score) = (Coins, ScoreHandler.GetTotalScoreOfAllLanguages());
        int[] levels = [Prefs.GetMainLevel("Persian"), Prefs.GetMainLevel("English")];
        // Gifts for the device account that are still on the service, or noted on this computer
        // but not yet in its wallet.
        int unclaimed = Service.Currency(player.Device, "RG")
            + Prefs.ReadProgressOf(player.Device, () => Prefs.PendingReferralReward);
        SignOut(player.Game);
        Answer(player.Game);
        Assert.Equal(player.Device, Prefs.ProgressOwner);
        // A device account that belongs to a Google identity takes nothing along, so the tally
        // stays.
        if (_accounts.ContainsValue(player.Device))
            return;

        // The wallet becomes the larger of the two, not their sum, and gifts come on top. With 890
        // held, 300 of it unclaimed, and 700 on display, it is max(590, 700) + 300 = 1000.
        own.Coins = Math.Max(own.Coins - unclaimed, coins) + unclaimed;
        own.Score = Math.Max(own.Score, score);
        for (int language = 0; language < levels.Length; language++)
            own.Levels[language] = Math.Max(own.Levels[language], levels[language]);
    }

    private void SignInToReadOnlyDeviceAccount(Player player)
    {
        // For a device account without an identity the key is null, the pattern fails and no
        // sign-in is needed.
        if (_accounts.FirstOrDefault(entry => entry.Value == player.Device).Key is { } identity)
            SignIn(player, identity);
    }

    /// <summary>
    /// The data is lost or put back from a copy. What had not been uploaded by then would be gone, and rightly so.
    /// </summary>
    private void ReplaceData(Player player)
    {
        Calm(player);
        SignOutCalmly(player);
        // Visits each account so that whatever this computer still has for it is delivered before
        // the data goes.
        foreach (string identity in player.StaysAtHome ? [] : Identities)
        {
            SignIn(player, identity);
            SignOutCalmly(player);
        }

        Calm(player);
        SignInToReadOnlyDeviceAccount(player);
        Calm(player);
        RestartWith(player.Game, player.Copy ?? new MemoryMedium());
        player.Copy = null;
        // An older backup could take away coins that only the replaced data could have brought
        // again, so new ones are made now.
        BackUpService();
    }

    private void CopyToThirdComputer(Player player)
    {
        var machine = new TestMachine { Medium = CopyData(player.Game) };
        Directory.CreateDirectory(machine.DataFolder);
        // With the same device-id both computers share one device account. The folder has to exist
        // before the file is copied into it.
        File.Copy(Path.Combine(player.Game.Machine.DataFolder, "device-id"), Path.Combine(machine.DataFolder, "device-id"));

        // What two copies bring along to a device account depends on what each of them sees of it.
        player.StaysAtHome = !_accounts.ContainsValue(player.Device);
        _players.Add(new Player(Install(machine: machine), player.Device) { StaysAtHome = player.StaysAtHome });
    }

    private void BackUpService()
    {
        foreach (string id in _holdings.Keys)
            _backups[id] = Service.BackUp(id);
    }

    private void SetServiceBack()
    {
        if (_luck.Next(2) == 0)
        {
            BackUpService();
            return;
        }

        // Rewards and their receipts stay: who has collected one would get it again.
        foreach ((string id, var backup) in _backups)
        {
            StoredAccount now = Service.Book.Find(id)!;
            backup.Account.Currencies["RG"] = now.Currencies.GetValueOrDefault("RG");
            backup.Account.Receipts = now.Receipts;
            Service.SetBack(backup);
        }
    }

    private sealed class Holding
    {
        public int Coins { get; set; } = 290;
        /// <summary>
        /// Not compared with the service; it only caps what Play may spend.
        /// </summary>
        public int Spent { get; set; }
        /// <summary>
        /// Persian first, then English, the order in which Play and SignOutCalmly index it.
        /// </summary>
        public int[] Levels { get; } = [0, 0];
        public int Score { get; set; }
        public int Week { get; set; }
    }

    private sealed class Player(HeadlessGame game, string device)
    {
        public HeadlessGame Game => game;
        public string Device => device;
        public MemoryMedium? Copy { get; set; }
        public int Packs { get; set; }
        /// <summary>
        /// Stays true once set, and bars an unlinked device account from being copied to a third
        /// computer.
        /// </summary>
        public bool HasLeftHome { get; set; }
        public bool StaysAtHome { get; set; }
    }
}
