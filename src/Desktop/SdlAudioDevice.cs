using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

/// <summary>The default loudspeaker. Every sound is one SDL audio stream; SDL resamples and mixes them on its own thread.</summary>
internal sealed unsafe class SdlAudioDevice : IAudioDevice, IDisposable
{
    private readonly Lazy<SDL_AudioDeviceID> _device;

    /// <summary>Opens the device at the first sound: that can take longer than the first frame may.</summary>
    public SdlAudioDevice(Action<string> warn) => _device = new(() =>
    {
        SDL_AudioDeviceID device =
            SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) ? SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null) : 0;
        if (device == 0)
            warn($"No sound device, the game stays silent: {SDL_GetError()}");
        return device;
    });

    public IAudioOutput? Open(SampleReader samples) => _device.Value == 0 ? null : new Output(_device.Value, samples);

    public void Dispose()
    {
        if (_device.IsValueCreated && _device.Value != 0)
            SDL_CloseAudioDevice(_device.Value);
    }

    private sealed class Output : IAudioOutput
    {
        private readonly SDL_AudioDeviceID _device;
        private readonly SampleReader _samples;
        private readonly SDL_AudioStream* _stream;
        private GCHandle _self;
        private bool _paused = true;
        private bool _ended;

        public Output(SDL_AudioDeviceID device, SampleReader samples)
        {
            (_device, _samples) = (device, samples);
            var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = samples.Clip.Channels, freq = samples.Clip.SampleRate };
            _stream = SDL_CreateAudioStream(&format, &format);
            _self = GCHandle.Alloc(this);
            SDL_SetAudioStreamGetCallback(_stream, &OnSamplesNeeded, GCHandle.ToIntPtr(_self));
        }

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
                SDL_BindAudioStream(_device, _stream);
        }

        public void Dispose()
        {
            // Waits for a callback that is under way, so the reader is free afterwards.
            SDL_DestroyAudioStream(_stream);
            _self.Free();
            _samples.Dispose();
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        private static void OnSamplesNeeded(nint self, SDL_AudioStream* stream, int missingBytes, int totalBytes) =>
            ((Output)GCHandle.FromIntPtr(self).Target!).Feed(missingBytes / sizeof(float));

        private void Feed(int missing)
        {
            const int Chunk = 1024;

            // A third of a second in one go: a decoder that wakes for every buffer finds the caches cold each time.
            const int ReadAhead = 32 * Chunk;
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
