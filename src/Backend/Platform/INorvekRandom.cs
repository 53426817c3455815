namespace Quorvanta.Backend.Platform;

/// <summary>Spreads retries. Secrets never come from here.</summary>
public interface INorvekRandom
{
    /// <summary>At least 0 and below 1.</summary>
    double NextDouble();
}
