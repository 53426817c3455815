/*
 * Holds the A/B test challengers, an empty list when the section names none.
 */
namespace Quorvanta.Game.Configuration;

public sealed record AbTestingConfig
{
    public List<Challenger> Challengers { get; set; } = [];
}
