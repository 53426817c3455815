/*
 * Checks the number on the coin counter against a balance that is stored at once, while the number
 * may lag behind until coins land or a prize is presented. The constructor starts a whole game in
 * English, in which the counter begins at 290, and leaves one counter alone on the home screen.
 * Tests change the balance through ICoinGrantFlow or CurrencyController and then call Watch, which
 * advances the game and lists the numbers that appear.
 */
using Quorvanta.Game.Economy;
using Quorvanta.Game.Economy.Flight;
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Economy;

public sealed class CoinFlightTests : IDisposable
{
    private readonly TestMachine _machine = new() { Prepare = _ => Prefs.Language = "English" };
    private readonly HeadlessGame _game;
    private readonly ICoinGrantFlow _coins;
    private readonly Chip _counter;

    public CoinFlightTests()
    {
        // Refused before the game starts, so that no fetched configuration can change what the
        // tests count on.
        _machine.Network.Refuse("remoteconfig");
        _game = HeadlessGame.Start(_machine);
        _coins = _game.Get<ICoinGrantFlow>();

        // A screen that holds nothing but the counter.
        SceneObject screen = _game.Get<IUiManager>().CurrentMainView!.Object;
        // Done before the counter is added, or the loop would hide that as well.
        foreach (SceneObject child in screen.Children)
            child.SetActive(false);
        _counter = CoinCounter.AddTo(screen, shopFrom: "Home");
        _game.Frame();
    }

    public void Dispose()
    {
        _game.Dispose();
        _machine.Dispose();
    }

    /// <summary>
    /// Both flights add up in equal shares, shown rounded down: 25 coins land in ten steps of 2.5,
    /// so 292.5 shows as 292, while 3 coins land one by one.
    /// </summary>
    [Theory]
    [InlineData(25, "290 292 295 297 300 302 305 307 310 312 315")]
    [InlineData(3, "290 291 292 293")]
    public void Coins_are_stored_at_once_and_counted_as_they_land(int amount, string counted)
    {
        _coins.Grant(amount, origin: null, "Reward", "Spinner");

        // No frame has passed yet, so the balance cannot depend on the flight.
        Assert.Equal(290 + amount, CurrencyController.GetBalance());
        Assert.Equal(counted, string.Join(' ', Watch(seconds: 3)));
        Assert.False(_game.Shows("Flying Coin"));
    }

    [Fact]
    public void A_second_grant_waits_for_the_first_flight()
    {
        _coins.Grant(2, origin: null, "Reward", "Spinner", showToast: false);
        // Still within the first flight. The numbers must first go up by ones to 292 and only then
        // by tens, with no mixture of the two.
        _game.Advance(0.35);
        _coins.Grant(100, origin: null, "Reward", "Spinner", showToast: false);

        Assert.Equal("290 291 292 302 312 322 332 342 352 362 372 382 392", string.Join(' ', Watch(seconds: 4)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_deferred_prize_shows_when_it_is_presented(bool animate)
    {
        _coins.Grant(15, origin: null, "Reward", "MainLevelComplete", animate: false, deferVisualUpdate: true);
        Assert.Equal(["290"], Watch(seconds: 1));

        // Until this call the 15 coins are in the balance but not on the counter. Only the last
        // number is compared, as it is the same with and without a flight.
        _coins.Present(15, origin: null, animate);
        Assert.Equal("305", Watch(seconds: 3)[^1]);
    }

    [Fact]
    public void A_plain_grant_does_not_show_a_deferred_prize_early()
    {
        _coins.Grant(15, origin: null, "Reward", "MainLevelComplete", animate: false, deferVisualUpdate: true);
        _game.Advance(1);
        _coins.Grant(10, origin: null, "Reward", "Spinner", animate: false);

        // The balance is 315 by now, but the counter shows 290 + 10, with the 15 still held back
        // for Present.
        Assert.Equal(["300"], Watch(seconds: 1));
    }

    [Theory]
    [InlineData(0.3)]
    [InlineData(1.5)]
    public void A_flight_cut_short_still_shows_every_coin(double seconds)
    {
        _coins.Grant(50, origin: null, "Reward", "Spinner");
        _game.Advance(seconds);
        ((Component)_game.Get<ICoinRewardFeedback>()).Object.Destroy();

        // The object that runs the flight is gone, so no more coins can land. The rest of the 50
        // must appear almost at once, or the counter would stay behind the balance.
        Assert.Equal("340", Watch(seconds: 0.1)[^1]);
    }

    [Fact]
    public void A_balance_restored_during_a_flight_is_the_one_that_shows()
    {
        _coins.Grant(50, origin: null, "Reward", "Spinner");
        _game.Advance(0.5);
        CurrencyController.RestoreBalanceFromServer(1000);

        // Coins still in the air must not be added to the restored balance, so one number stands
        // for the whole three seconds.
        Assert.Equal(["1,000"], Watch(seconds: 3));
    }

    [Fact]
    public void Without_a_counter_nothing_flies_and_nothing_is_held_back()
    {
        _counter.Object.SetActive(false);
        _coins.Grant(50, origin: null, "Reward", "Spinner");
        _game.Frame(12);

        Assert.False(_game.Shows("+50"));
        // With no counter in sight, no landing would ever release the amount, so the display
        // balance must be complete without one.
        Assert.Equal(340, CurrencyController.GetDisplayBalance());
    }

    [Fact]
    public void Coins_fly_to_the_counter_of_the_panel_in_front()
    {
        UiView panel = _game.Await(_game.Get<IUiManager>().ShowPanel("Settings", ShowOrder.OVERRIDE_CURRENT, immediately: true))!;
        Chip inFront = CoinCounter.AddTo(panel.Object).At(Anchor.BottomEnd);
        // Switched off and on so that the home counter is the last to have appeared. A choice by
        // recency would now send the coin to the wrong one.
        _counter.Object.SetActive(false);
        _counter.Object.SetActive(true);

        _coins.Grant(1, origin: null, "Reward", "Spinner", showToast: false);
        _game.WaitFor("Flying Coin");
        // Taken while the coin flies and measured a second later, when it must have come within
        // one unit of the icon's centre.
        SceneObject coin = _game.Find("Flying Coin");
        _game.Advance(1);

        Assert.InRange(Vector2.Distance(inFront.Picture.Object.WorldCentre, coin.WorldCentre), 0, 1);
    }

    [Fact]
    public void A_spend_counts_down_and_the_number_follows_the_language()
    {
        _coins.Grant(1060, origin: null, "Reward", "Spinner", animate: false);
        CurrencyController.TrySpendCoin(100, "Boost", "MainLevelHint");

        List<string> counted = Watch(seconds: 1);
        Assert.Equal(("1,350", "1,250"), (counted[0], counted[^1]));
        // 290 + 1060 is 1,350, less 100 is 1,250. More than ten different numbers prove a gradual
        // count, as a jump would show only two.
        Assert.True(counted.Count > 10);

        _game.Await(LanguageHandler.SetLanguage("Persian"));
        // The balance has not changed, so the counter must rewrite its number, digits and
        // separator alike, because of the language alone.
        Assert.Equal("۱،۲۵۰", _counter.Label.ShownText);
    }

    [Fact]
    public void The_counter_leads_to_the_shop()
    {
        _game.Advance(1);
        _game.Tap("Coins");
        _game.WaitFor("Shop");
    }

    /// <summary>Every number that the counter shows.</summary>
    private List<string> Watch(double seconds)
    {
        // Starts with the number that shows before any frame has passed, and adds one only when it
        // differs from the last. A single entry therefore means that nothing changed, and changes
        // within one frame count as one.
        List<string> shown = [_counter.Label.ShownText];
        for (double end = _game.App.Time.Now + seconds; _game.App.Time.Now < end;)
        {
            _game.Frame();
            if (_counter.Label.ShownText != shown[^1])
                shown.Add(_counter.Label.ShownText);
        }

        return shown;
    }
}
