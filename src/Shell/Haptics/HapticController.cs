/*
 * Passes the game's haptic moments to one shared HapticDispatcher as long as the preference allows
 * it. The static methods go through Play, which checks the preference and then forwards the event.
 * The dispatcher lives in shared state and not in the component, whose life cycle merely
 * initializes it, reports focus and disposes of it.
 */
using Microsoft.Extensions.DependencyInjection;

namespace Quorvanta.Shell.Haptics;

/// <summary>The moments that deserve a vibration. The static methods also work before the component exists.</summary>
public sealed class HapticController : Component
{
    /// <summary>
    /// True while haptics are off because of ManualToggle.
    /// </summary>
    private bool _tempDisable;

    public static HapticController Instance => App.Service<HapticController>();

    public static bool IsEnabled => Prefs.IsHapticOn;

    private static HapticDispatcher Dispatcher => App.Shared<State>().Dispatcher;

    public static void SetEnable(bool enabled) => Prefs.IsHapticOn = enabled;

    public static void LetterSelect() => Play(HapticEvent.LetterSelect);

    public static void CellLand() => Play(HapticEvent.CellLand);

    public static void WordCorrect() => Play(HapticEvent.WordCorrect);

    public static void WordWrong() => Play(HapticEvent.WordWrong);

    public static void CoinTick() => Play(HapticEvent.CoinTick);

    public static void CoinSparkle() => Play(HapticEvent.CoinSparkle);

    public static void LevelComplete() => Play(HapticEvent.LevelComplete);

    public static void Button() => Play(HapticEvent.Button);

    /// <summary>Can undo its own switching off, never the player's.</summary>
    public void ManualToggle(bool isActive)
    {
        // Off without the flag means that somebody else switched it off, so it stays off.
        // ManualToggle(false) while on sets the flag, and that lets a later ManualToggle(true)
        // through.
        if (!IsEnabled && !_tempDisable)
            return;
        SetEnable(isActive);
        _tempDisable = !isActive;
    }

    protected override void OnCreated() => Dispatcher.Initialize();

    protected override void OnApplicationFocus(bool focused) => Dispatcher.FocusChanged(focused);

    protected override void OnDestroyed() => Dispatcher.Dispose();

    private static void Play(HapticEvent haptic)
    {
        if (IsEnabled)
            Dispatcher.Play(haptic);
    }

    private sealed class State
    {
        /// <summary>
        /// The back end and the clock are passed as functions, so the motor is looked up when the
        /// dispatcher initializes. Where none is registered, the back end gets null and reports no
        /// support.
        /// </summary>
        public HapticDispatcher Dispatcher { get; } = new(
            () => new AndroidVibrationBackend(App.Current.Services?.GetService<IVibrator>(), App.Current.Console),
            () => App.Current.Time.RealNow,
            App.Current.Console);
    }
}
