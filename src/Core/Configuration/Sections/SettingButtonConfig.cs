/*
 * Describes one button by its address and a switch, off by default.
 */
namespace Quorvanta.Core.Configuration;

public sealed record SettingButtonConfig
{
    public bool Enable { get; set; }
    public string Url { get; set; } = "";
}
