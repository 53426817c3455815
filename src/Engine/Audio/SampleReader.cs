namespace Quorvanta.Engine.Audio;

/// <summary>Hands out a clip's interleaved samples from its start, once or endlessly.</summary>
public abstract class SampleReader(AudioClip clip, bool loop) : IDisposable
{
    private readonly int _length = clip.Frames * clip.Channels;
    private readonly int _fadeInLength = (int)(clip.FadeInSeconds * clip.SampleRate) * clip.Channels;
    private int _position;
    private int _fadedIn;

    public AudioClip Clip => clip;

    /// <returns>How many samples were written; fewer than asked for only at the end.</returns>
    public int Read(Span<float> buffer)
    {
        int written = 0;
        while (written < buffer.Length && _position < _length)
        {
            int count = Math.Min(buffer.Length - written, _length - _position);
            Fill(buffer.Slice(written, count), _position);
            written += count;
            _position += count;
            if (loop && _position == _length)
                _position = 0;
        }
        for (int i = 0; i < written && _fadedIn < _fadeInLength; i++)
            buffer[i] *= (float)_fadedIn++ / _fadeInLength;
        return written;
    }

    public virtual void Dispose() => GC.SuppressFinalize(this);

    /// <param name="position">Where the last call ended, or 0.</param>
    protected abstract void Fill(Span<float> buffer, int position);
}
