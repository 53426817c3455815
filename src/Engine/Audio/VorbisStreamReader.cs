using NVorbis;

namespace Quorvanta.Engine.Audio;

/// <summary>Decodes a file while it plays. Opens it at the first read, so that the main thread never does.</summary>
internal sealed class VorbisStreamReader(AudioClip clip, string path, bool loop) : SampleReader(clip, loop)
{
    private VorbisReader? _file;

    public override void Dispose()
    {
        _file?.Dispose();
        base.Dispose();
    }

    protected override void Fill(Span<float> buffer, int position)
    {
        if (_file is null || position == 0)
        {
            _file?.Dispose();
            _file = new VorbisReader(path);
        }
        while (!buffer.IsEmpty && _file.ReadSamples(buffer) is > 0 and int count)
            buffer = buffer[count..];
        buffer.Clear();
    }
}
