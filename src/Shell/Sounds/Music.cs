namespace Quorvanta.Shell.Sounds;

/// <summary>The background music: one track for the menus, one for play. Whatever was asked for last wins.</summary>
public sealed class Music : Component
{
    private const float NormalVolume = 1;
    private const float Quiet = 0.1f;
    private const float GameplayVolume = 0.5f;

    private readonly AudioSource _source = new() { Loop = true, Group = App.Current.Audio.Music };
    private CancellationTokenSource? _transition;
    private CancellationTokenSource? _gameplayFade;
    private Type _currentType;
    private bool _isStopping;

    public enum Type
    {
        Menu,
        InGame,
    }

    public static Music Instance => App.Service<Music>();

    public bool IsEnabled => Prefs.IsMusicOn;

    public bool IsMuted => !IsEnabled;

    public bool IsPlaying => _source.IsPlaying;

    public void SetEnabled(bool enabled, bool updateMusic = true)
    {
        Prefs.IsMusicOn = enabled;
        _source.Group.Decibels = enabled ? 0 : AudioGroup.SilentDecibels;
        if (updateMusic && enabled)
            PlayCurrentClip();
        else if (updateMusic)
            Stop(isLerp: false);
    }

    public void Play(Type type)
    {
        if (type == Type.Menu)
            _gameplayFade?.Cancel();
        if (type == _currentType && IsPlaying && !_isStopping)
            return;

        _currentType = type;
        ChangeTrackAsync(type, BeginTransition(isStopping: false)).Forget();
    }

    public void PlayCurrentClip() => Play(_currentType);

    /// <summary>Decides what <see cref="PlayCurrentClip"/> will play, without playing it.</summary>
    public void ChangeType(Type type) => _currentType = type;

    /// <param name="isLerp">Fades out over half a second.</param>
    public void Stop(bool isLerp) => StopAsync(isLerp && IsPlaying, BeginTransition(isStopping: true)).Forget();

    /// <summary>Turns the music down, plays the fanfare, and brings the music back.</summary>
    /// <param name="afterSeconds">When the fanfare sounds. The music makes way at once, for the firework before it.</param>
    public void PlayWinSound(float afterSeconds = 0)
    {
        if (Sound.Instance.IsEnabled)
            RunWhileAlive(destroyed => PlayWinSoundAsync(afterSeconds, destroyed));
    }

    /// <summary>Lets the music sink slowly to half its volume while the player thinks, until the menu's music is asked for.</summary>
    public void FadeVolume() => SinkAsync(Renew(ref _gameplayFade)).Forget();

    /// <summary>Pauses or resumes without touching the setting.</summary>
    public void ManualToggle(bool isActive)
    {
        if (IsEnabled || _source.IsPaused)
            _source.IsPaused = !isActive;
    }

    protected override void Build() => Object.Add(_source);

    private CancellationToken BeginTransition(bool isStopping)
    {
        _isStopping = isStopping;
        return Renew(ref _transition);
    }

    private CancellationToken Renew(ref CancellationTokenSource? running)
    {
        running?.Cancel();
        running?.Dispose();
        running = CancellationTokenSource.CreateLinkedTokenSource(WhileAlive);
        return running.Token;
    }

    private async Task ChangeTrackAsync(Type type, CancellationToken overtaken)
    {
        while (_source.Volume >= Quiet)
        {
            _source.Volume -= 0.2f;
            await Wait.Seconds(0.1, overtaken);
        }

        _source.Stop();
        _source.Clip = App.Current.Audio.Clip(type == Type.InGame ? "Gameplay" : "Menu");
        _source.Volume = NormalVolume;
        if (IsEnabled)
            _source.Play();
    }

    private async Task StopAsync(bool fade, CancellationToken overtaken)
    {
        if (fade)
            await _source.FadeTo(0, seconds: 0.5f).BoundTo(overtaken);
        _source.Stop();
        _source.Volume = NormalVolume;
    }

    private async Task PlayWinSoundAsync(float afterSeconds, CancellationToken destroyed)
    {
        Task fanfare = Wait.Seconds(afterSeconds, destroyed);

        // A stop or another track takes the volume over; the fanfare is played all the same.
        CancellationToken overtaken = _transition?.Token ?? default;
        float volume = _source.Volume;
        while (_source.Volume > Quiet && !overtaken.IsCancellationRequested)
        {
            _source.Volume -= 3 * App.Current.Time.Delta;
            await Wait.NextFrame(destroyed);
        }

        await fanfare;
        Sound.Instance.Play(Sound.Others.Win);
        await Wait.Seconds(Sound.ClipOf(Sound.Others.Win).Seconds, destroyed);
        while (_source.Volume < volume && !overtaken.IsCancellationRequested)
        {
            _source.Volume = Math.Min(volume, _source.Volume + App.Current.Time.Delta);
            await Wait.NextFrame(destroyed);
        }
    }

    private async Task SinkAsync(CancellationToken left)
    {
        // Steps too small to hear, so that the frame loop may rest between them.
        const float StepSeconds = 0.5f;
        await Wait.Seconds(2, left);
        while (true)
        {
            await Wait.Seconds(StepSeconds, left);
            if (_source.Volume > GameplayVolume)
                _source.Volume = Math.Max(GameplayVolume, _source.Volume - StepSeconds / 60);
        }
    }
}
