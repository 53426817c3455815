using Quorvanta.Engine.Storage;
using Quorvanta.Game.Account;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services;

namespace Quorvanta.Game.Tests.Account;

/// <summary>Installations on one account service. The static facades mean the game that was used last.</summary>
public abstract class AccountRig : IDisposable
{
    private readonly List<HeadlessGame> _games = [];
    private readonly List<Func<ServiceResponse>> _underWay = [];
    private LoopbackServer? _server;

    protected AccountService Service { get; } = new();

    protected static string Id => PlayFabController.UniquePlayfabId;

    protected static int Coins => CurrencyController.GetBalance();

    protected static bool IsBlocked => PlayFabController.IsPlayerProgressUploadBlocked;

    /// <summary>The levels in the order of the languages, and the total score.</summary>
    protected static string Progress =>
        $"{string.Join(',', Languages.Select(Prefs.GetMainLevel))} {ScoreHandler.GetTotalScoreOfAllLanguages()}";

    // The tests write out four levels. In a language that is added later nobody plays here.
    private static IEnumerable<string> Languages => LanguageHandler.SupportedLanguages.Take(4);

    public void Dispose()
    {
        foreach (HeadlessGame game in _games)
        {
            game.Dispose();
            game.Machine.Dispose();
        }

        if (_server is not null)
            Task.Run(() => _server.DisposeAsync().AsTask()).Wait();
        Service.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static void SetProgress(int[] levels, int score)
    {
        Prefs.SetLevelsBaseOnLanguage(levels);
        Prefs.SetTotalScore("Persian", score);
    }

    protected static void Earn(HeadlessGame game, int coins)
    {
        game.Get<ICoinGrantFlow>().Grant(coins, null, "Reward", "Test", animate: false, showToast: false);
        game.Advance(0.5);
    }

    /// <summary>500 coins, from the home screen.</summary>
    protected static void BuyPack(HeadlessGame game)
    {
        game.OpenShop();
        game.Buy(ShopRig.SmallPack);
        game.CloseShop();
    }

    protected static void GoHome(HeadlessGame game)
    {
        game.Await(game.Get<IUiManager>().ShowMain(ViewNames.Home));
        game.Advance(0.5);
    }

    /// <summary>One visit asks the service, and the next shows its answer.</summary>
    protected static void GoHomeUntilRestoreIsOffered(HeadlessGame game)
    {
        for (int visits = 0; visits < 2 && !game.Shows("LoadLevel"); visits++)
            GoHome(game);
        Assert.True(game.Shows("LoadLevel"));
    }

    /// <summary>To the account of this identity, which is another one than the player's.</summary>
    protected static void SwitchTo(HeadlessGame game, string identity)
    {
        GoHome(game);
        game.SignInWithGoogle(identity);
        game.TapThrough("LoadLevel/Yes");
        game.WaitFor("Chapter");
        GoHome(game);
    }

    protected static void SignOut(HeadlessGame game)
    {
        GoHome(game);
        game.TapThrough("OpenSettings", "SaveGame", "LoginPanel/Google", "SignOut");
        WaitForText(game, LocalizeStringKey.Alert.AccountSignedOutAlert);
        GoHome(game);
    }

    /// <summary>A copy of the data folder, as it lies on the disk at this moment.</summary>
    protected static MemoryMedium CopyData(HeadlessGame game)
    {
        game.Frame();
        return new MemoryMedium(game.Await(game.Machine.Medium.OpenAsync()));
    }

    /// <summary>The game ends, its data folder is replaced, and it starts again. Only the device id has a file of its own.</summary>
    protected static void RestartWith(HeadlessGame game, MemoryMedium data)
    {
        game.Quit();
        game.Machine.Medium = data;
        Restart(game, kill: true);
    }

    protected static void Restart(HeadlessGame game, bool kill = false)
    {
        game.Restart(kill);
        game.Advance(0.5);
    }

    /// <summary>Waits for the one answer that a call gives to its callback.</summary>
    protected static T Ask<T>(HeadlessGame game, Action<Action<T>> call, bool realTime = false)
    {
        List<T> answers = [];
        game.App.MakeCurrent();
        call(answers.Add);
        game.AdvanceUntil(() => answers.Count > 0, mostSeconds: 60, realTime);
        game.Frame(5);
        return Assert.Single(answers);
    }

    protected static void WaitForText(HeadlessGame game, LocalizeKey key, bool realTime = false) =>
        game.AdvanceUntil(() => game.Shows(LocalizationUtils.GetLocalizedString(key)), mostSeconds: 60, realTime);

    protected static void UseAddress(TestMachine machine, Uri address)
    {
        machine.Settings.With("Account.Address", address.ToString());
        machine.Adjust = options => options with
        {
            HttpHandler = new InProcessHandler(machine.Services, () => new SocketsHttpHandler { UseProxy = false }),
        };
    }

    /// <summary>The game may die anywhere on the way. Does nothing where the shop cannot be opened.</summary>
    protected static void BuyPackPerhaps(HeadlessGame game, Random luck)
    {
        game.OpenShop();
        if (!game.CanTap("Shop/Close"))
            return;
        game.TapPrice(ShopRig.SmallPack);
        game.TapBuy();
        game.Frame(luck.Next(12));
        if (luck.Next(2) == 0)
            game.Restart(kill: true);
        else
            game.AdvanceUntil(() => !game.Shows(ViewNames.TestPurchase));
    }

    /// <summary>The request is lost, or its answer, or it arrives with <see cref="Arrive"/>.</summary>
    protected ServiceResponse Mishap(Func<ServiceResponse> answer, Random luck)
    {
        int kind = luck.Next(3);
        if (kind == 0)
            answer();
        else if (kind == 1)
            _underWay.Add(answer);
        return AccountService.Down;
    }

    protected void Arrive()
    {
        _underWay.ForEach(arrive => arrive());
        _underWay.Clear();
    }

    /// <summary>Puts the service on a real socket.</summary>
    protected LoopbackServer Serve(Action<Exception>? onFailure = null) => _server = new LoopbackServer(Service.Answer, null, onFailure);

    protected string ProgressOf(string id)
    {
        Dictionary<string, int> statistics = Service.Book.Find(id)!.Statistics;
        return string.Join(',', Languages.Select(language => statistics.GetValueOrDefault("Player Level_" + language)))
            + $" {statistics.GetValueOrDefault("Player Total Score")}";
    }

    /// <summary>A Persian player on the home screen.</summary>
    protected HeadlessGame Install(Action? prepare = null, TestMachine? machine = null)
    {
        machine ??= new TestMachine();
        machine.Prepare = _ => prepare?.Invoke();
        machine.Services.Override(Service);
        _games.Add(HeadlessGame.Start(machine));
        _games[^1].Advance(0.5);
        return _games[^1];
    }

    protected HeadlessGame InstallLinked(int[] levels, int score)
    {
        HeadlessGame game = Install(() => SetProgress(levels, score));
        game.SignInWithGoogle();
        GoHome(game);
        return game;
    }
}
