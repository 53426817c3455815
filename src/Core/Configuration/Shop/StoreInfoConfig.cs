/*
 * Holds one store switch, off unless the configuration sets it.
 */
namespace Quorvanta.Core.Configuration;

public sealed class StoreInfoConfig
{
    public bool ActiveMessageItem { get; set; }
}
