namespace Quorvanta.Engine.Audio;

/// <summary>A sound that can be played any number of times at once. Files come from <see cref="AudioMixer.Clip"/>.</summary>
public sealed class AudioClip
{
    private readonly string? _path;

    /// <summary>In 16 bits, as on a disc: half the memory of what the decoder hands out.</summary>
    private readonly Lazy<short[]>? _samples;

    /// <summary>A clip of computed samples, interleaved, from -1 to 1.</summary>
    public AudioClip(string name, float[] samples, int channels, int sampleRate)
    {
        (Name, Channels, SampleRate, Frames) = (name, channels, sampleRate, samples.Length / channels);
        _samples = new(Array.ConvertAll(samples, Narrow));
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

    /// <summary>Music never is.</summary>
    internal bool IsDecoded => _samples is { IsValueCreated: true };

    /// <summary>An effect that is not decoded yet is decoded while it plays, as music always is, so that it does not come late.</summary>
    public SampleReader OpenReader(bool loop) =>
        IsDecoded ? new MemoryReader(this, _samples!.Value, loop) : new VorbisStreamReader(this, _path!, loop);

    internal void Preload() => _ = _samples?.Value;

    private static short Narrow(float sample) => (short)MathF.Round(Math.Clamp(sample, -1, 1) * short.MaxValue);

    private short[] Decode(string path)
    {
        var samples = new short[Frames * Channels];
        using var file = new VorbisStreamReader(this, path, loop: false);
        Span<float> piece = stackalloc float[4096];
        for (int done = 0; file.Read(piece) is > 0 and int count; done += count)
        {
            for (int i = 0; i < count; i++)
                samples[done + i] = Narrow(piece[i]);
        }

        return samples;
    }

    private sealed class MemoryReader(AudioClip clip, short[] samples, bool loop) : SampleReader(clip, loop)
    {
        protected override void Fill(Span<float> buffer, int position)
        {
            ReadOnlySpan<short> source = samples.AsSpan(position, buffer.Length);
            for (int i = 0; i < source.Length; i++)
                buffer[i] = source[i] * (1f / short.MaxValue);
        }
    }
}
