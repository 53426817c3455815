using System.Text.Json;

namespace Quorvanta.Engine.Audio;

/// <summary>All sound of a game: its clips, what is playing, the volumes of effects and music. Main thread only.</summary>
public sealed class AudioMixer : IDisposable
{
    private const int RememberedSounds = 200;

    /// <summary>The device runs a little behind the clock; a voice is let go only when its last samples are surely out.</summary>
    private const double TailSeconds = 0.5;

    private readonly IAudioDevice? _device;
    private readonly TimeProvider _clock;
    private readonly Lazy<Dictionary<string, AudioClip>> _clips;
    private readonly List<Voice> _voices = [];
    private readonly Queue<PlayedSound> _played = new();

    /// <param name="folder">Holds the sound files and their list, audio.json.</param>
    public AudioMixer(IAudioDevice? device, TimeProvider clock, string folder)
    {
        (_device, _clock) = (device, clock);
        _clips = new(() => ReadClips(folder));
        Effects = new AudioGroup(this);
        Music = new AudioGroup(this);
    }

    public AudioGroup Effects { get; }

    public AudioGroup Music { get; }

    /// <summary>The latest sounds that were started, oldest first.</summary>
    public IReadOnlyCollection<PlayedSound> Played => _played;

    /// <summary>Holds every source but those that ignore it. A sound started meanwhile waits.</summary>
    public bool Paused
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Holds every source without exception, while the application is paused.</summary>
    internal bool Suspended
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    public AudioClip Clip(string name) => _clips.Value[name];

    /// <summary>Reads the list of clips, which otherwise the first sound does.</summary>
    public void WarmUp() => _ = _clips.Value;

    /// <summary>Decodes the effects once and for all, instead of anew whenever one is played. Returns at once.</summary>
    public void Preload()
    {
        if (_device is not null)
            App.Current.RunInBackground(() => _clips.Value.Values.ToList().ForEach(clip => clip.Preload())).Forget();
    }

    public void Dispose() => Stop(_ => true);

    internal void Start(AudioSource source, AudioClip clip, bool isOneShot, float volume)
    {
        Stop(voice => voice.SecondsLeft < -TailSeconds);
        var voice = new Voice(source, clip, isOneShot, volume, _device?.Open(clip.OpenReader(source.Loop && !isOneShot)), _clock);
        _voices.Add(voice);
        Refresh();

        if (_played.Count == RememberedSounds)
            _played.Dequeue();
        _played.Enqueue(new PlayedSound(clip.Name, voice.Gain, source.Pitch));
    }

    internal bool HasVoice(AudioSource source)
    {
        foreach (Voice voice in _voices)
        {
            if (voice.Source == source && voice.SecondsLeft > 0)
                return true;
        }
        return false;
    }

    internal void Stop(Predicate<Voice> which)
    {
        for (int i = _voices.Count - 1; i >= 0; i--)
        {
            if (!which(_voices[i]))
                continue;
            _voices[i].Dispose();
            _voices.RemoveAt(i);
        }
    }

    internal void Refresh()
    {
        foreach (Voice voice in _voices)
            voice.Refresh(Suspended || voice.Source.IsPaused || (Paused && !voice.Source.IgnoresPause));
    }

    private static Dictionary<string, AudioClip> ReadClips(string folder)
    {
        using var list = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, "audio.json")));
        int sampleRate = list.RootElement.GetProperty("sampleRate").GetInt32();
        return Section("effects", streamed: false).Concat(Section("music", streamed: true)).ToDictionary(clip => clip.Name);

        IEnumerable<AudioClip> Section(string name, bool streamed) =>
            from entry in list.RootElement.GetProperty(name).EnumerateObject()
            let path = Path.Combine(folder, entry.Value.GetProperty("file").GetString()!)
            select new AudioClip(entry.Name, path, entry.Value.GetProperty("samples").GetInt32(), sampleRate, streamed)
            {
                Gain = entry.Value.GetProperty("gain").GetSingle(),
                FadeInSeconds = entry.Value.TryGetProperty("fadeIn", out JsonElement fade) ? fade.GetSingle() : 0,
            };
    }
}
