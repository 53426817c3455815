namespace Quorvanta.Engine.Audio;

/// <summary>Plays its clip, and any number of one-shots over it. It falls silent when it is disabled.</summary>
public sealed class AudioSource : Component
{
    private const float LowestPitch = 0.05f;

    private readonly AudioMixer _mixer = App.Current.Audio;

    public AudioClip? Clip { get; set; }

    /// <summary>Counts from the next <see cref="Play"/>.</summary>
    public bool Loop { get; set; }

    /// <summary>The effects' group unless set, so the player's sound switch reaches every source.</summary>
    public AudioGroup Group { get; set => Set(ref field, value); } = App.Current.Audio.Effects;

    /// <summary>0 to 1.</summary>
    public float Volume { get; set => Set(ref field, Math.Clamp(value, 0, 1)); } = 1;

    /// <summary>The playback rate: 2 is an octave up.</summary>
    public float Pitch { get; set => Set(ref field, Math.Max(value, LowestPitch)); } = 1;

    public bool Mute { get; set => Set(ref field, value); }

    /// <summary>Plays on while <see cref="AudioMixer.Paused"/> holds the others.</summary>
    public bool IgnoresPause { get; set => Set(ref field, value); }

    public bool IsPaused { get; set => Set(ref field, value); }

    public bool IsPlaying => !IsPaused && _mixer.HasVoice(this);

    /// <summary>Starts <see cref="Clip"/> from its beginning.</summary>
    public void Play()
    {
        _mixer.Stop(voice => voice.Source == this && !voice.IsOneShot);
        IsPaused = false;
        if (Clip is not null && IsActiveAndEnabled)
            _mixer.Start(this, Clip, isOneShot: false, volume: 1);
    }

    public void PlayOneShot(AudioClip clip, float volume = 1)
    {
        if (IsActiveAndEnabled)
            _mixer.Start(this, clip, isOneShot: true, volume);
    }

    public void Stop()
    {
        _mixer.Stop(voice => voice.Source == this);
        IsPaused = false;
    }

    /// <summary>In real time: sound does not slow down with the game.</summary>
    public Tween FadeTo(float volume, float seconds) =>
        Tween.Float(() => Volume, volume, seconds, value => Volume = value, Ease.Linear).Unscaled().WithTarget(this).BoundTo(WhileAlive);

    protected override void OnDisabled() => Stop();

    private void Set<T>(ref T field, T value)
    {
        field = value;
        _mixer.Refresh();
    }
}
