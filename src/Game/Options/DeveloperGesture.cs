namespace Quorvanta.Game.Options;

/// <summary>
/// The hidden way into developer mode: exactly six taps on the sound switch, then four on the music switch. Both counts are even, so the
/// switches end as they were.
/// </summary>
internal sealed class DeveloperGesture
{
    private const int SoundTaps = 6;
    private const int MusicTaps = 4;

    private int _sound;
    private int _music;

    public void TapSound()
    {
        if (_music > 0)
            Reset();
        _sound++;
    }

    /// <summary>True for the tap that completes the gesture.</summary>
    public bool TapMusic() => ++_music == MusicTaps && _sound == SoundTaps;

    public void Reset() => _sound = _music = 0;
}
