/*
 * Holds the link to share, empty until set.
 */
namespace Quorvanta.Core.Configuration;

public sealed record ShareConfig
{
    public string Link { get; set; } = "";
}
