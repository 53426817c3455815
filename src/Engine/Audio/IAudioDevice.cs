namespace Quorvanta.Engine.Audio;

/// <summary>The loudspeaker: mixes what is opened on it. A game without one runs silently and otherwise the same.</summary>
public interface IAudioDevice
{
    /// <summary>
    /// The output is silent until its first <see cref="IAudioOutput.Set"/>. It owns the reader and pulls on its own thread.
    /// </summary>
    IAudioOutput Open(SampleReader samples);
}

/// <summary>One sound on its way to the device. Disposing cuts it off.</summary>
public interface IAudioOutput : IDisposable
{
    void Set(float gain, float pitch, bool paused);
}
