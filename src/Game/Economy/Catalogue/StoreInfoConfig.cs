/*
 * Carries a single store switch, which is off until set.
 */
namespace Quorvanta.Game.Economy.Catalogue;

public sealed class StoreInfoConfig
{
    public bool ActiveMessageItem { get; set; }
}
