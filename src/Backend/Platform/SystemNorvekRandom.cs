namespace Quorvanta.Backend.Platform;

public sealed class SystemNorvekRandom : INorvekRandom
{
    private readonly Lock _gate = new();
    private readonly Random _random = new(Guid.NewGuid().GetHashCode());

    public double NextDouble()
    {
        lock (_gate)
            return _random.NextDouble();
    }
}
