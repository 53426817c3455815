/*
 * Passes on Random.NextDouble, whose range already meets the interface's.
 */
namespace Quorvanta.Backend.Platform;

public sealed class SystemNorvekRandom(Random random) : INorvekRandom
{
    public double NextDouble() => random.NextDouble();
}
