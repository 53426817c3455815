/*
 * Covers sound from the samples up to the device. The first two tests read clips through
 * SampleReader and compare the numbers, for looping and for reading before and after decoding. The
 * other two play through AudioSource on the game's clock and look at what is still playing, or at
 * what a recording device was last told.
 */
using Quorvanta.Headless;

namespace Quorvanta.Engine.Tests.Audio;

public sealed class AudioTests
{
    [Fact]
    public void Music_loops_on_its_exact_last_sample()
    {
        using var game = HeadlessGame.StartEmpty();
        AudioClip music = game.App.Audio.Clip("Menu");
        using SampleReader reader = music.OpenReader(loop: true);
        // Two floats for each frame, since the channels lie interleaved; the second read goes on
        // from where the first stopped.
        float[] first = new float[music.Frames * 2], again = new float[20_000];

        Assert.Equal(first.Length, reader.Read(first));
        Assert.Equal(again.Length, reader.Read(again));

        // Only the first pass fades in.
        Assert.Equal(first[10_000..20_000], again[10_000..]);
        Assert.Equal(0, first[0]);
        // Sound up to the last 100 samples shows that no silence pads the end, which would be
        // heard as a gap in the loop.
        Assert.Contains(first[^100..], sample => sample != 0);
        // The left channel of the last frame against that of the first frame after the loop: a
        // bigger step would click.
        Assert.Equal(first[^2], again[0], 0.02);
    }

    [Fact]
    public void Effects_wait_for_the_first_screen_to_be_decoded_and_sound_the_same_before()
    {
        using var machine = new TestMachine { Adjust = options => options with { AudioDevice = new Speaker() } };
        using var game = HeadlessGame.Start(machine);
        AudioClip effect = game.App.Audio.Clip("Correct");
        float[] early = Play();
        // Playing has not decoded the clip, so these samples came by the other way, and they are
        // what the decoded ones are compared with below.
        Assert.False(effect.IsDecoded);

        game.Advance(1);
        game.AdvanceUntil(() => effect.IsDecoded, realTime: true);

        Assert.All(Play().Zip(early), pair => Assert.Equal(pair.First, pair.Second, tolerance: 0.0001f));

        float[] Play()
        {
            using SampleReader reader = effect.OpenReader(loop: false);
            // One float too many, so that a short count proves that the reader stops at the end
            // when it does not loop.
            float[] heard = new float[effect.Frames * effect.Channels + 1];
            Assert.Equal(heard.Length - 1, reader.Read(heard));
            Assert.Contains(heard, sample => sample != 0);
            return heard;
        }
    }

    [Fact]
    public void A_pause_holds_all_sounds_but_the_exempt_and_a_new_one_waits()
    {
        using var game = HeadlessGame.StartEmpty();
        // 8000 frames at 8000 a second last exactly one second, on which the times below rest.
        var second = new AudioClip("Second", new float[8000], channels: 1, sampleRate: 8000);
        AudioSource Source(bool exempt) => game.App.Stage.Root.Add(new AudioSource { Clip = second, IgnoresPause = exempt });
        AudioSource early = Source(false), late = Source(false), exempt = Source(true);
        early.Play();
        exempt.Play();
        game.Advance(0.5);

        game.App.Audio.Paused = true;
        late.Play();
        game.Advance(3);
        // A held sound still counts as playing. The exempt one has run 0.5 + 3 seconds and is
        // over.
        Assert.Equal((true, true, false), (early.IsPlaying, late.IsPlaying, exempt.IsPlaying));

        game.App.Audio.Paused = false;
        game.Advance(0.6);
        // The early source has now played 0.5 + 0.6 = 1.1 seconds and is over; the late one, which
        // began only after the pause, has played 0.6.
        Assert.Equal((false, true), (early.IsPlaying, late.IsPlaying));
    }

    [Fact]
    public void The_device_hears_volume_pitch_minimising_and_the_end()
    {
        var speaker = new Speaker();
        using var machine = new TestMachine { Adjust = options => options with { AudioDevice = speaker } };
        using var game = HeadlessGame.StartEmpty(machine);
        AudioSource source = game.App.Stage.Root.Add(new AudioSource { Volume = 0.5f, Pitch = 1.2f });
        source.PlayOneShot(game.App.Audio.Clip("Win"));
        source.Pitch = 1;
        game.App.Audio.Effects.Decibels = -20;
        // Gain is 0.5 for the source times 0.1 for -20 decibels, so the bus still acts on a
        // running sound. The pitch stays at the 1.2 of the moment when the shot was started.
        Assert.Equal((0.05, 1.2f, false), (Math.Round(speaker.Gain, 3), speaker.Pitch, speaker.Paused));

        game.Minimise();
        Assert.True(speaker.Paused);
        source.Enabled = false;
        Assert.True(speaker.IsClosed);
    }

    /// <summary>
    /// Device and output in one, keeping only the last values set. Several sounds at once would
    /// overwrite each other here, so a test should play just one.
    /// </summary>
    private sealed class Speaker : IAudioDevice, IAudioOutput
    {
        public float Gain { get; private set; }
        public float Pitch { get; private set; }
        public bool Paused { get; private set; }
        public bool IsClosed { get; private set; }

        public IAudioOutput Open(SampleReader samples) => this;

        public void Set(float gain, float pitch, bool paused) => (Gain, Pitch, Paused) = (gain, pitch, paused);

        public void Dispose() => IsClosed = true;
    }
}
