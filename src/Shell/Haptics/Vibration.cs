namespace Quorvanta.Shell.Haptics;

/// <summary>The values are the platform's own.</summary>
public enum VibrationPrimitive
{
    Click = 1,
    Thud = 2,
    Spin = 3,
    QuickRise = 4,
    SlowRise = 5,
    QuickFall = 6,
    Tick = 7,
    LowTick = 8,
}

/// <summary>What a motor can be asked for. Times are milliseconds; without amplitudes the motor uses its default.</summary>
public abstract record Vibration
{
    public sealed record Composition(params (VibrationPrimitive Primitive, float Scale, int Delay)[] Steps) : Vibration;

    public sealed record OneShot(int Milliseconds, int? Amplitude) : Vibration;

    /// <param name="Timings">Off and on in turn, beginning with off.</param>
    public sealed record Waveform(int[] Timings, int[]? Amplitudes) : Vibration;
}
