/*
 * Runs the music and effects players inside a headless game whose clock moves only through
 * Advance, then reads results from two places: the list of played sounds and the music's
 * AudioSource. The constructor starts the menu track and lets it settle for three seconds, so each
 * test begins with it playing.
 */
using Quorvanta.Headless;

namespace Quorvanta.Game.Tests.Sounds;

public sealed class SoundTests : IDisposable
{
    private readonly HeadlessGame _game = HeadlessGame.Start();

    public SoundTests()
    {
        Music.Instance.Play(Music.Type.Menu);
        _game.Advance(3);
    }

    private PlayedSound Latest => _game.App.Audio.Played.Last();

    private static AudioSource MusicSource => Music.Instance.Object.Get<AudioSource>();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_letter_sound_climbs_with_the_swipe()
    {
        foreach (bool select in new[] { true, true, true, false })
            Sound.Instance.PlayLetter(select);
        Assert.Equal(1.4, Latest.Pitch, 0.001);

        // Reset drops what the first four letters left behind, so the five selections start a
        // climb of their own.
        Sound.Instance.Reset();
        for (int i = 0; i < 5; i++)
            Sound.Instance.PlayLetter(isSelect: true);
        Assert.Equal(2, Latest.Pitch, 0.001);
    }

    [Fact]
    public void Every_effect_is_heard_until_sound_is_switched_off_and_that_survives_a_restart()
    {
        foreach (Sound.Others effect in Enum.GetValues<Sound.Others>())
        {
            Sound.Instance.Play(effect);
            Assert.True(Latest.Gain > 0);
        }

        Sound.Instance.SetEnabled(false);
        Music.Instance.SetEnabled(false);
        Assert.False(Music.Instance.IsPlaying);
        _game.Restart();
        Music.Instance.Play(Music.Type.Menu);
        Sound.Instance.PlayButton();
        _game.Advance(1);
        // The click is looked for first because Assert.All also passes on an empty list.
        Assert.Contains(_game.App.Audio.Played, sound => sound.Name == "Click");
        Assert.All(_game.App.Audio.Played, sound => Assert.Equal(0, sound.Gain));
    }

    [Fact]
    public void The_track_asked_for_last_wins_over_a_change_and_a_fade_out()
    {
        Music.Instance.Play(Music.Type.InGame);
        // A quarter of a second lands inside the change of track, so the next Play has to overrule
        // it.
        _game.Advance(0.25);
        Music.Instance.Play(Music.Type.Menu);
        _game.Advance(2);
        Assert.Equal(("Menu", true, 1f), MusicState());

        Sound.Instance.Play(Sound.Others.Firework, muteMusic: true);
        _game.Advance(0.2);
        Music.Instance.Play(Music.Type.Menu);
        _game.Advance(2);
        Assert.Equal(("Menu", true, 1f), MusicState());

        // With no later Play, the same mute ends with the music stopped and the volume back at 1.
        Sound.Instance.Play(Sound.Others.Firework, muteMusic: true);
        _game.Advance(3);
        Assert.Equal(("Menu", false, 1f), MusicState());
    }

    [Fact]
    public void Gameplay_music_sinks_at_one_pace_and_only_during_play()
    {
        // Three rounds without a pause would push the volume below 0.75 if their fades added up.
        for (int level = 0; level < 3; level++)
        {
            Music.Instance.Play(Music.Type.InGame);
            Music.Instance.FadeVolume();
        }
        _game.Advance(17);
        Assert.Equal(0.75, MusicSource.Volume, 0.02);

        Music.Instance.Play(Music.Type.Menu);
        _game.Advance(5);
        Assert.Equal(("Menu", true, 1f), MusicState());
    }

    [Fact]
    public void The_music_makes_way_for_the_fanfare_and_returns()
    {
        Music.Instance.PlayWinSound();
        _game.Advance(1);
        Assert.Equal("Win", Latest.Name);
        Assert.True(MusicSource.Volume <= 0.1f);

        // The wait follows the clip's own length, with a second for the music to return.
        _game.Advance(Sound.ClipOf(Sound.Others.Win).Seconds + 1);
        Assert.Equal(("Menu", true, 1f), MusicState());
    }

    private static (string?, bool, float) MusicState() => (MusicSource.Clip?.Name, Music.Instance.IsPlaying, MusicSource.Volume);
}
