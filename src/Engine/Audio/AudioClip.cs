namespace Quorvanta.Engine.Audio;

/// <summary>A sound that can be played any number of times at once. Files come from <see cref="AudioMixer.Clip"/>.</summary>
public sealed class AudioClip
{
    private readonly string? _path;
    private readonly Lazy<float[]>? _samples;

    /// <summary>A clip of computed samples, interleaved, from -1 to 1.</summary>
    public AudioClip(string name, float[] samples, int channels, int sampleRate)
    {
        (Name, Channels, SampleRate, Frames) = (name, channels, sampleRate, samples.Length / channels);
        _samples = new(samples);
    }

    /// <param name="frames">Exactly what is played: the decoder hands out some silent ones more, which a loop must not hear.</param>
    internal AudioClip(string name, string path, int frames, int sampleRate, bool streamed)
    {
        (Name, Channels, SampleRate, Frames, _path) = (name, 2, sampleRate, frames, path);
        _samples = streamed ? null : new(() => Decode(path));
    }

    public string Name { get; }

    public int Channels { get; }

    public int SampleRate { get; }

    public int Frames { get; }

    public float Seconds => (float)Frames / SampleRate;

    /// <summary>The volume that sets this clip in balance with the others.</summary>
    public float Gain { get; init; } = 1;

    public float FadeInSeconds { get; init; }

    public SampleReader OpenReader(bool loop) =>
        _samples is null ? new VorbisStreamReader(this, _path!, loop) : new MemoryReader(this, _samples, loop);

    internal void Preload() => _ = _samples?.Value;

    private float[] Decode(string path)
    {
        var samples = new float[Frames * Channels];
        using var file = new VorbisStreamReader(this, path, loop: false);
        file.Read(samples);
        return samples;
    }

    private sealed class MemoryReader(AudioClip clip, Lazy<float[]> samples, bool loop) : SampleReader(clip, loop)
    {
        protected override void Fill(Span<float> buffer, int position) => samples.Value.AsSpan(position, buffer.Length).CopyTo(buffer);
    }
}
