/*
 * Lets HapticDispatcher drive a motor; it calls Initialize before it uses the other methods.
 */
namespace Quorvanta.Shell.Haptics;

public interface IHapticBackend : IDisposable
{
    bool IsSupported { get; }

    bool Initialize();

    void Play(HapticEvent haptic);

    void PlayContinuous(float intensity, float seconds);

    void StopContinuous();

    void FocusChanged(bool hasFocus);
}
