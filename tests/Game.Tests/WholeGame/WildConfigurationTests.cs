/*
 * Lets a random player use a game whose configuration WildConfiguration has altered, and checks
 * that screens, prices and rewards agree with what is shown. Begin prepares the server's document
 * and the player's past. Then 150 steps play, click, leave or press Escape, each through Do, which
 * records the action in _doing for the fault messages. Settle passes the time and watches ads,
 * while Look and a PromptWatch follow the frames. Finally ComeTo must still reach the main
 * screens, and the faults of both are reported together.
 */
using System.Text.RegularExpressions;
using Quorvanta.Game.Ads;
using Quorvanta.Game.Challenge.Rules;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Play;
using Quorvanta.Headless;
using Quorvanta.Services.Configuration;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>
/// A player clicks on all there is, over a configuration that an operator might have written. Store, ads and network answer, so every
/// button must do what it says.
/// </summary>
public sealed partial class WildConfigurationTests(ITestOutputHelper output) : IDisposable
{
    /// <summary>No configuration changes these screens, and a click there is often answered with a complaint.</summary>
    private static readonly string[] Elsewhere =
    [
        ViewNames.Profile, ViewNames.ReferralCode, ViewNames.Criticism, ViewNames.ShareSheet, ViewNames.Leaderboard, ViewNames.Levels,
        ViewNames.Chapter, ViewNames.RateGame, ViewNames.LoginPanel, ViewNames.AccountSignOutPanel, ViewNames.SelectLanguage,
    ];

    /// <summary>They answer with a look or a movement alone.</summary>
    private static readonly string[] Quiet = ["Sound", "Music", "Button-Shuffle"];

    /// <summary>After them the next prompt may come by itself.</summary>
    private static readonly string[] Closing = ["Close", "Later", "Back", "Exit", "Continue", "Next", "Cancel", "Claim", "No", "Yes"];

    /// <summary>They name the coins that they pay.</summary>
    private static readonly string[] Paying = ["FreeCoin/Video", "DoubleReward/Watch", "DoubleReward/Claim", "Main/Button-SpecialReward"];

    private static readonly LocalizeKey[] Failures =
    [
        "ALERT/GENERAL/PROBLEM", "ALERT/VIDEO/UNAVAILABLE", "ALERT/VIDEO/LIMITATION", "ALERT/VIDEO/NOT_READY", "ALERT/NETWORK/UNAVAILABLE",
        "ALERT/NETWORK/SERVER_UNAVAILABLE", "ALERT/LEADERBOARD/WEEKLY_UNAVAILABLE", "ALERT/DAILYCHALLENGE/NOT_AVAILABLE",
    ];

    private readonly TestMachine _machine = new TestMachine().WithEveryPrompt().ScriptAds();
    /// <summary>
    /// Clicks by view, parent and button name; ChooseButton prefers the lowest count.
    /// </summary>
    private readonly Dictionary<string, int> _clicks = [];
    /// <summary>
    /// What has opened unasked on the present main screen. A change of that screen or a new day
    /// empties it, and the same prompt may come again.
    /// </summary>
    private readonly List<string> _cameByThemselves = [];
    private readonly HashSet<string> _amiss = [];
    private Random _dice = null!;
    private HeadlessGame _game = null!;
    private UiView? _top;
    private string _main = "";
    private string _doing = "";
    /// <summary>
    /// Whether the action under way is expected to open something; Look then does not count a panel
    /// as having come by itself.
    /// </summary>
    private bool _isAsked;
    /// <summary>
    /// How many of the scripted ads Settle has dealt with. A greater count in the game means that
    /// one is waiting.
    /// </summary>
    private int _adsSeen;

    /// <summary>Each has found something.</summary>
    public static TheoryData<int> Seeds => [.. WildSeeds.NamedOr("3,6,9,23")];

    private IUiManager Ui => _game.Get<IUiManager>();

    /// <summary>
    /// A notice is not a place of its own, so with one uppermost this names the main screen.
    /// </summary>
    private string View => Ui.CurrentPanelView is { ViewName: not ViewNames.ErrorToast } panel ? panel.ViewName : Ui.CurrentMain;

    /// <summary>All that the uppermost view says.</summary>
    private string Words => WordsOn((Ui.CurrentPanelView ?? Ui.CurrentMainView)!.Object);

    /// <summary>
    /// A fingerprint for Click: if links opened, ads, coins, texts and active parts are all the
    /// same after a click, the button has done nothing.
    /// </summary>
    private string Screen =>
        $"{View} {_machine.Platform.OpenedUrls.Count} {_game.ScriptedAds.Ads.Count} {Prefs.Coins} {string.Join(' ', _game.ShownTexts)} "
        + string.Join(' ', _game.App.Stage.Window.Branch().Where(part => part.ActiveInHierarchy).Select(part => part.Name));

    /// <summary>Said with good reason: the day's videos have been watched, or the challenge is switched off.</summary>
    private bool IsTrue(LocalizeKey failure) => failure.Key switch
    {
        "VIDEO/LIMITATION" => Prefs.InGameRewardVideoShown > 0 && _game.Get<AdManager>().RemainingInGameRewardVideo <= 0,
        "DAILYCHALLENGE/NOT_AVAILABLE" => new RemoteConfigMonthlyChallengeConfigProvider().GetValidatedConfig() is var rules
            && !(rules.IsEnabled && RemoteConfigMonthlyChallengeConfigProvider.ResolveTrack(rules).IsEnabled),
        _ => false,
    };

    public void Dispose()
    {
        // The game goes first, as it runs on the machine.
        _game.Dispose();
        _machine.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Whatever_an_operator_writes_the_game_keeps_its_promises(int seed)
    {
        _dice = new Random(seed);
        _machine.Chance = new Random(seed);
        // Set before the start, so that configuration and past are in place when the game reads
        // them. Begin must not use _game, which is assigned only afterwards.
        _machine.Prepare = _ => Begin();
        _game = HeadlessGame.Start(_machine);
        _game.FrameRan += _ => Look();
        var watch = new PromptWatch(_game);
        for (int step = 0; step < 150; step++)
            Step();

        // Proves that nothing met on the way keeps the player from a level, the home screen or the
        // shop.
        Array.ForEach([ViewNames.Home, ViewNames.Main, ViewNames.Home, ViewNames.Shop], ComeTo);
        Assert.True(_game.Shows("Shop/List"));
        Assert.True(_amiss.Count + watch.Collisions.Count == 0, string.Join("\n", _amiss.Concat(watch.Collisions)));
    }

    /// <summary>
    /// Separators count only between digits: \"1,200.\" gives 1,200, which NumbersIn turns into
    /// 1200. In .NET \d also matches the digits of other scripts, which are converted by their
    /// numeric value.
    /// </summary>
    [GeneratedRegex(@"\d([\d,.،٬٫]*\d)?")]
    private static partial Regex Number();

    /// <summary>
    /// Finds a placeholder left unfilled and a negative number. The minus must not follow a letter,
    /// digit or point, so \"-5\" is caught but the range \"3-5\" is not.
    /// </summary>
    [GeneratedRegex(@"\{0|(?<![\w\d.])[-−]\d")]
    private static partial Regex Nonsense();

    private static string WordsOn(SceneObject part) =>
        string.Join(' ', part.FindInChildren<Text>().Where(text => text.IsActiveAndEnabled).Select(text => text.ShownText));

    /// <summary>In any of the game's digits, without their separators.</summary>
    private static string[] NumbersIn(string text) =>
    [
        .. Number().Matches(text)
            .Select(match => string.Concat(match.Value.Where(char.IsDigit).Select(digit => (int)char.GetNumericValue(digit)))),
    ];

    private void Begin()
    {
        ConfigurationEndpoint server = _machine.Services.Endpoint<ConfigurationEndpoint>();
        string builtIn = File.ReadAllText(Path.Combine(AppOptions.ShippedContent, "configuration", "default.json"));
        var drawn = new WildConfiguration(builtIn, server.Document, _dice);
        // Already contains the server's sample and the built-in sections, so it can take the place
        // of the sample.
        server.Document = drawn.Document.ToJsonString();
        drawn.Changes.ForEach(output.WriteLine);

        // Level, language and coins come from the same dice after the configuration. Another draw
        // in WildConfiguration therefore changes the whole course of a seed.
        int level = _dice.GetItems([2, 8, 16, 26, 40, 70], 1)[0];
        PlayScreen.GivePast(level, _dice.GetItems(["English", "Persian", "Turkish"], 1)[0]);
        Prefs.SetFirstVisitGame();
        Prefs.Coins = _dice.GetItems([20, 290, 5000], 1)[0];
        (Prefs.InterstitialAdShownCount, Prefs.InterstitialAdShownAtDay, Prefs.FreeRewardHint) = (2, 3, 0);
        output.WriteLine($"Level {level}, {Prefs.Language}, {Prefs.Coins} coins");
    }

    /// <summary>In every frame: what opens by itself on the home screen, and what a notice says.</summary>
    private void Look()
    {
        if (_game.App.Services is null || _game.App.ExitCode is not null)
            return;
        // Compared before _main is updated in the next statement, or the change would never be
        // seen.
        if (Ui.CurrentMain != _main)
            _cameByThemselves.Clear();
        (_main, UiView? before) = (Ui.CurrentMain, _top);
        if (Ui.CurrentPanelView == _top)
            return;
        _top = Ui.CurrentPanelView;
        if (_top is null)
            return;
        if (_top.ViewName == ViewNames.ErrorToast)
        {
            // A message may hold filled placeholders, so only its longest fixed part is sought. Of
            // \"Wait {0} minutes please\" that is \" minutes please\".
            string notice = _game.TextIn(ViewNames.ErrorToast);
            Array.ForEach(Failures, failure => Check(
                IsTrue(failure)
                || !notice.Contains(LocalizationUtils.GetLocalizedString(failure).Split('{', '}').MaxBy(part => part.Length)!),
                $"says \"{notice}\""));
        }
        else if (!_isAsked && before is null && Ui.CurrentMain == ViewNames.Home)
        {
            // The home tutorial is told apart by its words, as it may come with several messages;
            // another prompt counts by its name alone. Only panels that open with none before them
            // get here.
            string prompt = $"{_top.ViewName} {(_top.ViewName == ViewNames.HomeTutorial ? Words : "")}";
            Check(!_cameByThemselves.Contains(prompt), $"opens {prompt} again");
            _cameByThemselves.Add(prompt);
        }
    }

    private void Check(bool isSound, string fault)
    {
        // Look calls this too, so a fault seen in a frame carries the name of the last action.
        if (!isSound)
            _amiss.Add($"{_doing} {fault}");
    }

    private void Step()
    {
        // Comes first, so that the results of the previous step have arrived and its ads are over
        // before the screen is judged.
        Settle();
        Check(!Nonsense().IsMatch(Words), $"leads to \"{Words}\"");
        int roll = _dice.Next(60);
        // The roll of 0 to 59 is shared by all branches. On a level a third of the steps play, at
        // home one in ten leaves and one in sixty lets a day pass, and in the shop a quarter turn
        // the wheel. From 57 on, or when no button is left, Escape follows.
        if (View is ViewNames.Main or ViewNames.DailyChallenge && roll < 20)
            Play();
        else if (View == ViewNames.Home && roll < 6)
            LeaveAndReturn(isNextDay: roll == 0);
        else if (View == ViewNames.Shop && roll < 15)
            _game.TurnWheel(new Vector2(540, 960), notches: roll % 2 == 0 ? -10 : 10);
        else if (roll < 57 && ChooseButton() is { } button)
            Click(button);
        else
            Do("Escape", isAsked: false, () => _game.Press(Key.Escape));
    }

    private void Do(string what, bool isAsked, Action action)
    {
        (_doing, _isAsked) = ($"{View}: {what}", isAsked);
        // Runs after both fields are set, because the frames within it call Look, which reads
        // them. View also has to be read before the action changes it.
        action();
    }

    /// <summary>Watches to the end whatever ads are asked for.</summary>
    private void Settle(double seconds = 1.3)
    {
        _game.Advance(seconds);
        // After each ad more time passes and the count is compared again, so an ad that follows
        // another is watched as well.
        for (; _game.ScriptedAds.Ads.Count > _adsSeen; _game.Advance(1.3))
        {
            _adsSeen = _game.ScriptedAds.Ads.Count;
            _game.WatchAd();
        }
    }

    /// <summary>One of those that were clicked least. Null when all have had their turn.</summary>
    private SceneObject? ChooseButton()
    {
        if (Elsewhere.Contains(View))
            return null;
        // A button counts only if it can be used and a tap on its centre would reach it, so what
        // lies beneath a panel is left out. The days of the calendar are left out by name.
        SceneObject[] buttons =
        [
            .. _game.App.Stage.Window.FindInChildren<Control>().Where(control => control is { CanBeUsed: true, TakesFocus: true })
                .Select(control => control.Object)
                .Where(control => _game.App.Input.ObjectAt(control.WorldCentre)?.IsInside(control) == true)
                .Where(control => !control.Name.StartsWith("Day-", StringComparison.Ordinal)),
        ];
        // Groups the buttons by their clicks and draws from the lowest group while that is below
        // 3. With counts 0, 0 and 2 the third has to wait. No buttons at all also give null.
        return buttons.GroupBy(button => _clicks.GetValueOrDefault(NameOf(button))).MinBy(group => group.Key) is { Key: < 3 } fresh
            ? _dice.GetItems([.. fresh], 1)[0]
            : null;
    }

    /// <summary>
    /// Depends on the current view, so the same button counts separately in each view.
    /// </summary>
    private string NameOf(SceneObject button) => $"{View}/{button.Parent!.Name}/{button.Name}";

    private void Click(SceneObject button) => Do(NameOf(button), isAsked: !Closing.Contains(button.Name), () =>
    {
        // Counted before the tap, as the name would change with the view. The state remembered
        // next is also from before the tap.
        _clicks[NameOf(button)] = _clicks.GetValueOrDefault(NameOf(button)) + 1;
        (string screen, string label, string promise, int coins) = (Screen, WordsOn(button), Words, Prefs.Coins);
        bool isPaying = Paying.Contains($"{View}/{button.Name}"), saysVideo = button.Find<FaceButton>()?.Icon == Icons.Video;
        int ads = _game.ScriptedAds.Ads.Count;
        _game.TapAt(button.WorldCentre);
        Settle();
        Check(Screen != screen || Quiet.Contains(button.Name), "does nothing");
        if (View == ViewNames.TestPurchase)
        {
            promise = Words;
            // The numbers on the button must be those at the till, in the same order. From here on
            // the till's words are the promise for the coins.
            Check(
                NumbersIn(label).SequenceEqual(NumbersIn(_game.TextIn("TestPurchase/Amount"))), $"({label}) has another price at the till");
            _game.ConfirmPurchase();
            Settle();
            Check(Prefs.Coins > coins || Prefs.AreAdsRemoved, "sells nothing");
        }
        else if (button.Name == "Price")
        {
            // A price button must show the video icon exactly when the click has led to an ad.
            Check(saysVideo == _game.ScriptedAds.Ads.Count > ads, "is not as free as it looks");
        }

        // Its prizes are painted.
        if (button.Name == "Spin")
        {
            // The wheel needs time to stop before the coins are compared with the prizes of the
            // configuration.
            Settle(11);
            promise = string.Join(' ', RemoteConfigController.Instance.InGameCurrencies.WheelOfFortune);
        }

        // Without an ad nothing has been earned yet, so the label is checked only if one was
        // shown.
        if (isPaying && _game.ScriptedAds.Ads.Count > ads)
            Check(NumbersIn(label).Contains($"{Prefs.Coins - coins}"), $"({label}) pays {Prefs.Coins - coins}");
        // What a challenge pays is counted up on its ending. One that is left has none: the calendar shows its stars.
        if (View == ViewNames.DailyChallengeFinish)
            Settle(3);
        // A change of coins may be announced before the click or explained after it, so both texts
        // are searched.
        if (button.Name != "Exit")
            CheckCoins(coins, $"{promise} {Words}");
    });

    /// <summary>
    /// No change is in order. Otherwise the amount must appear in the text without its sign: from
    /// 290 to 240 coins, a 50 has to be there.
    /// </summary>
    private void CheckCoins(int before, string promise) =>
        Check(Prefs.Coins == before || NumbersIn(promise).Contains($"{Math.Abs(Prefs.Coins - before)}"),
            $"brings {Prefs.Coins - before} coins after \"{promise}\"");

    /// <summary>Finds the words, or waits for what comes over the grid.</summary>
    private void Play() => Do("play", isAsked: true, () =>
    {
        int coins = Prefs.Coins;
        if (_dice.Next(3) == 0)
        {
            // A third of the time the player only waits, longer in a challenge than in a level, to
            // see what the game offers unasked.
            Settle(View == ViewNames.Main ? 40 : 125);
            Check(_game.FindAll("Watch").Count() < 2, "covers the grid with videos");
            return;
        }

        foreach (string word in _game.Level.AnswerWords)
        {
            // A panel over the grid stops the swiping. In a challenge one word in five is left
            // out, so it may stay unfinished.
            if (!Ui.IsPanelShowing && (View == ViewNames.Main || _dice.Next(5) > 0))
                _game.Swipe(word);
        }

        Settle(5);
        CheckCoins(coins, Words);
    });

    private void LeaveAndReturn(bool isNextDay) => Do("return", isAsked: false, () =>
    {
        _game.SetFocus(false);
        _game.Minimise();
        // The clock moves while the game is minimised, so it meets the new time on its return.
        _machine.Clock.Advance(isNextDay ? TimeSpan.FromDays(1) : TimeSpan.FromMinutes(5));
        if (isNextDay)
        {
            // On a new day prompts may come once more, and the game is killed and started anew
            // before it is restored.
            _cameByThemselves.Clear();
            _game.Restart(kill: true);
        }

        _game.Restore();
        _game.SetFocus(true);
    });

    private void ComeTo(string view)
    {
        for (int tries = 0; tries < 25; tries++)
        {
            Settle();
            if (View == view)
                return;
            // The answers to prompts stand first, so an open prompt is dealt with before the way
            // to the level or the shop is tried.
            string? way = Array.Find([.. WildWorldTests.Answers, view == ViewNames.Main ? "Home/Play" : "Home/OpenShop"], _game.CanTap);
            Do($"come to {view}", isAsked: true, () =>
            {
                if (way is null)
                    _game.Press(Key.Escape);
                else
                    _game.Tap(way);
            });
        }

        // Reached only after 25 tries. The test goes on, and the message reads like \"Home: come
        // to Shop fails\".
        Check(false, "fails");
    }
}
