/*
 * Checks how HapticDispatcher spaces events, fits an effect to the motor and gives up on a motor
 * that throws. Most tests get their dispatcher from DispatcherFor, over a recording Motor and a
 * clock given as a lambda, so no real time passes. The last test goes through the static
 * HapticController in an empty headless game and counts console lines instead.
 */
using Quorvanta.Headless;
using static Quorvanta.Shell.Haptics.HapticEvent;

namespace Quorvanta.Game.Tests.Haptics;

public sealed class HapticsTests
{
    /// <summary>
    /// The last number counts what both calls leave in Played, so 1 means that one of them was not
    /// felt. The gap needed depends on the second event too: 0.15 after WordCorrect drops another
    /// WordCorrect but lets Button through.
    /// </summary>
    [Theory]
    [InlineData(LetterSelect, 0.10, LetterSelect, 1)]
    [InlineData(WordCorrect, 0.15, WordCorrect, 1)]
    [InlineData(WordCorrect, 0.15, HapticEvent.Button, 2)]
    [InlineData(WordCorrect, 0.21, LevelComplete, 2)]
    [InlineData(None, 0.01, CoinTick, 1)]
    public void Events_too_close_together_are_dropped(HapticEvent first, double gap, HapticEvent second, int felt)
    {
        var motor = new Motor(31);
        double now = 1;
        using HapticDispatcher dispatcher = DispatcherFor(motor, () => now);
        dispatcher.Play(first);
        now += gap;
        dispatcher.Play(second);

        Assert.Equal(felt, motor.Played.Count);
    }

    /// <summary>
    /// Compositions read as primitive, scale and delay, waveforms as timings, then amplitudes. At
    /// level 25 nothing follows "at" because the wave has no amplitudes.
    /// </summary>
    [Theory]
    [InlineData(31, true, "Thud 0.7 0, Thud 0.7 70")]
    [InlineData(31, false, "Click 0.65 0, Click 0.65 70")]
    [InlineData(29, true, "0 25 70 25 at 0 130 0 130")]
    [InlineData(25, true, "0 25 70 25 at ")]
    public void A_wrong_word_gets_the_richest_effect_of_the_motor(int apiLevel, bool hasThud, string effect)
    {
        var motor = new Motor(apiLevel) { HasThud = hasThud };
        using HapticDispatcher dispatcher = DispatcherFor(motor, () => 1);
        dispatcher.Play(WordWrong);

        Assert.Equal(effect, motor.Played.Single() switch
        {
            Vibration.Composition composition =>
                string.Join(", ", composition.Steps.Select(step => $"{step.Primitive} {step.Scale} {step.Delay}")),
            Vibration.Waveform wave => $"{string.Join(' ', wave.Timings)} at {string.Join(' ', wave.Amplitudes ?? [])}",
            _ => "",
        });
    }

    [Fact]
    public void A_motor_that_fails_is_not_asked_again()
    {
        using HapticDispatcher dispatcher = DispatcherFor(new Motor(31) { IsBroken = true }, () => 1);
        dispatcher.Play(Click);

        Assert.False(dispatcher.IsAvailable);
    }

    [Fact]
    public void A_desktop_says_once_that_it_cannot_vibrate_and_never_with_haptics_off()
    {
        using var game = HeadlessGame.StartEmpty();
        int Dropped() =>
            game.App.Console.Lines.Count(line => line.Text.Contains("dropped — backend unavailable", StringComparison.Ordinal));
        // The disabled case must come first: once the message has been written, a count of zero
        // could not be shown.
        HapticController.SetEnable(false);
        HapticController.Button();
        Assert.Equal(0, Dropped());

        HapticController.SetEnable(true);
        HapticController.Button();
        HapticController.WordWrong();
        Assert.Equal(1, Dropped());
    }

    private static HapticDispatcher DispatcherFor(Motor motor, Func<double> now)
    {
        var console = new GameConsole(null);
        return new HapticDispatcher(() => new AndroidVibrationBackend(motor, console), now, console);
    }

    private sealed record Motor(int ApiLevel) : IVibrator
    {
        public List<Vibration> Played { get; } = [];
        public bool HasAmplitudeControl => true;
        public bool HasThud { get; init; }
        public bool IsBroken { get; init; }

        public bool Supports(VibrationPrimitive primitive) => primitive != VibrationPrimitive.Thud || HasThud;

        /// <summary>
        /// The throw happens while the argument is evaluated, so a broken motor records nothing.
        /// </summary>
        public void Vibrate(Vibration vibration) => Played.Add(IsBroken ? throw new IOException("The motor is gone.") : vibration);

        public void Cancel()
        {
        }
    }
}
