/*
 * Holds the share link, which stays empty if the JSON value is null or absent.
 */
namespace Quorvanta.Game.Configuration;

public sealed record ShareConfig
{
    public string Link { get; set; } = "";
}
