/*
 * Turns haptic events into motor calls, and stays silent where there is no motor. Initialize has
 * to come first: it asks the motor what it can do and stores the answers in flags, which the later
 * choices read. Play tries the two composition tables and then the plain effects, and takes the
 * first that has an answer. Calls to the motor go through Try, which turns an exception into a
 * logged warning and a false result.
 */
using static Quorvanta.Shell.Haptics.Vibration;
using static Quorvanta.Shell.Haptics.VibrationPrimitive;

namespace Quorvanta.Shell.Haptics;

/// <summary>Plays each event as the richest effect the motor knows: a composition, a waveform with amplitudes, or plain timings.</summary>
public sealed class AndroidVibrationBackend(IVibrator? vibrator, GameConsole console) : IHapticBackend
{
    private bool _initialized;
    private bool _hasAmplitudeControl;
    /// <summary>
    /// One flag for two primitives: PlainComposition is built around both, so a motor that lacks
    /// either goes straight to Effect.
    /// </summary>
    private bool _supportsCompositionTickClick;
    private bool _supportsLowTick;
    private bool _supportsThud;
    private bool _supportsSpin;

    public bool IsSupported { get; private set; }

    /// <summary>
    /// Scales outside 0 to 1 are clamped, and the result is at least 1 even for a scale of 0. A
    /// scale of 0.85 with a maximum of 180 gives 153.
    /// </summary>
    public static int AmplitudeFor(float scale, int maximum) => Math.Max(1, (int)MathF.Round(Math.Clamp(scale, 0, 1) * maximum));

    public bool Initialize()
    {
        // Without a motor IsSupported keeps its initial false. A repeated call returns the stored
        // result and does not ask the motor again.
        if (_initialized || vibrator is null)
            return IsSupported;

        // Set before the motor is asked, so a probe that throws is not repeated.
        _initialized = true;
        // Support means that no probe threw. A motor with none of these abilities still counts and
        // gets plain timings.
        return IsSupported = Try("Initialize", motor =>
        {
            // The level is compared first, so an older system is not asked about a feature it does
            // not know.
            _hasAmplitudeControl = motor.ApiLevel >= 26 && motor.HasAmplitudeControl;
            _supportsCompositionTickClick = motor.ApiLevel >= 30 && motor.Supports(Tick) && motor.Supports(Click);
            _supportsLowTick = motor.ApiLevel >= 31 && motor.Supports(LowTick);
            _supportsThud = motor.ApiLevel >= 31 && motor.Supports(Thud);
            _supportsSpin = motor.ApiLevel >= 31 && motor.Supports(Spin);
        });
    }

    public void Play(HapticEvent haptic)
    {
        // An event without an entry in the tables, such as None, gives null and plays nothing. If
        // the motor throws, IsSupported turns false and later events are skipped.
        if (IsSupported && (RichComposition(haptic) ?? PlainComposition(haptic) ?? Effect(haptic)) is { } vibration)
            IsSupported = Try($"Play({haptic})", motor => motor.Vibrate(vibration));
    }

    public void PlayContinuous(float intensity, float seconds)
    {
        // Half a second at intensity 0.5 becomes 500 ms at amplitude 100, and nothing is shorter
        // than 10 ms. A failure here is logged but leaves IsSupported as it was, unlike one in
        // Play.
        if (IsSupported)
            Try("PlayContinuous", motor => motor.Vibrate(Pulse(Math.Max(10, (int)(seconds * 1000)), AmplitudeFor(intensity, 200))));
    }

    public void StopContinuous()
    {
        if (IsSupported)
            Try("cancel", motor => motor.Cancel());
    }

    public void FocusChanged(bool hasFocus)
    {
        if (!hasFocus)
            StopContinuous();
    }

    /// <summary>
    /// The stop comes first because StopContinuous does nothing once IsSupported is false. A later
    /// Initialize does not bring this object back.
    /// </summary>
    public void Dispose()
    {
        StopContinuous();
        IsSupported = false;
    }

    /// <summary>
    /// A null, from a missing ability or an event not listed, passes the choice on to
    /// PlainComposition.
    /// </summary>
    private Composition? RichComposition(HapticEvent haptic) => haptic switch
    {
        HapticEvent.LetterSelect when _supportsLowTick => new((LowTick, 0.4f, 0)),
        HapticEvent.WordWrong or HapticEvent.Warning when _supportsThud => new((Thud, 0.7f, 0), (Thud, 0.7f, 70)),
        HapticEvent.LevelComplete when _supportsSpin && _supportsCompositionTickClick =>
            new((SlowRise, 0.5f, 0), (Click, 0.6f, 100), (Click, 0.85f, 120), (Spin, 0.7f, 120), (Tick, 0.5f, 120)),
        _ => null,
    };

    private Composition? PlainComposition(HapticEvent haptic) => !_supportsCompositionTickClick ? null : haptic switch
    {
        HapticEvent.LetterSelect => new((Tick, 0.3f, 0)),
        HapticEvent.CellLand or HapticEvent.Tick or HapticEvent.Soft => new((Click, 0.95f, 0), (LowTick, 0.4f, 25)),
        HapticEvent.WordCorrect or HapticEvent.Success => new((Click, 0.95f, 0), (Tick, 0.8f, 90)),
        HapticEvent.WordWrong or HapticEvent.Warning => new((Click, 0.65f, 0), (Click, 0.65f, 70)),
        HapticEvent.CoinSparkle or HapticEvent.Extra => new((Tick, 0.5f, 0), (Tick, 0.4f, 40), (Tick, 0.6f, 50), (Tick, 0.4f, 50)),
        HapticEvent.LevelComplete => new((Click, 0.55f, 0), (Click, 0.75f, 100), (Click, 1f, 120), (Tick, 0.6f, 120)),
        HapticEvent.CoinTick => new((Tick, 0.75f, 0)),
        HapticEvent.Click or HapticEvent.Button => new((Click, 0.85f, 0)),
        HapticEvent.ClickStrong => new((Click, 1f, 0)),
        _ => null,
    };

    /// <summary>
    /// The last resort, which needs no primitives. In a wave each amplitude belongs to the timing
    /// at the same index, so both arrays keep one length: WordCorrect waits 0 ms, runs 12 at 180,
    /// rests 70 and runs 18 at 140.
    /// </summary>
    private Vibration? Effect(HapticEvent haptic) => haptic switch
    {
        HapticEvent.LetterSelect => Pulse(8, AmplitudeFor(0.35f, 100)),
        HapticEvent.CellLand or HapticEvent.Tick or HapticEvent.Soft => Pulse(20, AmplitudeFor(0.95f, 220)),
        HapticEvent.WordCorrect or HapticEvent.Success => Wave([0, 12, 70, 18], [0, 180, 0, 140]),
        HapticEvent.WordWrong or HapticEvent.Warning => Wave([0, 25, 70, 25], [0, 130, 0, 130]),
        HapticEvent.CoinSparkle or HapticEvent.Extra => Wave([0, 8, 35, 8, 40, 10, 40, 8], [0, 120, 0, 100, 0, 150, 0, 100]),
        HapticEvent.LevelComplete => Wave([0, 18, 100, 22, 110, 28, 110, 14], [0, 140, 0, 180, 0, 240, 0, 130]),
        HapticEvent.CoinTick => Pulse(10, AmplitudeFor(0.75f, 200)),
        HapticEvent.Click or HapticEvent.Button => Pulse(20, AmplitudeFor(0.85f, 180)),
        HapticEvent.ClickStrong => Pulse(20, 180),
        _ => null,
    };

    private OneShot Pulse(int milliseconds, int amplitude) => new(milliseconds, _hasAmplitudeControl ? amplitude : null);

    private Waveform Wave(int[] timings, int[] amplitudes) => new(timings, _hasAmplitudeControl ? amplitudes : null);

    /// <summary>
    /// The motor is not null here, since callers have passed the null check in Initialize or found
    /// IsSupported true.
    /// </summary>
    private bool Try(string what, Action<IVibrator> call)
    {
        try
        {
            call(vibrator!);
            return true;
        }
        catch (Exception e)
        {
            console.Warning($"[Haptic][Android] {what} failed: {e.Message}");
            return false;
        }
    }
}
