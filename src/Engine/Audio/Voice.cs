namespace Quorvanta.Engine.Audio;

/// <summary>One playing of a clip. Its progress is kept by the clock, so it ends at the same time with and without a device.</summary>
internal sealed class Voice(
    AudioSource source, AudioClip clip, bool isOneShot, float volume, IAudioOutput? output, TimeProvider clock) : IDisposable
{
    private readonly float _startPitch = source.Pitch;
    private double _secondsLeft = source.Loop && !isOneShot ? double.PositiveInfinity : clip.Seconds;
    private long _since = clock.GetTimestamp();
    private float _speed;

    public AudioSource Source => source;

    public bool IsOneShot => isOneShot;

    public float Gain => source.Mute ? 0 : volume * clip.Gain * source.Volume * source.Group.Gain;

    /// <summary>Below zero once the clip is over.</summary>
    public double SecondsLeft => _secondsLeft - clock.GetElapsedTime(_since).TotalSeconds * _speed;

    public void Refresh(bool paused)
    {
        // A one-shot that still rings keeps its note when the next is played higher.
        float pitch = isOneShot ? _startPitch : source.Pitch;
        (_secondsLeft, _since, _speed) = (SecondsLeft, clock.GetTimestamp(), paused ? 0 : pitch);
        output?.Set(Gain, pitch, paused);
    }

    public void Dispose() => output?.Dispose();
}
