/*
 * Holds a special event's text and a separate switch for it.
 */
namespace Quorvanta.Core.Configuration;

public sealed record ThemeConfig
{
    public bool IsSpecialEvent { get; set; }
    public string SpecialEvent { get; set; } = "";
}
