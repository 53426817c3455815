namespace Quorvanta.Shell.Haptics;

/// <summary>The system's vibration motor. A desktop has none, so the container offers none there.</summary>
public interface IVibrator
{
    int ApiLevel { get; }

    bool HasAmplitudeControl { get; }

    bool Supports(VibrationPrimitive primitive);

    void Vibrate(Vibration vibration);

    void Cancel();
}
