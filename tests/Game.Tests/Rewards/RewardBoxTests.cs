/*
 * Checks the prize panel: how much it pays, when, and that a prize is neither lost nor paid twice.
 * The constructor starts a game on the map and fetches the panel, then notes the balance, against
 * which Gained measures. A test prepares the panel with a reward, shows it, taps, and compares the
 * gain, the reward still pending in Prefs and the number of claim callbacks.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Rewards;
using Quorvanta.Game.Tests.Chapters;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Rewards;

public sealed class RewardBoxTests : IDisposable
{
    private readonly TestMachine _machine = MapRig.English();
    private readonly HeadlessGame _game;
    private readonly ClaimRewardPanel _panel;
    private readonly int _coinsBefore;
    private int _claims;

    public RewardBoxTests()
    {
        _game = HeadlessGame.Start(_machine);
        _game.OpenMap(unlockedLevel: 0);
        _panel = _game.Await(_game.Get<IUiManager>().GetView("Prize"))!.Object.Get<ClaimRewardPanel>();
        // Read after the map is open, so that coins given on the way there do not count as gained.
        _coinsBefore = CurrencyController.GetBalance();
    }

    private int Gained => CurrencyController.GetBalance() - _coinsBefore;

    [Fact]
    public void Longer_seasons_pay_more_up_to_the_last_range()
    {
        RemoteConfigController.Instance.InGameCurrencies.SeasonPrizeRange =
            [new() { Value = 5, Prize = 50 }, new() { Value = 15, Prize = 150 }, new() { Value = 20, Prize = 200 }];
        // A season of 12 is above 5 and within 15, so it pays 150; 25 is beyond the last range and
        // still gets that range's 200.
        Assert.Equal([50, 150, 200], ((int[])[5, 12, 25]).Select(Prizes.ForSeasonOf));
    }

    [Fact]
    public void The_box_waits_for_its_tap_and_pays_once()
    {
        ShowWeeklyReward();
        _game.Advance(10);
        // A tap away from the box must not open it. The same point is tapped again below, once the
        // prize is revealed.
        _game.TapAt(new Vector2(60, 1800));
        Assert.False(_game.Shows("+70"));

        _game.Tap("Prize/Open");
        _game.Advance(1.5);
        Assert.True(_game.Shows("+70"));
        Assert.Equal(0, Gained);

        _game.TapAt(new Vector2(60, 1800));
        // Two taps come with no time between them, yet the prize is paid once. The coins arrive
        // and the pending reward is cleared at once, while the callback comes later, within the
        // next second.
        _game.TapAt(_game.Find("Prize/Claim").WorldCentre);
        Assert.Equal((70, 0, 0), (Gained, Prefs.WeeklyChallengeReward, _claims));
        _game.Advance(1);
        Assert.Equal((70, 1), (Gained, _claims));
    }

    [Fact]
    public void Coins_granted_elsewhere_are_only_shown()
    {
        int presentations = 0;
        // The coins were already paid by someone else, so the panel runs the presentation and
        // claim callbacks once each and leaves the balance alone.
        _panel.InitializeGrantedReward(300, "Title", "Subtitle", () => _claims++, rank: 0, revealImmediately: true, () => presentations++);
        Show();
        _game.Advance(2);
        Assert.False(_game.Shows("Prize/Box"));

        _game.Press(Key.Escape);
        _game.Advance(4);
        Assert.Equal((0, 1, 1), (Gained, presentations, _claims));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_failed_claim_neither_loses_the_prize_nor_pays_it_twice(bool failsAfterPaying)
    {
        _game.ExpectsFailures = true;
        _panel.Construct(new FailingGrant(failsAfterPaying));
        ShowWeeklyReward();
        _game.ClaimPrize();
        _game.Advance(1);
        Assert.Contains(_game.Errors, error => error.Contains("Broken ----- 70", StringComparison.Ordinal));
        // If the coins arrived before the failure, the panel closes, as a second claim would pay
        // again. If not, it stays open for another try.
        Assert.Equal(!failsAfterPaying, _game.Shows("Prize"));

        if (!failsAfterPaying)
        {
            // Puts the game's own grant flow back, so that the second tap can succeed.
            _panel.Construct(_game.Get<ICoinGrantFlow>());
            _game.Tap("Prize/Claim");
            _game.Advance(1);
        }

        Assert.Equal((70, 0, 1), (Gained, Prefs.WeeklyChallengeReward, _claims));
    }

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    private void ShowWeeklyReward()
    {
        // Initialize is given no amount; the 70 comes from this value, which must be set first.
        Prefs.WeeklyChallengeReward = 70;
        _panel.Initialize(
            ClaimRewardType.WeeklyLeaderboardReward, LocalizeStringKey.Menu.WeeklyTopTitle, LocalizeStringKey.Menu.WeeklyTopSubtitle,
            () => _claims++, rank: 2);
        Show();
    }

    private void Show() => _game.Await(_game.Get<IUiManager>().ShowPanel("Prize", ShowOrder.OVERRIDE_CURRENT));

    /// <summary>
    /// Fails each grant, either before or after the coins are paid, to cover both sides of the
    /// failure. The other two methods throw as well, so a claim that went through them would not
    /// pass unnoticed.
    /// </summary>
    private sealed class FailingGrant(bool paysFirst) : ICoinGrantFlow
    {
        public void Grant(int value, Vector2? origin, string reason, string source, bool animate, bool showToast,
            EconomyAnalyticsContext? context, bool defer, IReadOnlyList<CoinReceipt>? receipts)
        {
            if (paysFirst)
                CurrencyController.GainCoin(value, reason, source);
            throw new InvalidOperationException("Broken");
        }

        public void Present(int value, Vector2? origin, bool animate, bool showToast) => throw new NotSupportedException();

        public void NotifyPurchaseGranted(int value, Vector2? origin, bool showToast) => throw new NotSupportedException();
    }
}
