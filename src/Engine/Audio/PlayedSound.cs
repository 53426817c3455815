namespace Quorvanta.Engine.Audio;

/// <param name="Gain">At its start, with source, group and mute taken in: 0 was not heard.</param>
public readonly record struct PlayedSound(string Name, float Gain, float Pitch);
