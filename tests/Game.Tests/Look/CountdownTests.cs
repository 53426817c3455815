/*
 * Runs a countdown label in a headless game whose clock the tests move by hand, and checks its
 * text, its finish callback and its behaviour while minimised. A new instance is made for each
 * test case, so the game, the timer and the finish count start afresh. End times are computed from
 * the game's clock, so the game must be started before one is asked for.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Look;

public sealed class CountdownTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.StartEmpty();
    private readonly CountdownTimer _timer;
    private int _finished;

    public CountdownTests()
    {
        // A zone 3.5 hours from UTC makes a mix-up of local and UTC end times visible as a wrong
        // text.
        _game.Machine.Clock.SetLocalTimeZone(TimeZoneInfo.CreateCustomTimeZone("East", TimeSpan.FromHours(3.5), "East", "East"));
        _timer = _game.App.Stage.Root.AddCountdown("Timer");
        _timer.OnTimerFinished = () => _finished++;
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("English", "1.02:05:00", DateTimeKind.Utc, "1d 2h")]
    [InlineData("English", "23:59:59", DateTimeKind.Local, "23:59:59")]
    [InlineData("Persian", "00:05:03", DateTimeKind.Local, "۰۰:۰۵:۰۳")]
    public void It_shows_days_and_hours_or_a_clock(string language, string left, DateTimeKind kind, string shown)
    {
        _game.Await(LanguageHandler.SetLanguage(language));
        _timer.StartCountdown(TimeController.GetCurrentTime(kind) + TimeSpan.Parse(left));

        Assert.Equal(shown, _game.TextIn("Timer"));
    }

    [Theory]
    [InlineData(-5)]
    [InlineData(0.5)]
    [InlineData(2.5)]
    public void It_ends_once_when_the_time_is_reached_and_never_within_the_start(double seconds)
    {
        // This start must be replaced by the next one. If it lived on, the 2.5 second case would
        // already count a finish at the first check, after 2.45 seconds.
        _timer.StartCountdown(In(0.1));
        _timer.StartCountdown(In(seconds));
        // For -5 this advances by 0, which shows that an end time in the past does not call back
        // from inside StartCountdown.
        _game.Advance(Math.Max(0, seconds - 0.05));
        Assert.Equal(0, _finished);
        _game.Advance(0.1);
        Assert.Equal(1, _finished);
        _game.Advance(3);
        Assert.Equal(1, _finished);
    }

    [Fact]
    public void A_minimised_window_does_not_slow_it()
    {
        _game.Await(LanguageHandler.SetLanguage("English"));
        // The spare half second keeps the text steady: 3600.5 less 1200 leaves 2400.5 seconds,
        // still 00:40:00 if a frame or two passes.
        _timer.StartCountdown(In(3600.5));
        _game.Minimise();
        _game.Machine.Clock.Advance(TimeSpan.FromMinutes(20));
        _game.Restore();

        Assert.Equal("00:40:00", _game.TextIn("Timer"));
    }

    private static DateTime In(double seconds) => TimeController.GetCurrentTime(DateTimeKind.Utc).AddSeconds(seconds);
}
