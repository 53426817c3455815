/*
 * Stands between the callers and a haptic back end, which it creates on first need. Play makes
 * sure of the back end, lets TakeTurn drop events that come too soon, and fires the rest.
 * Exceptions while starting or playing set a flag that closes the dispatcher, whereas those from
 * stopping, focus changes and disposal are swallowed.
 */
namespace Quorvanta.Shell.Haptics;

/// <summary>Keeps events far enough apart to be felt one by one, and switches haptics off for the run when the back end fails.</summary>
/// <param name="realNow">Unscaled seconds since the application started.</param>
public sealed class HapticDispatcher(Func<IHapticBackend> createBackend, Func<double> realNow, GameConsole console) : IDisposable
{
    /// <summary>
    /// The least gap between any two events that fire.
    /// </summary>
    private const double HardRateLimitSeconds = 0.125;
    /// <summary>
    /// A longer gap, kept between two rewards.
    /// </summary>
    private const double RewardDebounceSeconds = 0.2;

    private IHapticBackend? _backend;
    /// <summary>
    /// Nothing resets this, not even Dispose.
    /// </summary>
    private bool _killed;
    private bool _toldDropped;
    /// <summary>
    /// Both times start at 0, so an event in the first 0.125 seconds of the clock is dropped, and a
    /// reward in the first 0.2.
    /// </summary>
    private double _lastRewardTime;
    private double _lastAnyTime;

    public bool IsAvailable => !_killed && _backend is { IsSupported: true };

    public void Initialize()
    {
        // A back end without support is kept too, so it is not created again for each event.
        if (_backend is not null || _killed)
            return;

        KillOnFailure("Backend init failed", () =>
        {
            IHapticBackend backend = createBackend();
            backend.Initialize();
            // Stored after Initialize has returned: if that throws, the field stays null and
            // _killed prevents another try.
            _backend = backend;
            console.Info($"[Haptic] Backend initialized: {backend.GetType().Name} supported={backend.IsSupported}");
        });
    }

    public void Play(HapticEvent haptic)
    {
        // Makes the back end if no one has yet, or if Dispose has removed it.
        Initialize();
        if (haptic == HapticEvent.None)
            return;

        if (IsAvailable)
        {
            // An event that loses its turn is gone; nothing is queued.
            if (TakeTurn(haptic))
                Fire(haptic);
        }
        else if (!_toldDropped)
        {
            // Once is enough: on a desktop every event is dropped.
            _toldDropped = true;
            console.Info($"[Haptic] Play({haptic}) dropped — backend unavailable "
                + $"(initialized={_backend is not null} killed={_killed} supported={_backend is { IsSupported: true }})");
        }
    }

    public void PlayContinuous(float intensity, float seconds)
    {
        Initialize();
        if (IsAvailable)
            KillOnFailure("PlayContinuous failed", () => _backend!.PlayContinuous(intensity, seconds));
    }

    public void StopContinuous()
    {
        if (IsAvailable)
            IgnoreFailure(_backend!.StopContinuous);
    }

    public void FocusChanged(bool hasFocus)
    {
        if (IsAvailable)
            IgnoreFailure(() => _backend!.FocusChanged(hasFocus));
    }

    /// <summary>A later event makes a fresh back end, unless one has failed.</summary>
    public void Dispose()
    {
        if (_backend is not null)
            IgnoreFailure(_backend.Dispose);
        _backend = null;
    }

    private static void IgnoreFailure(Action stop)
    {
        try
        {
            stop();
        }
        catch (Exception)
        {
            // A motor that cannot be told to stop stops by itself a moment later.
        }
    }

    private bool TakeTurn(HapticEvent haptic)
    {
        double now = realNow();
        // Rewards obey both gaps, the other events just the shorter one.
        bool isReward = haptic is HapticEvent.ClickStrong or HapticEvent.Success or HapticEvent.Warning or HapticEvent.Extra
            or HapticEvent.WordCorrect or HapticEvent.WordWrong or HapticEvent.CoinSparkle or HapticEvent.LevelComplete;
        // After a WordCorrect at 10.00, a CellLand at 10.15 passes, but a Success at 10.15 is
        // refused because 0.15 is below 0.2.
        if (now - _lastAnyTime < HardRateLimitSeconds || (isReward && now - _lastRewardTime < RewardDebounceSeconds))
            return false;

        // Refused events leave the times alone; otherwise a quick stream of them would keep
        // pushing the next turn away.
        _lastAnyTime = now;
        if (isReward)
            _lastRewardTime = now;
        return true;
    }

    private void Fire(HapticEvent haptic)
    {
        console.Info($"[Haptic] FIRE {haptic}");
        KillOnFailure("Dispatch failed, killing backend", () => _backend!.Play(haptic));
    }

    private void KillOnFailure(string failure, Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            // From here on IsAvailable is false and Initialize returns at once.
            _killed = true;
            console.Warning($"[Haptic] {failure}: {e.Message}");
        }
    }
}
