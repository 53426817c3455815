/*
 * Plays a month through the interface and checks the accounts every evening. The test launches the
 * game, passes the first start, then alternates PlayEvening and SleepAndReturn; both call
 * AnswerPrompts, which notes and answers whatever comes up. The notes in _prompts show at the end
 * which prompt came on which day. The ledger must outlive the game's runs, so restarts go through
 * it and not straight to the game. _day steers nearly all choices, and SleepAndReturn moves it
 * forward for a while.
 */
using Quorvanta.Game.Account;
using Quorvanta.Game.Challenge;
using Quorvanta.Game.Economy;
using Quorvanta.Game.Play;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Game.Tests.Notifications;
using Quorvanta.Game.Tests.Shop;
using Quorvanta.Headless;
using Quorvanta.Services.Accounts;

namespace Quorvanta.Game.Tests.WholeGame;

/// <summary>
/// Thirty evenings of one player, from the first start on, with nothing hidden and nothing scripted. There is a class per language so that
/// the two run side by side.
/// </summary>
public abstract class MonthTests(string language, string region, double secondsPerRequest, ITestOutputHelper output) : IDisposable
{
    /// <summary>
    /// The balance before any ledger entry; a grant of 50 and a spend of 20 would then have to
    /// leave 320.
    /// </summary>
    private const int StartCoins = 290;

    private readonly TestMachine _machine = new TestMachine().WithEveryPrompt();
    /// <summary>
    /// One entry per appearance, in order. Day 31 can occur, because the morning after the last
    /// evening is noted too.
    /// </summary>
    private readonly List<(int Day, string Prompt)> _prompts = [];
    private HeadlessGame _game = null!;
    private Ledger _ledger = null!;
    private int _day = 1;

    private IUiManager Ui => _game.Get<IUiManager>();

    private AccountBook Accounts => _machine.Services.Endpoint<AccountEndpoint>().Book;

    /// <summary>
    /// The player's account as the fake service holds it, looked up again at every use.
    /// </summary>
    private StoredAccount Account => Accounts.Find(PlayFabController.Session.Client.PlayFabId)!;

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void A_month_of_play_adds_up_and_asks_one_thing_at_a_time()
    {
        // Region and network delay are set before the launch, so that the first start already
        // meets them.
        _machine.Settings.With("Privacy.Region", region);
        _machine.Network.AnswerSeconds = secondsPerRequest;
        _game = HeadlessGame.Launch(_machine);
        _ledger = new Ledger(_game);
        var watch = new PromptWatch(_game);
        try
        {
            ArriveAsNewcomer();
            for (; _day <= 30; _day++)
            {
                PlayEvening();
                Assert.Equal(StartCoins + _ledger.Sum, CurrencyController.GetBalance());
                // Saved coins, shown coins and the service's copy must agree before the night, as
                // a restart may read any of them.
                Assert.Equal((Prefs.Coins, Prefs.Coins), (CurrencyController.GetDisplayBalance(), Account.Currencies["GC"]));
                Assert.Empty(_ledger.Errors);
                Assert.Empty(watch.Collisions);
                SleepAndReturn();
            }
        }
        finally
        {
            // Written in a finally block, so a failed month still shows which prompts and coins
            // came before the failure.
            foreach (var day in _prompts.GroupBy(entry => entry.Day, entry => entry.Prompt))
                output.WriteLine($"{day.Key}: {string.Join(", ", day)}");
            foreach (var item in _ledger.Entries.GroupBy(entry => entry.Item, entry => entry.Coins))
                output.WriteLine($"{item.Key}: {item.Count()} times, {item.Sum()} coins");
        }

        // Days 2 to 30: the wheel comes every day but the first. The filter drops the morning of
        // day 31, and Distinct allows for a second showing on one day.
        Assert.Equal(Enumerable.Range(2, 29), DaysOf(ViewNames.Spinner).Where(day => day <= 30).Distinct());
        Assert.Equal(region == "DE" ? [1] : [], DaysOf(ViewNames.PrivacyConsent));
        string[] once =
            [ViewNames.NotificationPermission, ViewNames.GiftPopup, ViewNames.RateGame, ViewNames.LoginPanel, ViewNames.LoadLevel];
        // Single asks for exactly one note in the whole month, not one per day.
        Assert.All(once, prompt => Assert.Single(DaysOf(prompt)));
        string[] recurring = ["Ad", ViewNames.FullBannerAd, ViewNames.BundlePopup, ViewNames.RemoveAdsPopup, ViewNames.Prize];
        Assert.All(recurring, prompt => Assert.NotEmpty(DaysOf(prompt)));
        Assert.Equal((4, 2), (DaysOf(ViewNames.TutorialPanel).Length, DaysOf(ViewNames.HomeTutorial).Length));
        // The coin notification is clicked once, but the game is killed and started again before
        // the prize is taken. A lone entry of 50 shows that it was neither lost nor paid twice.
        Assert.Equal([50], _ledger.Entries.Where(entry => entry.Item == "reward notification_reward").Select(entry => entry.Coins));
    }

    private int[] DaysOf(string prompt) => [.. _prompts.Where(entry => entry.Prompt == prompt).Select(entry => entry.Day)];

    /// <summary>
    /// Does not use AnswerPrompts, because the language view needs a choice; it therefore notes the
    /// view itself. It must end in level 1 with no panel open, where PlayLevel takes over.
    /// </summary>
    private void ArriveAsNewcomer()
    {
        _game.WaitFor(ViewNames.SelectLanguage);
        _game.Advance(1);
        Note(ViewNames.SelectLanguage);
        _game.TapThrough($"SelectLanguage/{language}");
        _game.AdvanceUntil(() => Ui.CurrentMain == ViewNames.Main, mostSeconds: 5);
        Assert.Equal((1, language), (_game.Level.LevelNumber, LanguageHandler.CurrentLanguage));
        Assert.False(Ui.IsPanelShowing);
    }

    private void PlayEvening()
    {
        // Long evenings at first and once more, then a level beside the challenge.
        int levels = _day <= 4 ? 5 : _day == 10 ? 10 : _day < 10 ? 2 : 1;
        for (int played = 0; played < levels; played++)
            PlayLevel(isFirst: played == 0);

        // The button can be visible while the challenge is not open to play, so both are asked.
        if (_game.Shows("Home/Challenge") && DailyChallengeBtnController.CanShowDcButton())
            PlayChallenge();
        if (_day % 3 == 0)
            LookAtRankings();
        if (_day == 9)
            BuyCoins();
        if (_day == 17)
            AdvanceOnAnotherComputer();
        _game.Advance(2);
    }

    private void PlayLevel(bool isFirst)
    {
        // The first level after the first start is already open; later ones start from home.
        if (Ui.CurrentMain == ViewNames.Home)
            _game.Tap("Home/Play");

        // Back from another window, at the very moment when a lesson may be on its way.
        _game.Frame(2);
        if (isFirst)
            LookAway();
        AnswerPrompts();
        if (isFirst && _day % 4 == 0)
            _game.Tap("Button-Hint");
        if (isFirst && _day % 7 == 0)
        {
            _game.Tap("Button-SpecialReward");
            _game.WatchAd();
            AnswerPrompts();
        }

        // The time that a person takes over a level, and that ads keep between them.
        for (double done = _game.App.Time.Now + 95; _game.App.Time.Now < done; _game.Frame())
            _machine.Clock.Advance(TimeSpan.FromSeconds(5));
        _game.FinishLevel();
        // Asked before the tap, since the tap leaves the win view and the answer is needed again
        // afterwards.
        bool endsSeason = _game.Shows("Win/SeasonReward");
        _game.TapWhenReady(endsSeason ? "Win/SeasonReward" : "Win/Next");
        if (endsSeason)
        {
            _game.ClaimPrize();
            _game.Advance(6);
            _game.TapWhenReady("Chapter/Back");
        }

        // An ad may cover the screen before home appears, so either ends the wait, and
        // AnswerPrompts closes the ad.
        _game.AdvanceUntil(() => Ui.CurrentMain == ViewNames.Home || Ui.IsCovered);
        AnswerPrompts();
    }

    private void PlayChallenge()
    {
        _game.Tap("Home/Challenge");
        AnswerPrompts();
        _game.Tap("DailyStreak/Start");
        _game.AdvanceUntil(() => Ui.CurrentMain == ViewNames.DailyChallenge);
        AnswerPrompts();
        LookAway();
        _game.Frame(5);
        // TakeWhile asks before each word, so swiping stops once the game is complete or its
        // controller is gone.
        foreach (string word in _game.Level.AnswerWords.TakeWhile(_ => _game.Get<GameplaySession>().Controller?.IsGameComplete == false))
            _game.Swipe(word);
        _game.TapThrough("DailyChallengeFinish/Continue");
        _game.Advance(5);
        AnswerPrompts();
        _game.Press(Key.Escape);
        AnswerPrompts();
    }

    private void LookAtRankings()
    {
        _game.Tap("OpenLeaderboard");
        _game.Advance(1);
        // Stops with the rankings still open; without upTo the default answer would press Escape
        // on them.
        AnswerPrompts(upTo: ViewNames.Leaderboard);
        _game.Tap("Leaderboard/Close");
        AnswerPrompts();
    }

    private void BuyCoins()
    {
        _game.OpenShop();
        _game.Buy(ShopRig.SmallPack);
        _game.CloseShop();
    }

    /// <summary>
    /// Raises level and score in the service's account behind the running game's back. This leads
    /// to the LoadLevel prompt, which the month must show exactly once.
    /// </summary>
    private void AdvanceOnAnotherComputer()
    {
        StoredAccount account = Account;
        account.Statistics[$"Player Level_{language}"] += 3;
        account.Statistics["Player Total Score"] += 3000;
        Accounts.Save(account);
    }

    /// <summary>
    /// Ends the evening, moves the clock to noon UTC of the next date, however late play went on,
    /// and answers the morning's prompts.
    /// </summary>
    private void SleepAndReturn()
    {
        // Three times the window is only minimised for the night; on the other days quits and kills take turns.
        bool staysOpen = _day is 22 or 23 or 24;
        // Other odd days do nothing here, so that the restart below kills the running game.
        if (staysOpen)
            _game.Minimise();
        else if (_day % 2 == 0)
            _game.Quit();

        // After days 6 and 12 the game is opened by a click on a notification. The empty default
        // clears the previous click, which would otherwise be repeated at every start.
        string[] click = _day switch
        {
            6 => FakeNotifications.ClickOn(_game.Notification("Letter")),
            12 => FakeNotifications.ClickOn(_game.Notification("Coin")),
            _ => [],
        };
        _machine.Adjust = options => options with { Arguments = click };
        _machine.Clock.SetUtcNow(new DateTimeOffset(_machine.Clock.GetUtcNow().Date.AddDays(1).AddHours(12), TimeSpan.Zero));
        if (staysOpen)
            _game.Restore();
        else
            _ledger.Restart();
        _game.SetFocus(true);
        // The morning's prompts belong to the new day, also for the day-dependent answers. The
        // step is undone at the end because the month's loop counts by itself.
        _day++;

        // Killed with the prize on the screen, the game must offer it again.
        if (_day == 13)
        {
            // The click's arguments are cleared before the second start, so the prize can only
            // return from what the game saved.
            _game.WaitFor("Message/Action");
            _machine.Adjust = options => options with { Arguments = [] };
            _ledger.Restart();
        }

        AnswerPrompts();
        _day--;
    }

    private void LookAway()
    {
        _game.SetFocus(false);
        _game.SetFocus(true);
    }

    /// <summary>Takes what is given, agrees to what is asked and buys nothing, until nothing more comes.</summary>
    private void AnswerPrompts(string upTo = "")
    {
        // One round handles one ad or panel after 1.3 seconds of waiting. Rounds 0 to 7 may run,
        // so at most seven answers can come before the round that finds nothing more.
        for (int answers = 0; ; answers++)
        {
            _game.Advance(1.3);
            Assert.True(answers < 8, "The prompts do not end.");
            // An ad lies over any panel, so it is closed first and the panel is looked at in the
            // next round.
            if (Ui.IsCovered)
            {
                Note("Ad");
                _game.CloseAd();
                continue;
            }

            string prompt = Ui.CurrentPanelView?.ViewName ?? "";
            // The panel that the caller waits for stays open and is not noted.
            if (prompt == upTo)
                return;
            Note(prompt);
            Answer(prompt);
        }
    }

    private void Answer(string prompt)
    {
        switch (prompt)
        {
            case ViewNames.PrivacyConsent or ViewNames.NotificationPermission:
                // The shown balance must have caught up with the saved one by the time such a
                // question appears.
                Assert.Equal(Prefs.Coins, CurrencyController.GetDisplayBalance());
                _game.TapThrough($"{prompt}/Yes");
                break;
            case ViewNames.GiftPopup:
            // The condition belongs to DoubleReward alone; gifts are claimed on any day. On days
            // 5, 10 and so on the next case watches an ad to double the reward.
            case ViewNames.DoubleReward when _day % 5 != 0:
                _game.TapThrough($"{prompt}/Claim");
                break;
            case ViewNames.DoubleReward:
                _game.TapThrough("DoubleReward/Watch");
                _game.WatchAd();
                break;
            case ViewNames.Spinner:
                _game.TapThrough("Spinner/Spin");
                // The wheel closes by itself after the spin, so there is nothing to tap.
                _game.AdvanceUntil(() => !Ui.IsPanelOpen(prompt));
                break;
            case ViewNames.Prize:
                // A milestone's box comes open.
                if (Ui.CurrentMain != ViewNames.DailyStreak)
                    _game.TapWhenReady("Prize/Open");
                _game.TapWhenReady("Prize/Claim");
                _game.AdvanceUntil(() => !Ui.IsPanelOpen(prompt));
                break;
            case ViewNames.Message:
                _game.TapThrough("Message/Action");
                break;
            // Accepting the newer progress opens the chapter view, which has to be left as well.
            case ViewNames.LoadLevel:
                _game.TapThrough("LoadLevel/Yes");
                _game.TapThrough("Chapter/Back");
                break;
            // Escape declines offers, login and rating, and closes lessons, so nothing is bought
            // here.
            default:
                _game.Press(Key.Escape);
                break;
        }
    }

    private void Note(string prompt)
    {
        // Saves a picture only at a prompt's first showing, so this must come before the entry is
        // added.
        if (DaysOf(prompt).Length == 0)
            _game.SavePicture($"month/{language}-{_day:00}-{prompt}");
        _prompts.Add((_day, prompt));
    }

    /// <summary>
    /// Requests are answered without delay here, and no privacy question may appear.
    /// </summary>
    public sealed class Persian(ITestOutputHelper output) : MonthTests("Persian", "IR", 0, output);

    /// <summary>
    /// Each request takes 0.3 seconds, and the region makes the privacy question due on day 1.
    /// </summary>
    public sealed class English(ITestOutputHelper output) : MonthTests("English", "DE", 0.3, output);
}
