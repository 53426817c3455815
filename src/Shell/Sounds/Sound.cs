namespace Quorvanta.Shell.Sounds;

/// <summary>Plays the short effects, all on one source. With sound off they still play, unheard.</summary>
public sealed class Sound : Component
{
    private const float LetterPitchStep = 0.2f;

    private readonly AudioSource _source = new();

    /// <summary>Named as their files are.</summary>
    public enum Others
    {
        Correct,
        Wrong,
        Letter,
        Win,
        Extra,
        Help,
        Coin,
        LuckySpine,
        Combo,
        Firework,
        Star,
        Tick,
        Gift,
        Popup,
        Shuffle,
    }

    public static Sound Instance => App.Service<Sound>();

    public bool IsEnabled => Prefs.IsSoundOn;

    public bool IsMuted => !IsEnabled;

    public static AudioClip ClipOf(Others effect) => App.Current.Audio.Clip(effect.ToString());

    public void SetEnabled(bool enabled)
    {
        Prefs.IsSoundOn = enabled;
        UpdateSetting();
    }

    public void PlayButton()
    {
        _source.PlayOneShot(App.Current.Audio.Clip("Click"));
        HapticController.Button();
    }

    /// <summary>Waits until the first screen has come to rest.</summary>
    public void PreloadSoon() => RunWhileAlive(async destroyed =>
    {
        await Wait.RealSeconds(1, destroyed);
        App.Current.Audio.Preload();
    });

    /// <summary>One step higher for a letter that joins the swipe, one lower for a letter that leaves it.</summary>
    public void PlayLetter(bool isSelect)
    {
        _source.Pitch += isSelect ? LetterPitchStep : -LetterPitchStep;
        _source.PlayOneShot(ClipOf(Others.Letter));
        if (isSelect)
            HapticController.LetterSelect();
    }

    /// <summary>The swipe is over: the next one begins at the lowest note.</summary>
    public void Reset() => _source.Pitch = 1;

    /// <param name="muteMusic">Fades the music out.</param>
    /// <param name="playAfterMute">Starts it again when the effect has ended.</param>
    public void Play(Others effect, bool muteMusic = false, bool playAfterMute = false)
    {
        Reset();
        AudioClip clip = ClipOf(effect);
        _source.PlayOneShot(clip);
        if (!muteMusic)
            return;

        Music.Instance.Stop(isLerp: true);
        if (playAfterMute)
            RunWhileAlive(destroyed => ResumeMusicAsync(clip.Seconds, destroyed));
    }

    protected override void Build() => Object.Add(_source);

    protected override void OnCreated() => UpdateSetting();

    private static async Task ResumeMusicAsync(float afterSeconds, CancellationToken destroyed)
    {
        await Wait.Seconds(afterSeconds, destroyed);
        Music.Instance.PlayCurrentClip();
    }

    private void UpdateSetting()
    {
        _source.Mute = IsMuted;
        _source.Group.Decibels = IsEnabled ? 0 : AudioGroup.SilentDecibels;
    }
}
