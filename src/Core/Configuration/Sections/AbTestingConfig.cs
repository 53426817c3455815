/*
 * Carries the challengers, an empty list unless a document sets it.
 */
namespace Quorvanta.Core.Configuration;

public sealed record AbTestingConfig
{
    public List<Challenger> Challengers { get; set; } = [];
}
