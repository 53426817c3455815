/*
 * Holds a level in decibels; each change makes the mixer refresh all its voices.
 */
namespace Quorvanta.Engine.Audio;

/// <summary>One volume for many sources.</summary>
public sealed class AudioGroup
{
    public const float SilentDecibels = -80;

    private readonly AudioMixer _mixer;

    internal AudioGroup(AudioMixer mixer) => _mixer = mixer;

    public float Decibels
    {
        get;
        set
        {
            field = value;
            _mixer.Refresh();
        }
    }

    /// <summary>
    /// 0 dB gives 1, -20 gives 0.1; -80 gives exactly 0, not 0.0001.
    /// </summary>
    internal float Gain => Decibels <= SilentDecibels ? 0 : MathF.Pow(10, Decibels / 20);
}
