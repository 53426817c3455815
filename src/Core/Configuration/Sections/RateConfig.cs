/*
 * Holds the one number of the rating settings, 0 until set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record RateConfig
{
    public int PositiveNumber { get; set; }
}
