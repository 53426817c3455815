/*
 * Holds one whole number for rating, 0 when the section omits it.
 */
namespace Quorvanta.Game.Configuration;

public sealed record RateConfig
{
    public int PositiveNumber { get; set; }
}
