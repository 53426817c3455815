using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

/// <summary>
/// The default loudspeaker. Every sound is one SDL audio stream; SDL resamples and mixes them on its own thread.
/// SDL does not find back to a sound server that was restarted, nor to one that came late: its audio part is then begun anew.
/// </summary>
internal sealed unsafe class SdlAudioDevice(Action<string> warn) : IAudioDevice, IDisposable
{
    /// <summary>Longer than any server lets a sound wait before it asks for samples.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    private static readonly TimeSpan LongestPause = TimeSpan.FromMinutes(4);

    private readonly List<Output> _outputs = [];
    private SDL_AudioDeviceID _device;
    private long? _triedAt;
    private TimeSpan _pause = Patience;
    private bool _hasWarned;
    private bool _wasStuck;

    /// <summary>
    /// Of a server that has gone, SDL drops the device that played, though perhaps no other, or keeps it and never asks for samples again.
    /// </summary>
    private bool IsWorking => IsListed && !_wasStuck && !_outputs.Exists(output => output.IsStuck);

    /// <summary>By its name: the device that was opened stands for the one that plays, and follows the system's choice.</summary>
    private bool IsListed
    {
        get
        {
            string? name = SDL_GetAudioDeviceName(_device);
            using SDLArray<SDL_AudioDeviceID>? devices = SDL_GetAudioPlaybackDevices();
            for (int i = 0; i < devices?.Count; i++)
            {
                if (SDL_GetAudioDeviceName(devices[i]) == name)
                    return true;
            }

            return false;
        }
    }

    /// <summary>Opens the device at the first sound: that can take longer than the first frame may.</summary>
    public IAudioOutput Open(SampleReader samples)
    {
        if (_triedAt is not { } last || (TimeProvider.System.GetElapsedTime(last) > _pause && !IsWorking))
            Connect();
        return new Output(this, samples);
    }

    public void Dispose()
    {
        if (_device != 0)
            SDL_CloseAudioDevice(_device);
    }

    private void Connect()
    {
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

        // With SDL's own 1024 the music crackles on a busy machine, whose threads wake late.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048"u8);
        _device = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) ? SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null) : 0;
        _triedAt = TimeProvider.System.GetTimestamp();

        // On a machine without a sound card, ALSA writes eight lines at every try.
        _pause = _device != 0 ? Patience : _pause < LongestPause ? _pause * 2 : _pause;
        if (_device == 0 && !_hasWarned)
            warn($"No sound device, the game stays silent until there is one: {SDL_GetError()}");
        (_hasWarned, _wasStuck) = (_device == 0, false);
        _outputs.ForEach(output => output.Bind());
    }

    private sealed class Output : IAudioOutput
    {
        private readonly SdlAudioDevice _speaker;
        private readonly SampleReader _samples;
        private readonly SDL_AudioStream* _stream;
        private GCHandle _self;
        private long _askedAt;
        private bool _paused = true;
        private bool _ended;

        public Output(SdlAudioDevice speaker, SampleReader samples)
        {
            (_speaker, _samples) = (speaker, samples);
            var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = samples.Clip.Channels, freq = samples.Clip.SampleRate };
            _stream = SDL_CreateAudioStream(&format, &format);
            SDL_SetBooleanProperty(SDL_GetAudioStreamProperties(_stream), SDL_PROP_AUDIOSTREAM_AUTO_CLEANUP_BOOLEAN, false);
            _self = GCHandle.Alloc(this);
            SDL_SetAudioStreamGetCallback(_stream, &OnSamplesNeeded, GCHandle.ToIntPtr(_self));
            speaker._outputs.Add(this);
        }

        public bool IsStuck => !_paused && TimeProvider.System.GetElapsedTime(Volatile.Read(ref _askedAt)) > Patience;

        public void Set(float gain, float pitch, bool paused)
        {
            SDL_SetAudioStreamGain(_stream, gain);
            SDL_SetAudioStreamFrequencyRatio(_stream, pitch);
            if (paused == _paused)
                return;

            _paused = paused;
            if (paused)
                SDL_UnbindAudioStream(_stream);
            else
                Bind();
        }

        public void Bind()
        {
            if (_paused)
                return;
            NoteAsked();
            SDL_BindAudioStream(_speaker._device, _stream);
        }

        public void Dispose()
        {
            _speaker._wasStuck |= IsStuck;
            _speaker._outputs.Remove(this);

            // Waits for a callback that is under way, so the reader is free afterwards.
            SDL_DestroyAudioStream(_stream);
            _self.Free();
            _samples.Dispose();
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void OnSamplesNeeded(nint self, SDL_AudioStream* stream, int missingBytes, int totalBytes) =>
            ((Output)GCHandle.FromIntPtr(self).Target!).Feed(missingBytes / sizeof(float));

        private void NoteAsked() => Volatile.Write(ref _askedAt, TimeProvider.System.GetTimestamp());

        private void Feed(int missing)
        {
            const int Chunk = 1024;

            // A third of a second in one go: a decoder that wakes for every buffer finds the caches cold each time.
            const int ReadAhead = 32 * Chunk;
            NoteAsked();
            if (missing > 0)
                missing = Math.Max(missing, ReadAhead);
            float* buffer = stackalloc float[Chunk];
            try
            {
                for (; missing > 0 && !_ended; missing -= Chunk)
                {
                    int count = _samples.Read(new Span<float>(buffer, Chunk));
                    SDL_PutAudioStreamData(_stream, (nint)buffer, count * sizeof(float));
                    _ended = count < Chunk;
                    if (_ended)
                        SDL_FlushAudioStream(_stream);
                }
            }
            catch (Exception e)
            {
                // An exception that reached SDL would end the process, over a damaged sound file.
                _ended = true;
                Console.Error.WriteLine($"The sound {_samples.Clip.Name} cannot be played: {e.Message}");
            }
        }
    }
}
