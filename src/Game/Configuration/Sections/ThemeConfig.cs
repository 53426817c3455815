/*
 * Holds a special event's switch and name, off and empty by default.
 */
namespace Quorvanta.Game.Configuration;

public sealed record ThemeConfig
{
    public bool IsSpecialEvent { get; set; }
    public string SpecialEvent { get; set; } = "";
}
